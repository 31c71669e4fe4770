#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {

class TextNode;

/// Something that is loaded from a file and shared by all who use it: a template, a texture, a clip. The store gives
/// assets out (see AssetStore); code may also make one of its own, which then has no path.
///
/// A class of assets says how it is read by overriding one of the two readers, and which files become one by
/// `AssetKind::add<Material>({"mat"})`. While it is read an asset can already be found, so that two assets may refer to
/// each other. An error that leaves the reader is logged, and the asset is none.
class Asset : public Object {
 public:
  /// The file's name without folder and extension, unless set otherwise.
  const std::string& name() const noexcept { return name_; }
  void setName(std::string name) { name_ = std::move(name); }
  /// Where the store found it, in lower case and with the extension.
  const std::string& path() const noexcept { return path_; }

 protected:
  /// The file as it is. Unless overridden it is taken for text.
  virtual void readBytes(const std::string& bytes);
  /// The file as text. Unless overridden each member is a registered field.
  virtual void readText(const TextNode& text);
  /// The asset's life ends although somebody may still hold it: lets go of what is large, ends what it owns.
  virtual void onUnload() {}
  /// Whether anybody but the store uses it. Asked when what is unused shall go.
  virtual bool isUsed() const { return referenceCount() > 1; }

 private:
  friend class AssetSource;
  std::string name_, path_;
};

}  // namespace engine
