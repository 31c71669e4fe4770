#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class Texture;
class WebRequest;
}  // namespace engine

/// What developers measure and note. Main thread only.
namespace brelm::BrelmTools {

// ---- Stopwatches by name

/// Starts it, also anew.
void ProfileTime(const std::string& name);
/// Writes the milliseconds since the start into the developer's log. The watch runs on.
void ProfileTimeEnd(const std::string& name);

/// The calls that led here, innermost first, each on a line of its own: for the logs of lockstep battles. Empty unless
/// stacks are switched on or wanted by force. The frames of the battle's clock and all before are left out.
std::string GetStackInfo(int maxStack, bool bForce = false);

// ---- Files

/// The digest in upper-case digits. Throws IoError when the file cannot be read.
std::string GenMD5(const std::string& fn);
/// Whether the digest is exactly this text.
bool VerifyMD5(const std::string& fn, const std::string& srcMD5);
/// Packs the file into an archive beside it, and answers with the archive's path. A missing text, and no archive, for
/// an empty file.
MaybeText ZipCompressFile(const std::string& filePath, const std::string& zipedFileName, int compressionLevel);

/// A texture that is not there writes nothing.
void SaveTextureToPNG(const std::string& savePath, const Ptr<Texture>& tex);
/// The downloaded picture in the form that the device's graphics read best. The download is used up.
Ptr<Texture> CompressTex(const Ptr<WebRequest>& www);
/// Only tools write here; the client does not.
inline void WriteFile(const std::string&, const std::string&) {}

/// So that the first message to the server and the first from it wait for nothing.
void WarmupSerializer();

}  // namespace brelm::BrelmTools
