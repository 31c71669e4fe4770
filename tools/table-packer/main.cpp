// table-packer pack <sources> <package> | unpack <package> <sources>
//
// Turns readable tables into the enciphered files of a package, or back. The package's file DATA_KEY has the key.
#include <cstdio>
#include <string_view>

#include "core/files/GlobalCrypto.h"
#include "engine/device/FileStore.h"
#include "tables/TablePacker.h"

int main(int count, char** arguments) {
  const std::string_view task = count == 4 ? arguments[1] : "";
  if (task != "pack" && task != "unpack") {
    std::fprintf(stderr, "usage: %s pack <sources> <package> | unpack <package> <sources>\n", arguments[0]);
    return 2;
  }
  try {
    const std::string package = arguments[task == "pack" ? 3 : 2];
    brelm::GlobalCrypto::InitCry(engine::trimText(engine::FileStore::read(package + "/DATA_KEY")));
    (task == "pack" ? brelm::TablePacker::Pack : brelm::TablePacker::Unpack)(arguments[2], arguments[3]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
