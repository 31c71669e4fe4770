#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Packs assets into bundles and writes the database by which the client finds them.
///
/// Each folder in one of the sources becomes a bundle of its name; the files in it are the assets, by their paths from
/// there. An asset may use those of other bundles.
class BundlePacker {
 public:
  /// Throws FormatError for an asset that no game could read, that uses one that is nowhere, or whose path comes twice.
  static void Pack(const List<std::string>& sources, const std::string& package);
};

}  // namespace brelm
