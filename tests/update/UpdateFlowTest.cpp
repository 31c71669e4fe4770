#include <gmock/gmock.h>

#include "client/ClientStage.h"
#include "engine/data/Cipher.h"
#include "engine/data/ZipArchive.h"
#include "update/RestartMgr.h"
#include "update/Version.h"
#include "update/launcher/VerUpdateUIWindow.h"

namespace brelm {
namespace {

struct UpdateFlowTest : testing::Test {
  ~UpdateFlowTest() override { TestStage::takeLog(); }

  standin::UpdateService& service() { return client.standIn.Updates(); }
  std::string cached(const std::string& path) const {
    return FileStore::tryRead(client.writable + path).value_or("missing");
  }
  static std::string version() { return Version::Instance()->GetVersion(VersionType::Resource); }

  /// None when the view does not come.
  Ptr<LauncherWindow> awaitView(const std::string& view) {
    for (int frame = 0; frame < 20'000; ++frame, std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
      client.stage.frame();
      if (const auto window = SceneObject::findComponent<LauncherWindow>(); window && window->Find(view)->activeSelf())
        return window;
    }
    return nullptr;
  }
  void answer(const std::string& view, const std::string& button) {
    awaitView(view)->Find(view + "/" + button)->component<VerUpdateUIEventListener>()->onClick();
  }

  ClientStage client;
};

TEST_F(UpdateFlowTest, MovesOnlyWhatThisUpdateHasListed) {
  service().Offer("2", {{"/Data/new", "new"}, {"/Data/earlier", "fetched before the kill"}});
  FileStore::write(client.writable + "/assets_md5.json", "damaged");
  service().Set("forcedVersion", "99.0.0");
  service().Set("skipForcedUpdate", 1);
  SceneSet::open("GameRoot");
  ASSERT_TRUE(awaitView("update_edition"));
  FileStore::write(client.writable + "/TempUpdate/Data/earlier", "fetched before the kill");
  FileStore::write(client.writable + "/TempUpdate/Lua/GameManager.lua", "half of an older update");
  answer("update_edition", "ConfirmButton_no");
  answer("update_daily", "ConfirmButton_yes");
  ASSERT_TRUE(client.runToLogin());

  EXPECT_EQ(cached("/Data/new") + ", " + cached("/Data/earlier"), "new, fetched before the kill");
  EXPECT_EQ(cached("/Lua/GameManager.lua"), "missing");
  EXPECT_TRUE(client.standIn.Web().Requests("/content/Data/earlier").empty());
  EXPECT_FALSE(FileStore::isFolder(client.writable + "/TempUpdate"));
  EXPECT_EQ(version(), "2");

  service().Set("forcedVersion", "");
  service().Set("resVersion", "3");
  RestartMgr::ReStart(false);
  while (RestartMgr::Restarting()) client.stage.frame();
  ASSERT_TRUE(client.runToLogin());
  EXPECT_EQ(version(), "3") << "with nothing to fetch";
}

TEST_F(UpdateFlowTest, EveryFailureLeavesTheOldContentAndAWayOn) {
  service().Set("silentUpdate", 1);
  service().Offer("2", {{"/../outside", "x"}});
  SceneSet::open("GameRoot");
  ASSERT_TRUE(awaitView("update_tips_withoutweb"));

  const auto retryFails = [&] {
    answer("update_tips_withoutweb", "ConfirmButton_yes");
    EXPECT_TRUE(awaitView("update_tips_withoutweb"));
    EXPECT_EQ(version() + cached("/assets_md5.json") + cached("/Data/file"), "0missingmissing");
  };
  service().Offer("2", {{"/Data/file", "right"}});
  client.standIn.Web().Put("/content/Data/file", "WRONG");
  retryFails();

  service().Offer("2", {{"/Data/file", "right"}});
  FileStore::write(client.writable + "/Data", "a file in the way of the folder");
  retryFails();

  service().Set("resVersion", "2.x");
  retryFails();

  FileStore::remove(client.writable + "/Data");
  service().Set("resVersion", "2");
  answer("update_tips_withoutweb", "ConfirmButton_yes");
  ASSERT_TRUE(client.runToLogin());
  EXPECT_EQ(version() + cached("/Data/file"), "2right");
}

TEST_F(UpdateFlowTest, ASmallPackageFetchesTheRest) {
  FileStore::write(client.package + "/SMALL_PKG.mark", "");
  SceneSet::open("GameRoot");
  while (!SceneObject::find("progressInfoLeft")) client.stage.frame();
  ASSERT_TRUE(awaitView("popupsWindow")) << "the server has no description yet";

  ZipWriter writer;
  writer.add("StreammingPkg/rest", "the rest");
  const std::string archive = writer.bytes();
  const std::string folder = concat("/content/StreammingPkg/android/", Version::Instance()->GetPackageVersion(), "/",
                                    trimText(FileStore::read(client.package + "/jobNum.cf")));
  client.standIn.Web().Put(folder + "/1.zip", archive);
  client.standIn.Web().Put(folder + "/streamming_pkg.json",
                           concat(R"({"jobNum": "1", "fullPkgs": [{"file": "1.zip", "size": )", archive.size(),
                                  R"(, "md5": ")", Cipher::hex(Cipher::md5(archive)), "\"}]}"));
  answer("popupsWindow", "btnRight");
  ASSERT_TRUE(client.runToLogin());
  EXPECT_EQ(cached("/StreammingPkg/rest"), "the rest");
  EXPECT_THAT(cached("/streamming_pkg.json"), testing::HasSubstr(R"("isDone": true)"));
}

}  // namespace

}  // namespace brelm
