#include "sdk/ClientScriptVerifier.h"

#include "engine/data/Cipher.h"

namespace brelm {

bool ClientScriptVerifier::IsSigned(std::string_view script, const std::string& key) {
  constexpr std::string_view kMark = "--sign:";
  while (script.ends_with('\n') || script.ends_with('\r')) script.remove_suffix(1);
  const size_t lastLine = script.rfind('\n') + 1;
  if (!script.substr(lastLine).starts_with(kMark)) return false;
  try {
    return Cipher::ed25519Verify(Cipher::fromBase64(key), script.substr(0, lastLine),
                                 Cipher::fromBase64(script.substr(lastLine + kMark.size())));
  } catch (const FormatError&) {
    return false;
  }
}

}  // namespace brelm
