// bundle-builder <folder> <bundle> [prefix]
//
// Packs the folder into a bundle and prints its assets: a line with path and kind, then an indented line for each asset
// that it needs.
#include <cstdio>

#include "engine/assets/BundleBuilder.h"

int main(int count, char** arguments) {
  if (count < 3 || count > 4) {
    std::fprintf(stderr, "usage: %s <folder> <bundle> [prefix of the asset paths]\n", arguments[0]);
    return 2;
  }
  try {
    const auto entries = engine::BundleBuilder::build(arguments[1], arguments[2], count == 4 ? arguments[3] : "");
    for (const auto& entry : entries) {
      std::printf("%s\t%s\n", entry.path.c_str(), entry.kind.c_str());
      for (const std::string& needed : entry.needs) std::printf("\t%s\n", needed.c_str());
    }
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
