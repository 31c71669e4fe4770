/*
 * Runs the downloads against web servers in the same process and checks the outcome, the files on
 * disk and the requests that were made. want() puts a file on the server and queues it with its
 * size and MD5, fetch() starts the queue, and end() drives frames until the manager is no longer
 * downloading. A test changes the server's answer after want(), so that the queued size and MD5
 * still describe the content it wanted. The manager is a shared instance, which begin() resets for
 * each test and between rounds within one.
 */
#include <gmock/gmock.h>
#include <random>

#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "engine/data/Cipher.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/FileStore.h"
#include "engine/device/TestServer.h"
#include "engine/testing/TestStage.h"
#include "standin/StandIn.h"
#include "update/downloads/CDownLoadFile.h"
#include "update/downloads/DownloadManager.h"
#include "update/downloads/HttpRangeExtensions.h"

namespace brelm {
namespace {

using Status = DownloadManager::Status;
using Reply = standin::WebServer::Reply;
using Asked = standin::WebServer::Request;

// The order of the members matters: the constructor's body already uses the folder and the
// manager, and the servers, declared first, are destroyed last, after the destructor has disposed
// of the manager that talks to them.
struct DownloadTest : testing::Test {
  DownloadTest() { begin(); }
  ~DownloadTest() override {
    downloads->Dispose();
    TestStage::takeLog();
  }

