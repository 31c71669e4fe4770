#pragma once
#include <string>

#include "standin/UpdateService.h"

namespace brelm {

/// Newer resources for the stand-in to offer, made of the installed ones with a few changes.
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

  const standin::UpdateService::Files& Files() const { return m_files; }

 private:
  std::string m_package;
  standin::UpdateService::Files m_files;
};

}  // namespace brelm
