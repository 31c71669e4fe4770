#pragma once
#include <initializer_list>
#include <string>

#include "engine/assets/Asset.h"

namespace engine {

/// Which files become which assets. Each module adds its kinds in its own registration:
///
///   AssetKind::add<Texture>({"png", "jpg"});
class AssetKind {
 public:
  /// Files with one of these extensions become a T. Throws InvalidOperation when one of them is taken.
  template <class T>
  static void add(std::initializer_list<const char*> extensions) {
    add(extensions, []() -> Asset* { return new T(); });
  }

 private:
  friend class AssetTable;
  using Create = Asset* (*)();
  static void add(std::initializer_list<const char*> extensions, Create create);
  /// nullptr when no module knows the extension.
  static Create find(const std::string& extension);
};

}  // namespace engine
