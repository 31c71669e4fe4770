/*
 * Answers what the program asks about platform, build and folders from one record for the whole
 * process, whose facts start empty. A getter names its field and a source; `remembered` asks the
 * source at the first call and returns the stored answer afterwards. No lock guards that first
 * store, so `Init` has to run before other threads read the facts it fetches.
 */
#include "core/settings/BrApplication.h"

#include <optional>

#include "engine/device/FileStore.h"

namespace brelm {
namespace {

// An empty optional means "not asked yet". That keeps a real answer of false or of an empty text
// from being asked for again.
struct Known {
  std::optional<Platform> platform;
  std::optional<bool> isDebugBuild;
  std::optional<std::string> identifier, version, model;
  std::optional<std::string> data, persistent, package, cache;
  std::optional<int> targetFrameRate;
  bool isUnderReview = false;
};

template <class T, class Ask>
const T& remembered(std::optional<T> Known::* fact, Ask ask) {
  // Callers get a reference into this shared record, not a copy.
  std::optional<T>& known = processState<Known>().*fact;
  if (!known) known = ask();
  return *known;
}

template <class T>
const T& remembered(std::optional<T> Known::* fact, T DeviceFacts::* source) {
  return remembered(fact, [=] { return DeviceFacts::current().*source; });
}

const std::string& remembered(std::optional<std::string> Known::* fact, FileStore::Folder folder) {
  return remembered(fact, [=] { return FileStore::folder(folder); });
}

}  // namespace

void BrApplication::Init() {
  // The results are dropped; the calls matter because they fill the record. Version, cache folder
  // and frame rate are left out, so their first caller does the asking.
  platform();
  dataPath();
  devicesName();
  persistentDataPath();
  streamingAssetsPath();
  identifier();
  isDebugBuild();
}

Platform BrApplication::platform() { return remembered(&Known::platform, &DeviceFacts::platform); }
bool BrApplication::isDebugBuild() { return remembered(&Known::isDebugBuild, &DeviceFacts::isDebugBuild); }
const std::string& BrApplication::identifier() { return remembered(&Known::identifier, &DeviceFacts::identifier); }
const std::string& BrApplication::applicationVersion() { return remembered(&Known::version, &DeviceFacts::version); }
const std::string& BrApplication::devicesName() { return remembered(&Known::model, &DeviceFacts::model); }

bool& BrApplication::isUnderReview() { return processState<Known>().isUnderReview; }

const std::string& BrApplication::dataPath() { return remembered(&Known::data, FileStore::Folder::Project); }
const std::string& BrApplication::persistentDataPath() {
  return remembered(&Known::persistent, FileStore::Folder::Persistent);
}
const std::string& BrApplication::streamingAssetsPath() {
  return remembered(&Known::package, FileStore::Folder::Package);
}
const std::string& BrApplication::temporaryCachePath() { return remembered(&Known::cache, FileStore::Folder::Cache); }

int BrApplication::targetFrameRate() { return remembered(&Known::targetFrameRate, &DeviceFacts::targetFrameRate); }
void BrApplication::setTargetFrameRate(int framesPerSecond) {
  // Both places are written: the device facts take the new rate, and the record must follow
  // because the getter no longer looks at them once it holds a value.
  processState<Known>().targetFrameRate = framesPerSecond;
  DeviceFacts::current().targetFrameRate = framesPerSecond;
}

}  // namespace brelm
