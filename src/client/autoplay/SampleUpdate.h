#pragma once
#include <string>

#include "standin/UpdateService.h"

namespace brelm {

/// Newer resources, made of the installed ones with a few changes: for the stand-in to offer, or at once in their place.
class SampleUpdate {
 public:
  using Text = const std::string&;

  explicit SampleUpdate(std::string package) : m_package(std::move(package)) {}

  /// In place of the module's text: "Systems.AuthSys".
  void ChangeScript(Text module, Text text);
  /// Rows as in content/Table. They take the place of those with their keys.
  void ChangeRows(Text table, Text rows);
  /// Throws KeyMissing when the asset does not have that text.
  void ChangeAsset(Text bundle, Text asset, Text before, Text after);

  /// An installed one with more points, as in content/MapFile.
  void AddMap(Text name, Text like, Text points);
  /// In place of all that the asset was.
  void ReplaceAsset(Text bundle, Text asset, Text text);

  const standin::UpdateService::Files& Files() const { return m_files; }
  /// They lie where a fetched update leaves them. What the client has loaded already stays as it is until a restart.
  void Install() const;

 private:
  template <class Change>
  void Rewrite(Text bundle, Text asset, Change change);

  std::string m_package;
  standin::UpdateService::Files m_files;
};

}  // namespace brelm
