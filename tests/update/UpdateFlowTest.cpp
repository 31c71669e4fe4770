#include <gmock/gmock.h>

#include "engine/data/Cipher.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/ScriptedPlatform.h"
#include "sdk/device/SDKSys.h"
#include "update/RestartMgr.h"
#include "update/SmallPkgManager.h"
#include "update/UpdateStage.h"

namespace brelm {
namespace {

// The test is itself the client's stage, so service(), answer() and cached() are called directly,
// and each test begins with a new one.
struct UpdateFlowTest : testing::Test, UpdateStage {};
using WebReply = standin::WebServer::Reply;
using WebAsk = standin::WebServer::Request;

/// On the desktop there is no end of space, and no carrier's network.
Ptr<ScriptedPlatform> becomeIPhone() {
  DeviceFacts::current().platform = Platform::IPhone;
  const auto phone = make<ScriptedPlatform>();
  // The bridge and the caller share this object, so a test can change an answer later on, as the
  // one about free space does.
  NativeBridge::setPlatform(phone);
  return phone;
}

// What lies in TempUpdate is used if the offer lists it with the same content, and dropped if it
// is not listed: /Data/earlier is moved without a request, and GameManager.lua does not reach the
// cache.
TEST_F(UpdateFlowTest, MovesOnlyWhatThisUpdateHasListed) {
  service().Offer("2", {{"/Data/new", "new"}, {"/Data/earlier", "fetched before the kill"}});
  // The client's own list is unreadable here, and the update has to get through all the same.
  FileStore::write(writable + "/assets_md5.json", "damaged");
  service().Set("forcedVersion", "99.0.0");
  // With this set, the window about the forced version can be declined and the flow goes on to the
  // daily update.
  service().Set("skipForcedUpdate", 1);
  SceneSet::open("GameRoot");
  ASSERT_TRUE(awaitView("update_edition"));
  // Written while the window waits for its answer, so that both files are there before the
  // download begins.
  FileStore::write(writable + "/TempUpdate/Data/earlier", "fetched before the kill");
  FileStore::write(writable + "/TempUpdate/Lua/GameManager.lua", "half of an older update");
  answer("update_edition", "ConfirmButton_no");
  answer("update_daily", "ConfirmButton_yes");
  ASSERT_TRUE(runToLogin());

  EXPECT_EQ(cached("/Data/new") + ", " + cached("/Data/earlier"), "new, fetched before the kill");
  EXPECT_EQ(cached("/Lua/GameManager.lua"), "missing");
  EXPECT_TRUE(standIn.Web().Requests("/content/Data/earlier").empty());
  EXPECT_FALSE(FileStore::isFolder(writable + "/TempUpdate"));
  EXPECT_EQ(version(), "2");

  service().Set("forcedVersion", "");
  // The number changes and the offered files do not, so version 3 has to be stored although there
  // is nothing to move.
  service().Set("resVersion", "3");
  // The login has been reached once already, so the restart is run to its end before runToLogin is
  // asked again.
  RestartMgr::ReStart(false);
  while (RestartMgr::Restarting()) stage.frame();
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(version(), "3") << "with nothing to fetch";
}

TEST_F(UpdateFlowTest, AnArchiveIsUnpackedIntoTheCache) {
  ZipWriter archive;
  // The name has no leading slash and counts from the root of the cache: it ends up as
  // /Data/inside, while many.zip itself is not kept.
  archive.add("Data/inside", "from the archive");
  service().Set("silentUpdate", 1);
  service().Offer("2", {{"/many.zip", archive.bytes()}, {"/Data/plain", "plain"}});
  SceneSet::open("GameRoot");
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(version() + cached("/Data/inside") + cached("/Data/plain") + cached("/many.zip"),
            "2from the archiveplainmissing");
}

// One client meets the failures in turn without a restart: each retry is the button of the alert
// that the failure before it has left.
TEST_F(UpdateFlowTest, EveryFailureLeavesTheOldContentAndAWayOn) {
  const std::string kAlert = "update_tips_withoutweb", kFile = "/content/Data/file";
  standin::WebServer& web = standIn.Web();
  const auto serve = [&](const std::string& path, const WebReply& reply) {
    web.On(path, [=](const WebAsk&) { return reply; });
  };
  // Each entry spoils the good offer that the loop has just made, and the next Offer puts the
  // server right again. "WRONG" is as long as "right", so its length cannot give it away.
  const std::pair<const char*, std::function<void()>> failures[] = {
      {"a list that leads out of the cache",
       [&] {
         // Appended to the cache's folder, this path names a file beside it, so nothing of such a
         // list may be stored.
         service().Offer("2", {{"/../outside", "x"}});
       }},
      {"a cut link", [&] { serve("/content/assets_md5.json", {.body = R"({"/Data/file": "1_0"})", .cutAfter = 5}); }},
      {"a wrong digest", [&] { serve(kFile, {"WRONG"}); }},
      {"a file that is not there", [&] { serve(kFile, {.status = 404}); }},
      {"a server that ignores ranges", [&] { serve(kFile, {.body = "right", .ignoresRange = true}); }},
      {"a link that is cut, and then a server without the file",
       [&] {
         // The first answer breaks off after two bytes, "ri"; the client then asks for the rest
         // from byte 2 and gets a 404.
         web.On(kFile, [](const WebAsk& asked) {
           return WebReply{.body = "right", .status = asked.range.starts_with("bytes=2") ? 404 : 200, .cutAfter = 2};
         });
       }},
      {"a disk that fills up meanwhile",
       [&] {
         // As the file is asked for, so that no earlier step can have cleared the way.
         web.On(kFile, [file = writable + "/TempUpdate/Data/file"](const WebAsk&) {
           // With an error code, a repeated request does not throw when the link is there already.
           // A write to /dev/full fails for want of space, whatever room the real disk has.
           std::error_code isThere;
           std::filesystem::create_directories(std::filesystem::path(file).parent_path());
           std::filesystem::create_symlink("/dev/full", file, isThere);
           return WebReply{"right"};
         });
       }},
      {"a folder in the way",
       [&] {
         // The file inside makes /Data/a a folder, so the new file of that name cannot take its
         // place, and the move must end before /Data/file is replaced.
         FileStore::write(writable + "/Data/a/inside", ""),
             service().Offer("2", {{"/Data/a", "x"}, {"/Data/file", "right"}});
       }},
      {"a version that is no number", [&] { service().Set("resVersion", "2.x"); }},
  };
  service().Set("silentUpdate", 1);
  // The server names version 2 before any files are offered, so the first alert comes from the
  // missing list.
  service().Set("resVersion", "2");
  SceneSet::open("GameRoot");
  ASSERT_TRUE(awaitView(kAlert)) << "there is no list";
  FileStore::write(writable + "/Data/file", "old");
  for (const auto& [what, arrange] : failures) {
    SCOPED_TRACE(what);
    // A good file fetched in an earlier case would otherwise be used again, and the new fault
    // would not be met.
    FileStore::remove(writable + "/TempUpdate");
    service().Offer("2", {{"/Data/file", "right"}});
    arrange();
    answer(kAlert, "ConfirmButton_yes");
    ASSERT_TRUE(awaitView(kAlert));
    EXPECT_EQ(label(kAlert, "updat_top"), "No network");
    // Version 0, no stored list and the old file: a failed update must not leave a list that
    // claims the new files are there.
    EXPECT_EQ(version() + cached("/assets_md5.json") + cached("/Data/file"), "0missingold");
  }

  service().Offer("2", {{"/Data/file", "right"}});
  answer(kAlert, "ConfirmButton_yes");
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(version() + cached("/Data/file"), "2right");
}

TEST_F(UpdateFlowTest, AFullDiskKeepsNobodyOutWhoHasNothingToFetch) {
  SceneSet::open("GameRoot");
  ASSERT_TRUE(runToLogin());
  // Nothing can be stored below a file.
  FileStore::remove(writable + "/TempUpdate");
  FileStore::write(writable + "/TempUpdate", "");
  // A new version without files, so nothing has to be stored under TempUpdate, which is a plain
  // file now.
  service().Offer("2", {});
  RestartMgr::ReStart(false);
  while (RestartMgr::Restarting()) stage.frame();
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(version(), "2");
}

TEST_F(UpdateFlowTest, TakesBackAFileOfAMoveThatNeverEnded) {
  const std::string kAlert = "update_tips_withoutweb";
  service().Set("silentUpdate", 1);
  service().Offer("1", {{"/Data/a", "first"}});
  SceneSet::open("GameRoot");
  ASSERT_TRUE(runToLogin());

  // The folder at /Data/b breaks the move off after /Data/a, which is why that reads "second"
  // while the version is still 1.
  FileStore::write(writable + "/Data/b/in the way", "");
  service().Offer("2", {{"/Data/a", "second"}, {"/Data/b", "x"}});
  RestartMgr::ReStart(false);
  ASSERT_TRUE(awaitView(kAlert));
  ASSERT_EQ(version() + cached("/Data/a"), "1second");

  // The new version is withdrawn: the client must not run on what it has left.
  service().Offer("1", {{"/Data/a", "first"}});
  // The offered version equals the stored one, so comparing numbers alone would keep "second"; the
  // files themselves have to be compared.
  answer(kAlert, "ConfirmButton_yes");
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(version() + cached("/Data/a"), "1first");

  FileStore::write(writable + "/Data/b/in the way", "");
  service().Offer("2", {{"/Data/a", "second"}, {"/Data/b", "x"}});
  RestartMgr::ReStart(false);
  ASSERT_TRUE(awaitView(kAlert));
  // With new code too, after which the start-up goes another way.
  service().Offer("3", {{"/Data/a", "first"}, {"/morva.brelm", "code"}});
  // The failures so far were brought about on purpose; their log is dropped so that the last check
  // speaks for the recovery alone.
  TestStage::takeLog();
  answer(kAlert, "ConfirmButton_yes");
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(version() + cached("/Data/a") + cached("/morva.brelm"), "3firstcode");
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST_F(UpdateFlowTest, WaitsForRoomOnAFullDiskAndRefusesAWeakDevice) {
  const auto phone = becomeIPhone();
  phone->answer("CustomiOSPlugin.IosGetStorageFreeSize", 5);
  phone->answer("CustomiOSPlugin.GetIDFV", "0");
  // Too little memory does not hold up the update: the refusal comes when the file is in place and
  // version 2 is stored, and its button quits.
  DeviceFacts::current().systemMemory = 999;
  service().Offer("2", {{"/Data/file", "right"}});
  SceneSet::open("GameRoot");
  answer("update_daily", "ConfirmButton_yes");
  ASSERT_TRUE(awaitView("update_tips"));
  EXPECT_EQ(label("update_tips", "updat_label1"), "Not enough space");
  EXPECT_TRUE(standIn.Web().Requests("/content/Data/file").empty());

  // At 5 the client reported too little space and asked for no file; at 6 the same window's button
  // lets it go on.
  phone->answer("CustomiOSPlugin.IosGetStorageFreeSize", 6);
  answer("update_tips", "ConfirmButton_yes");
  ASSERT_TRUE(awaitView("VerUpdateCheckPlayUIWindow(Clone)"));
  EXPECT_EQ(version() + cached("/Data/file"), "2right");
  answer("VerUpdateCheckPlayUIWindow(Clone)", "ConfirmButton_yes");
  stage.frame();
  EXPECT_TRUE(Engine::hasQuit());
}

TEST_F(UpdateFlowTest, ASmallPackageFetchesTheRest) {
  FileStore::write(package + "/SMALL_PKG.mark", "");
  SceneSet::open("GameRoot");
  while (!SceneObject::find("progressInfoLeft")) stage.frame();
  ASSERT_TRUE(awaitView("popupsWindow")) << "the server has no description yet";

  ZipWriter writer;
  writer.add("StreammingPkg/rest", "the rest");
  const std::string archive = writer.bytes();
  // The client looks in a folder named after the package version and the job number, so the test
  // has to build the same path; the number is trimmed of the blanks around it in the file.
  const std::string folder = concat("/content/StreammingPkg/android/", Version::Instance()->GetPackageVersion(), "/",
                                    trimText(FileStore::read(package + "/jobNum.cf")));
  standIn.Web().Put(folder + "/1.zip", archive);
  // Size and digest are computed from the archive that is served, so that the description agrees
  // with it.
  standIn.Web().Put(folder + "/streamming_pkg.json",
                    concat(R"({"jobNum": "1", "fullPkgs": [{"file": "1.zip", "size": )", archive.size(),
                           R"(, "md5": ")", Cipher::hex(Cipher::md5(archive)), "\"}]}"));
  // Without Wi-Fi nothing is fetched until the player agrees.
  SDKSys::NetworkReachability();
  NativeBridge::sendMessage("_GameRoot", "NetConnect4G");
  answer("popupsWindow", "btnRight");
  // The first btnRight asks again for the description, which is there by now; the second is the
  // consent without which the archive must not be requested.
  ASSERT_TRUE(await([] { return SmallPkgManager::Instance()->State() == ProcessState::ConfirmDownload; }));
  EXPECT_TRUE(standIn.Web().Requests(folder + "/1.zip").empty());
  answer("popupsWindow", "btnRight");
  ASSERT_TRUE(runToLogin());
  EXPECT_EQ(cached("/StreammingPkg/rest"), "the rest");
  // The description is kept in the cache with this mark once the archive has been unpacked.
  EXPECT_THAT(cached("/streamming_pkg.json"), testing::HasSubstr(R"("isDone": true)"));
}

}  // namespace

}  // namespace brelm