  void begin() {
    downloads->Release();
    downloads->SetSavePath(folder);
    downloads->SetTimerSpace(0);
  }
  // Size and MD5 are taken from the content as it is now; a later Put() or On() for the same path
  // does not change them.
  void want(const std::string& name, const std::string& content) {
    servers.Web().Put("/" + name, content);
    downloads->AddDownloadFile({"http://standin:8080", name, std::ssize(content), Cipher::hex(Cipher::md5(content))});
  }
  void frame() {
    stage.frame();
    downloads->Update();
    // Gives the downloading threads time to get on between two frames.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // The limit makes a stuck download fail the test with the status Downloading instead of hanging
  // it. A paused download ends the loop at once.
  Status end() {
    for (int i = 0; i < 30'000 && downloads->m_statusType() == Status::Downloading; ++i) frame();
    return downloads->m_statusType();
  }
  Status fetch(bool inSequence = false) {
    downloads->StartDownload(inSequence, 4, false);
    return end();
  }
  // A file that does not exist reads as "missing", which keeps it apart from an empty one.
  std::string fetched(const std::string& name) const {
    return FileStore::tryRead(folder + "/" + name).value_or("missing");
  }
  // Counts only GET, because the manager may also send HEAD to learn a file's size.
  int gets(const std::string& path) { return std::ranges::count(servers.Web().Requests(path), "GET", &Asked::method); }

  standin::StandIn servers;
  TestStage stage;
  const std::string folder = FileStore::folder(FileStore::Folder::Persistent) + "/fetched";
  const Ptr<DownloadManager> downloads = DownloadManager::Instance();
};

TEST_F(DownloadTest, GoesOnWhereAFileOrALinkEnded) {
  ZipWriter archive;
  archive.add("deep/inside", "unpacked");
  want("a.zip", archive.bytes());
  want("empty", "");
  want("sub/begun", "0123456789");
  // The first four of ten bytes are already there, so only bytes 4 to 9 may be requested.
  FileStore::write(folder + "/sub/begun", "0123");
  want("cut", "0123456789");
  // This server refuses HEAD and breaks off after six bytes, so the download has to go on with
  // bytes 6 to 9.
  servers.Web().On("/cut", [](const Asked& asked) {
    return Reply{.body = "0123456789", .status = asked.method == "HEAD" ? 405 : 200, .cutAfter = 6};
  });

  ASSERT_EQ(fetch(), Status::Finished);
  // An archive is unpacked into the folder and then removed, hence "unpacked" followed by
  // "missing". The empty file adds nothing, but would read as "missing" if it had not been
  // created.
  EXPECT_EQ(fetched("deep/inside") + fetched("a.zip") + fetched("empty") + fetched("sub/begun") + fetched("cut"),
            "unpackedmissing01234567890123456789");
  EXPECT_EQ(servers.Web().Requests("/sub/begun").back().range, "bytes=4-9");
  EXPECT_EQ(servers.Web().Requests("/cut").back().range, "bytes=6-9");
  // The bytes already on disk and those fetched after the break must each be counted once.
  EXPECT_EQ(downloads->GetDownloadBytesNum(), downloads->GetTotleSize());
}

TEST_F(DownloadTest, BearsServersThatSayLittleOrSomethingElseAtFirst) {
  want("empty", "");
  // An empty file has no byte that a range could name, so a server may answer 416; that must still
  // count as success.
  servers.Web().On("/empty", [](const Asked& asked) { return Reply{.status = asked.method == "HEAD" ? 405 : 416}; });
  want("replaced", "the new one");
  // The counter is shared so that copies of the handler count together. The first two requests of
  // any method get the old content, whose MD5 is wrong, and a later pass gets the right one.
  servers.Web().On("/replaced", [asked = std::make_shared<int>()](const Asked&) {
    return Reply{++*asked <= 2 ? "old" : "the new one"};
  });
  // The answer to HEAD carries no length. The size can be learned only from a request for the
  // first byte, whose Content-Range ends in "/4".
  const TestServer packing([](int connection) {
    const std::string asked = TestServer::receive(connection),
                      head = "HTTP/1.1 206 Partial Content\r\nContent-Range: bytes ";
    if (asked.starts_with("HEAD"))
      TestServer::send(connection, "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n");
    else if (asked.find("bytes=0-0\r") != asked.npos)
      TestServer::send(connection, head + "0-0/4\r\nContent-Length: 1\r\n\r\n0");
    else
      TestServer::send(connection, head + "0-3/4\r\nContent-Length: 4\r\n\r\n0123");
  });
  downloads->AddDownloadFile({packing.address(""), "unmeasured", 4, Cipher::hex(Cipher::md5("0123"))});
  EXPECT_EQ(fetch(), Status::Finished);
  EXPECT_EQ(fetched("empty") + fetched("unmeasured") + fetched("replaced"), "0123the new one");
}

TEST_F(DownloadTest, GivesUpAfterThreeMorePasses) {
  ZipWriter escaping;
  // The path of this entry leads out of the folder. The archive must fail, and nothing may be
  // written there.
  escaping.add("../outside", "x");
  want("escaping.zip", escaping.bytes());
  for (const char* name : {"wrong", "gone", "whole", "good"}) want(name, "right");
  // The wrong content is as long as the right one, so only the MD5 can tell them apart.
  servers.Web().Put("/wrong", "WRONG");
  // HEAD promises a file that GET then does not find.
  servers.Web().On("/gone", [](const Asked& asked) { return Reply{"right", asked.method == "HEAD" ? 200 : 404}; });
  servers.Web().On("/whole", [](const Asked&) { return Reply{.body = "right", .ignoresRange = true}; });

  EXPECT_EQ(fetch(), Status::Fail);
  for (const std::string name : {"escaping.zip", "wrong", "gone", "whole"}) {
    // Four requests are the first pass and the three more that the test's name speaks of.
    EXPECT_EQ(gets("/" + name), 4) << name;
    EXPECT_EQ(fetched(name), "missing");
  }
  // One good file is kept even though the others make the whole download fail.
  EXPECT_EQ(fetched("../outside") + fetched("good"), "missingright");

  begin();
  want("alone", "right");
  servers.Web().Put("/alone", "WRONG");
  EXPECT_EQ(fetch(/*inSequence=*/true), Status::Fail);
  // In sequence a file is asked for five times, once more than above.
  EXPECT_EQ(gets("/alone"), 5);
}

TEST_F(DownloadTest, ASingleFileGoesOnFromWhatIsThereAndAWrongOneGoes) {
  using Outcome = CDownLoadFile::EnumDownLoadStatus;
  struct Release : Object, IGameStart {
    bool IsRELEASE() const override { return true; }
  };
  Constants::SetGameStart(make<Release>());
  // Each call uses a new CDownLoadFile, so going on depends on nothing but the file on disk. The
  // expected text serves only for its MD5.
  const auto fetchAs = [&](const char* expected) {
    CDownLoadFile file(folder + "/one", "http://standin:8080/one", Cipher::hex(Cipher::md5(expected)));
    file.BeginDownLoad();
    return file.m_downLoadStatus.load();
  };
  servers.Web().Put("/one", "0123456789");
  FileStore::write(folder + "/one", "0123");
  // The second round finds the file complete and makes no request, which is why the list below has
  // a single entry.
  for (int time = 0; time < 2; ++time) EXPECT_EQ(fetchAs("0123456789"), Outcome::EDLS_SUCCESS);
  EXPECT_THAT(servers.Web().Requests("/one"), testing::ElementsAre(testing::Field(&Asked::range, "bytes=4-")));

  FileStore::write(folder + "/one", "0123");
  // The four bytes are completed to "0123456789", which does not match this MD5, so the file is
  // deleted and not left to be continued.
  EXPECT_EQ(fetchAs("something else"), Outcome::EDLS_MD5WRONG);
  EXPECT_EQ(fetched("one"), "missing");
}

TEST_F(DownloadTest, ARequestTakesOneRangeAfterAnother) {
  servers.Web().Put("/parts", std::string(300, 'x'));
  // Both ways of setting the range must behave alike: the default one and the one put in place by
  // Init().
  for (const bool byCall : {false, true}) {
    if (byCall) HttpRangeExtensions::Init(make<HttpRangeCallExtensions>());
    HttpRequest request{.url = "http://standin:8080/parts"};
    HttpRangeExtensions::AddRange(request, 0, 99);
    // Both ends of a range are included, so 0 to 99 makes 100 bytes.
    EXPECT_EQ(HttpClient::fetch(request).size(), 100);
    // A range without an end runs to the end of the file and is joined to the one already in the
    // header with a comma.
    HttpRangeExtensions::AddRange(request, 200);
    HttpClient::fetch(request);
    EXPECT_EQ(servers.Web().Requests("/parts").back().range, "bytes=0-99,200-");

    EXPECT_THROW(HttpRangeExtensions::AddRange(request, 5, 4), IndexOutOfRange);
    // A header in another unit cannot be extended with a range of bytes.
    request.headers["Range"] = "lines=1-2";
    EXPECT_THROW(HttpRangeExtensions::AddRange(request, 0), InvalidOperation);
  }
}

TEST_F(DownloadTest, BearsPausesAndStopsAtAnyMoment) {
  // One byte more than three times DOWNLOAD_SIZE, so that the file does not divide evenly by it.
  const std::string large = Cipher::randomBytes(3 * DownloadTask::DOWNLOAD_SIZE + 1);
  ZipWriter writer;
  writer.add("three", large, 0);
  const std::string archive = writer.bytes();
  // Another course with each --gtest_random_seed; the threads add chance of their own.
  std::mt19937 chance(GTEST_FLAG_GET(random_seed));
  // Six runs go twice through three settings: coroutine mode, range first, and neither. The runs
  // before the last are not waited for; the next begin() releases the manager wherever it stands.
  for (int run = 0; run < 6; ++run) {
    begin();
    DownloadFileSizeThreadRequest::Shared() = {.USE_GET_RANGE_FIRST = run % 3 == 1, .USE_COROUTINE_MODE = run % 3 == 0};
    for (const char* name : {"one", "two"}) want(name, large);
    want("three.zip", archive);
    downloads->StartDownload(false, 3, /*allowBlock=*/true);
    // Six is an even number, so a download still under way is left running and not paused, as
    // end() needs.
    for (int i = 0; i < 6; ++i) {
      // Between 0 and 24 frames pass before each change, so some changes hit a download that has
      // hardly begun.
      for (int frames = chance() % 25; frames > 0; --frames) frame();
      // What a window asks meanwhile.
      EXPECT_LE(downloads->GetDownloadBytesNum(), downloads->GetTotleSize());
      EXPECT_LE(downloads->GetProgress() + downloads->GetUnzipProgress(), 2);
      EXPECT_GE(downloads->GetDownloadSpeed(), 0);
      downloads->m_statusType() == Status::Pause ? downloads->Continue() : downloads->Pause();
    }
  }
  ASSERT_EQ(end(), Status::Finished);
  // Compared inside EXPECT_TRUE, so that a failure does not print the large contents.
  EXPECT_TRUE(fetched("one") == large && fetched("two") == large && fetched("three") == large);
  // Neither the archive nor any partial file may remain beside the three results.
  EXPECT_EQ(FileStore::list(folder), (List<std::string>{"one", "three", "two"}));
}

}  // namespace

}  // namespace brelm
