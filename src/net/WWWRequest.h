#pragma once
#include "Ground.h"

namespace brelm {

/// Small web requests that answer on the main thread.
class WWWRequest {
 public:
  /// The answer to a request that failed or took too long.
  static constexpr char kFailed[] = "-1";
  using ReadWWW = Delegate<void(const std::string& text)>;
  using Headers = OrderedMap<std::string, std::string>;

  static void StartWWW(const std::string& url, const ReadWWW& callback, const Headers* headers, const MaybeText& body,
                       int timeOutSeconds);
};

}  // namespace brelm
