#pragma once

#include "Ground.h"
#include "engine/scene/Routine.h"

namespace engine {
class Texture;
}

namespace brelm {

/// Small web requests that answer on the main thread, once, for as long as the game root lives. Only a request with
/// headers sends its body, and is then a POST.
class WWWRequest {
 public:
  /// The answer to a request that failed or took too long.
  static constexpr char kFailed[] = "-1";
  using ReadWWW = Delegate<void(const std::string& text)>;
  using ReadWWWTexture = Delegate<void(const std::string& text, const Ptr<Texture>& texture)>;
  using Headers = OrderedMap<std::string, std::string>;

  static void StartWWW(const std::string& url, const ReadWWW& callback, const Headers* headers, const MaybeText& body,
                       int timeOutSeconds);
  static void StartWWWTexture(const std::string& url, const ReadWWWTexture& callback, const Headers* headers,
                              const MaybeText& body);
};

}  // namespace brelm
