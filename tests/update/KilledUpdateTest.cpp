#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/data/ZipArchive.h"
#include "update/UpdateStage.h"

namespace {

/// Until the process is killed: each request to the server is a step, and each file that is put in its place.
std::atomic<int> stepsLeft = 0;

void takeStep() {
  if (stepsLeft > 0 && --stepsLeft == 0) kill(getpid(), SIGKILL);
}

}  // namespace

/// In place of the C library's, for this program.
extern "C" int rename(const char* from, const char* to) noexcept {
  takeStep();
  const int result = renameat(AT_FDCWD, from, AT_FDCWD, to);
  takeStep();
  return result;
}

namespace brelm {
namespace {

using Files = standin::UpdateService::Files;

std::string archiveWith(const std::string& content) {
  ZipWriter archive;
  archive.add("Data/packed", content);
  return archive.bytes();
}

const Files kOldFiles = {{"/Data/changed", "old"}, {"/Data/kept", "kept"}, {"/Data/many.zip", archiveWith("old")}};
const Files kNewFiles = {{"/Data/changed", "changed"},
                         {"/Data/kept", "kept"},
                         {"/Data/deep/added", "added"},
                         {"/Data/long", "0123456789"},
                         {"/Data/many.zip", archiveWith("changed")}};
const Files kInstalled = {{"/Data/changed", "changed"},
                          {"/Data/kept", "kept"},
                          {"/Data/deep/added", "added"},
                          {"/Data/long", "0123456789"},
                          {"/Data/packed", "changed"}};

/// A client from its start to the end of its update, unless it is killed at that step. It never returns.
[[noreturn]] void runClient(const std::string& home, const std::string& version, const Files& files, int lastStep) {
  // A killed process cannot clear up its own folders.
  setenv("TMPDIR", home.c_str(), 1);
  UpdateStage client;
  FileStore::setFolder(FileStore::Folder::Persistent, home + "/data");
  client.service().Set("silentUpdate", 1);
  client.service().Offer(version, files);
  for (const auto& [path, content] : files) {
    client.standIn.Web().On("/content" + path, [content](const auto&) {
      takeStep();
      // The long one comes in two pieces, so that half of it is on the disk at some step.
      return standin::WebServer::Reply{.body = content, .cutAfter = 8};
    });
  }
  SceneSet::open("GameRoot");
  if (!client.awaitView("VerUpdateUIWindow(Clone)")) _exit(2);
  stepsLeft = lastStep;
  const bool hasEnded = client.await([] { return !SceneObject::find("VerUpdateUIWindow(Clone)"); });
  _exit(hasEnded && client.version() == version ? 0 : 1);
}

/// "ended", "killed", or how it has failed.
std::string start(const std::string& home, const std::string& version, const Files& files, int lastStep = 0) {
  const pid_t child = fork();
  if (child == 0) runClient(home, version, files, lastStep);
  int status = -1;
  waitpid(child, &status, 0);
  return status == 0                                          ? "ended"
         : WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL ? "killed"
                                                              : concat("status ", status);
}

Files filesIn(const std::filesystem::path& data) {
  Files files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(data)) {
    const std::string path = "/" + entry.path().lexically_relative(data).string();
    if (entry.is_regular_file() && (path.starts_with("/Data/") || path.starts_with("/TempUpdate/")))
      files[path] = FileStore::read(entry.path());
  }
  return files;
}

/// The steps are dealt out to several cases, which may run side by side.
class KilledUpdate : public testing::TestWithParam<int> {
 public:
  static constexpr int kCases = 8;

 protected:
  KilledUpdate() { std::filesystem::create_directories(root); }
  ~KilledUpdate() override { std::filesystem::remove_all(root); }

  const std::string root = std::filesystem::temp_directory_path() / concat("killed-update-", getpid());
};

TEST_P(KilledUpdate, EndsWithExactlyTheNewFilesAtTheNextStartOrWithTheOldOnesIfItWasWithdrawn) {
  const std::string before = root + "/before", home = root + "/home", other = root + "/other";
  std::filesystem::create_directories(before);
  const auto copyTo = [](const std::string& to, const std::string& from) {
    std::filesystem::remove_all(to);
    std::filesystem::create_directories(to);
    std::filesystem::copy(from + "/data", to + "/data", std::filesystem::copy_options::recursive);
  };
  ASSERT_EQ(start(before, "1", kOldFiles), "ended");

  int step = GetParam();
  for (;; step += kCases) {
    SCOPED_TRACE(concat("killed at step ", step));
    copyTo(home, before);
    const std::string end = start(home, "2", kNewFiles, step);
    if (end == "ended") break;
    ASSERT_EQ(end, "killed");
    const bool hasReplacedSome = !std::ranges::includes(filesIn(home + "/data"), filesIn(before + "/data"));
    if (hasReplacedSome) copyTo(other, home);
    ASSERT_EQ(start(home, "2", kNewFiles), "ended");
    EXPECT_EQ(filesIn(home + "/data"), kInstalled);

    // Once the new version is stored, that is what the client goes on with.
    if (!hasReplacedSome) continue;
    const std::string expected = start(other, "1", kOldFiles) == "ended" ? "old" : "changed";
    for (const char* file : {"/data/Data/changed", "/data/Data/packed"})
      EXPECT_EQ(FileStore::read(other + file), expected) << file;
  }
  EXPECT_GT(step, 20);
}

INSTANTIATE_TEST_SUITE_P(FirstStep, KilledUpdate, testing::Range(1, KilledUpdate::kCases + 1));

}  // namespace
}  // namespace brelm
