#pragma once

namespace brelm {

/// Where that part of the content lies which a small installation fetches later: below the cache root, and on the
/// download server.
inline constexpr char kSmallPkgFolder[] = "StreammingPkg";

}  // namespace brelm
