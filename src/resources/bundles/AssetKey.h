#pragma once
#include <string>

#include "Ground.h"
#include "resources/bundles/StringHash.h"

namespace brelm {

/// What an asset is known by: its full path in lower case. Without a path it names nothing.
class AssetKey {
 public:
  AssetKey() = default;
  explicit AssetKey(std::string fullName) : m_fullName(lowerText(std::move(fullName))) {}

  const std::string& fullName() const { return m_fullName; }
  bool IsValid() const { return !m_fullName.empty(); }
  /// The number under which the database keeps it.
  int32_t GetHashCode() const { return StringHash(m_fullName); }
  std::string GetBundleDepName() const { return concat("dep_", GetHashCode()); }

  friend bool operator==(const AssetKey&, const AssetKey&) = default;

 private:
  std::string m_fullName;
};

}  // namespace brelm
