#include "core/tools/PublicTool.h"

#include <mutex>

#include "engine/device/HostNames.h"

namespace brelm {
namespace {

int numberOf(std::string_view text) {
  int number = 0;
  if (!parseNumber(text, number)) throw FormatError(concat("\"", text, "\" is no part of a version"));
  return number;
}

struct ClassNames {
  std::mutex lock;
  OrderedMap<std::type_index, std::string> names;
};

}  // namespace

int PublicTool::GetVerInit(std::string_view version) {
  if (version.empty()) return 0;
  const auto parts = splitText(version, ".");
  if (parts.size() == 1) return numberOf(version);
  if (parts.size() < 3) throw FormatError(concat("the version \"", version, "\" lacks its third part"));
  return numberOf(parts[0]) * 1'000'000 + numberOf(parts[1]) * 10'000 + numberOf(parts[2]);
}

const std::string& PublicTool::GetName(std::type_index type) {
  auto& known = processState<ClassNames>();
  const std::lock_guard lock(known.lock);
  std::string& name = known.names[type];
  if (name.empty()) {
    name = readableName(type.name());
    name.erase(0, name.rfind(':') + 1);
  }
  return name;
}

std::string PublicTool::GetLocalIP() {
  try {
    const auto addresses = HostNames::addressesOf(HostNames::own());
    const auto found = std::find_if(addresses.begin(), addresses.end(), &HostNames::isIPv4);
    return found == addresses.end() ? "" : *found;
  } catch (const IoError& failure) {
    return failure.what();
  }
}

}  // namespace brelm
