/*
 * Checks that videos are downloaded by workers, resumed from a partial file, stopped, deleted and
 * queued again without leaving a wrong file behind. A local web server plays good and bad hosts
 * through a handler for each video. Tests queue names, start the queue and poll until it is idle,
 * then compare the saved file, the partial ".temp" file and the requests the server saw. To act in
 * the middle of a transfer, one helper holds back an answer until the test has done its deed.
 */
#include <gmock/gmock.h>

#include <future>
#include <thread>

#include "core/files/FilePathTool.h"
#include "core/logging/ThreadDebug.h"
#include "core/settings/ClientConfig.h"
#include "engine/device/FileStore.h"
#include "engine/testing/TestStage.h"
#include "standin/StandIn.h"
#include "view/video/MediaExpandTools.h"
#include "view/video/VideoDownloads.h"

namespace brelm {

namespace {

/// Without a client, so that it is quick under the thread sanitizer too.
struct VideoDownload : testing::Test {
  using Videos = MediaExpandTools;
  using Reply = standin::WebServer::Reply;
  using Asked = standin::WebServer::Request;

  void SetUp() override {
    ClientConfig::Shared().CDN_DOWNLOAD_URL = "http://standin:8080/";
    // The running numbers make the text differ from place to place, so a part that is missing or
    // joined at the wrong offset shows up in a comparison.
    for (int i = 0; film.size() < 100'000; ++i) film += concat(i, ",");
  }

  void serve(const std::string& name, const standin::WebServer::Handler& handler) {
    servers.Web().On(concat("/video/", name, "_H.mp4"), handler);
  }
  void serveWell(const std::string& name) { servers.Web().Put(concat("/video/", name, "_H.mp4"), film); }
  std::vector<Asked> requests(const std::string& name) {
    return servers.Web().Requests(concat("/video/", name, "_H.mp4"));
  }
  static std::string path(const std::string& file) { return concat(FilePathTool::CachePath(), "/video/", file); }
  static std::string saved(const std::string& name) {
    // A missing file reads as "none", which no served film equals.
    return FileStore::tryRead(path(name + "_H.mp4")).value_or("none");
  }

  /// Asks as a script would in every frame, while the workers write.
  static void settle() {
    // The answers are thrown away: the calls are there to read the shared state while the workers
    // change it.
    while (!Videos::Downloads().IsIdle()) {
      Videos::GetTaskAllProgress();
      Videos::GettVideoDownStateFromCache("a.mp4");
      std::this_thread::yield();
    }
  }
  static void fetch(std::initializer_list<const char*> names) {
    // Tasks are queued under the name with "_H", while progress, state and deletion are asked for
    // by the plain name.
    for (const char* name : names) Videos::AddDownLoadTask(concat(name, "_H.mp4"));
    Videos::StartDownLoad();
    settle();
  }
  /// The answer to the next range waits until the test has done that.
  void interruptWith(const Delegate<void()>& deed) {
    std::promise<void> isAsked, isDone;
    // The flag sits behind a shared pointer because it cannot be copied, while a stored handler
    // may be. It also guards the promises, which can be used only once. A request without a range
    // passes straight through.
    serve("a", [&, once = std::make_shared<std::once_flag>()](const Asked& asked) {
      if (!asked.range.empty()) std::call_once(*once, [&] { isAsked.set_value(), isDone.get_future().wait(); });
      return Reply{film};
    });
    Videos::AddDownLoadTask("a_H.mp4");
    Videos::ChangeLoadTask("a_H.mp4", true);
    // From here on the worker is known to be waiting for its answer, so the deed falls in the
    // middle of a transfer.
    isAsked.get_future().wait();
    deed();
    isDone.set_value();
    // The handler refers to the promises above, so the workers must be done before they go out of
    // scope.
    settle();
  }

  standin::StandIn servers;
  TestStage stage;
  std::string film;
};

TEST_F(VideoDownload, ACutLinkIsTakenUpWhereItBroke) {
  serve("a", [&](const Asked&) { return Reply{.body = film, .cutAfter = 40'000}; });
  fetch({"a"});
  EXPECT_EQ(saved("a"), "none");
  EXPECT_FALSE(Videos::GettVideoDownStateFromCache("a.mp4"));
  const int64_t kept = FileStore::size(path("a_H.temp"));
  EXPECT_GT(kept, 0);
  // Progress counts what is on disk against the full size: 40,000 of 100,000 bytes would be 0.4.
  EXPECT_FLOAT_EQ(Videos::GetTaskProgress("a.mp4"), static_cast<float>(kept) / static_cast<float>(film.size()));
  // The worker's error is counted only after this call has run on the test's thread.
  ThreadDebug::OnUpdate();
  EXPECT_EQ(TestStage::takeErrors().size(), 1);

  serveWell("a");
  fetch({"a"});
  // Only the rest is asked for, from the first byte that is not on disk. The last request is
  // taken, as others may come before it.
  EXPECT_EQ(requests("a").back().range, concat("bytes=", kept, "-"));
  // Compared as a truth value, so that a failure does not print the whole film.
  EXPECT_TRUE(saved("a") == film);
  EXPECT_EQ(Videos::GetTaskProgress("a.mp4"), 1);
  EXPECT_TRUE(Videos::GettVideoDownStateFromCache("a.mp4"));
  EXPECT_FALSE(FileStore::isFile(path("a_H.temp")));
}

TEST_F(VideoDownload, NoBadServerOrOldFileLeavesAWrongVideo) {
  // The 500 bytes are a true beginning, but the server answers with the whole film. Adding that to
  // them would give a file 500 bytes too long.
  FileStore::write(path("deaf_H.temp"), film.substr(0, 500));
  serve("deaf", [&](const Asked&) { return Reply{.body = film, .ignoresRange = true}; });
  // This partial file is three bytes longer than the film, so it cannot be continued and has to be
  // fetched anew.
  FileStore::write(path("stale_H.temp"), "old" + film);
  serveWell("stale");
  FileStore::write(path("missing_H.temp"), "kept");
  serve("empty", [](const Asked&) { return Reply{}; });
  // The answer to a range has four bytes more than the film first announced, so the result may not
  // pass as finished.
  serve("grown", [&](const Asked& asked) { return Reply{asked.range.empty() ? film : film + "more"}; });
  serveWell("last");

  // The good video stands last, to show that the failures before it do not hold up the queue.
  fetch({"missing", "deaf", "empty", "stale", "grown", "last"});
  for (const char* name : {"deaf", "stale", "last"}) EXPECT_TRUE(saved(name) == film) << name;
  for (const char* name : {"missing", "empty", "grown"}) EXPECT_TRUE(saved(name) == "none") << name;
  EXPECT_EQ(FileStore::read(path("missing_H.temp")), "kept");
}

TEST_F(VideoDownload, AStopEndsTheTransferAndADeletionKeepsTheQueueGoing) {
  interruptWith([] { Videos::ChangeLoadTask("a_H.mp4", false); });
  EXPECT_EQ(saved("a"), "none");
  // The whole film is sent once the answer is released, so a small partial file shows that the
  // worker stopped reading.
  EXPECT_LT(FileStore::size(path("a_H.temp")), 10'000);

  serveWell("c");
  // One deleted video is still waiting and the other is being fetched. The queue must go on to "c"
  // without being started again.
  interruptWith([] {
    Videos::AddDownLoadTask("b_H.mp4");
    Videos::AddDownLoadTask("c_H.mp4");
    Videos::VideoDeleteFile("b.mp4");
    Videos::VideoDeleteFile("a.mp4");
  });
  EXPECT_EQ(saved("a"), "none");
  EXPECT_TRUE(saved("c") == film);

  // The same video anew, while its old worker still has the file.
  interruptWith([] {
    Videos::StopAllLoadTask();
    Videos::AddDownLoadTask("a_H.mp4");
    Videos::AddDownLoadTask("c_H.mp4");
    Videos::StartDownLoad();
  });
  EXPECT_TRUE(saved("a") == film);
  EXPECT_EQ(Videos::GetTaskAllProgress(), 1);
  // Both requests come from the first download of "c"; queuing it again added none.
  EXPECT_EQ(requests("c").size(), 2) << "what is there is not fetched again";
}

}  // namespace

}  // namespace brelm
