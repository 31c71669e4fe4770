/*
 * Times named stretches of work, turns the call stack into text for logs, and looks after digests,
 * archives, pictures and the codec's first use. The start times lie in one process-wide map, so
 * ProfileTime has to run before ProfileTimeEnd with the same name. GetStackInfo lets namesOf cut
 * each frame into its parts and prints the last two, the class or namespace and the function.
 */
#include "core/tools/BrelmTools/Diagnostics.h"

#include <filesystem>

#include "core/files/FilePathTool.h"
#include "core/logging/DebugBr.h"
#include "core/settings/Constants.h"
#include "engine/assets/AssetStore.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/device/WebRequest.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Clock.h"
#include "records/Codec.h"
#include "schema/wire/envelope.h"

namespace brelm::BrelmTools {

// ---- Stopwatches

namespace {
struct Stopwatches {
  // Clock ticks at the start, 10000 of them to a millisecond. Starting a name again overwrites its
  // entry.
  OrderedMap<std::string, int64_t> ms_dateTimes;
};
}  // namespace

void ProfileTime(const std::string& name) { processState<Stopwatches>().ms_dateTimes[name] = Clock::localTicks(); }

void ProfileTimeEnd(const std::string& name) {
  // A name that was never started finds no entry and logs nothing. The cast comes before the
  // division so that parts of a millisecond survive: 25000 ticks are logged as 2.5.
  const int64_t* start = processState<Stopwatches>().ms_dateTimes.get(name);
  if (start) DebugBr::LogError(concat(name, "=", static_cast<double>(Clock::localTicks() - *start) / 10000));
}

// ---- The stack

namespace {

/// The pieces between the colons of "brelm::Door<brelm::Key>::open(int) const".
std::vector<std::string> namesOf(const std::string& frame) {
  // One empty piece from the start, so that names.back() is valid for the first letter.
  std::vector<std::string> names{""};
  int depth = 0;
  for (size_t i = 0; i < frame.size(); ++i) {
    const char letter = frame[i];
    if (letter == '(' && depth == 0) break;
    depth += (letter == '<') - (letter == '>');
    // Colons inside template arguments do not separate, because depth is above 0 there. The
    // example above gives "brelm", "Door<brelm::Key>" and "open". The extra step passes the second
    // colon.
    if (depth == 0 && frame.compare(i, 2, "::") == 0) {
      names.emplace_back();
      ++i;
    } else if (depth == 0 && letter == ' ') {
      // Before it stood the type of the result.
      names = {""};
    } else {
      names.back() += letter;
    }
  }
  return names;
}

}  // namespace

std::string GetStackInfo(int maxStack, bool bForce) {
  if (!Constants::Shared().ENABLE_STACK_INFO && !bForce) return "";
  std::string text;
  for (const std::string& frame : callStack(1)) {
    // The limit counts local frames too; 0 or less leaves the text empty.
    if (maxStack-- <= 0) break;
    const auto names = namesOf(replaceText(frame, "[abi:cxx11]", ""));
    // Lambdas and functions that are local to a file have no symbol.
    if (names.size() < 2) {
      text += "\n\t(local)() line=0";
      continue;
    }
    // The entry of a lockstep battle's tick.
    if (names[names.size() - 2] == "LockStepNetMsgLogic") break;
    // Compiled code knows no lines.
    text += concat("\n\t", names[names.size() - 2], "::", names.back(), "() line=0");
  }
  return text;
}

// ---- Files

std::string GenMD5(const std::string& fn) { return FilePathTool::GenMD5(fn); }
bool VerifyMD5(const std::string& fn, const std::string& srcMD5) { return FilePathTool::VerifyMD5(fn, srcMD5); }

MaybeText ZipCompressFile(const std::string& filePath, const std::string& zipedFileName, int compressionLevel) {
  const std::string bytes = FileStore::read(filePath);
  if (bytes.empty()) return nullptr;
  std::filesystem::path archive = filePath;
  // For "logs/a.txt" an empty name gives "logs/a.zip", and the name "b" gives "logs/b.zip".
  zipedFileName.empty() ? archive.replace_extension(".zip") : archive.replace_filename(zipedFileName + ".zip");
  ZipWriter writer;
  // The entry carries the bare file name, so the archive does not repeat the directories.
  writer.add(std::filesystem::path(filePath).filename(), bytes, compressionLevel);
  writer.save(archive);
  return archive.string();
}

void SaveTextureToPNG(const std::string& savePath, const Ptr<Texture>& tex) {
  if (tex) FileStore::write(savePath, tex->toPng());
}

Ptr<Texture> CompressTex(const Ptr<WebRequest>& www) {
  const bool isMobile = DeviceFacts::current().isMobile();
  const auto texture = make<Texture>(1, 1, isMobile ? PixelFormat::Astc8x8 : PixelFormat::Dxt1);
  // The bytes have to be taken before dispose ends the request. The request itself must be there,
  // as nothing checks it.
  texture->loadImage(www->bytes());
  www->dispose();
  AssetStore::unloadUnused();
  return texture;
}

void WarmupSerializer() {
  decode<CSPackageBody>("");
  decode<SCPackageBody>("");
}

}  // namespace brelm::BrelmTools
