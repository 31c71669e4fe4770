// content-packer <sources> <package>
//
// Turns the sources of the game into a package that the client can run on.
#include <cstdio>
#include <exception>

#include "client/packer/ContentPacker.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::fprintf(stderr, "usage: %s <sources> <package>\n", arguments[0]);
    return 2;
  }
  try {
    brelm::ContentPacker::Pack(arguments[1], arguments[2]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
