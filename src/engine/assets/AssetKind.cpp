/*
 * Matches file extensions with functions that make a still unread asset. add fills the table and
 * find queries it; a second claim to an extension throws. For "asset" files the function is
 * createNamed, which takes the class from the text.
 */
#include "engine/assets/AssetKind.h"

#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"
#include "engine/base/TypeRegistry.h"

namespace engine {
namespace {

struct Kinds {
  OrderedMap<std::string, Ptr<Asset> (*)(const std::string&)> byExtension;
};

}  // namespace

void AssetKind::add(std::initializer_list<const char*> extensions, Create create) {
  for (const char* extension : extensions) {
    if (!processState<Kinds>().byExtension.add(extension, create)) {
      throw InvalidOperation(concat("two kinds of assets claim the extension ", extension));
    }
  }
}

AssetKind::Create AssetKind::find(const std::string& extension) {
  return processState<Kinds>().byExtension.valueOr(extension, nullptr);
}

// Only the first line is looked at: the rest may be large, and is parsed by the asset itself.
Ptr<Asset> AssetKind::createNamed(const std::string& bytes) {
  constexpr std::string_view kMember = "asset:";
  std::string_view rest = bytes;
  // Skips comments and empty lines. Without another line break find gives npos, and the minimum
  // then takes the whole rest, so a file of comments alone ends up empty and fails below.
  while (rest.starts_with('#') || rest.starts_with('\n'))
    rest = rest.substr(std::min(rest.find('\n'), rest.size() - 1) + 1);
  if (!rest.starts_with(kMember)) throw FormatError("the first member must be \"asset\" and name the class");
  const std::string name = trimText(rest.substr(0, rest.find('\n')).substr(kMember.size()));
  const TypeInfo* type = TypeRegistry::find(name);
  const Ptr<Asset> asset = type && type->canCreate() ? as<Asset>(type->create()) : nullptr;
  if (!asset) throw FormatError(concat("there is no class of assets \"", name, "\""));
  return asset;
}

}  // namespace engine
