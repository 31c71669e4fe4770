/*
 * Checks the packed sample game from the client's side: the hashes of names, the bundles that a
 * scene needs, the texts, and what the packer refuses to replace. The databases in the package are
 * decoded by database() and name assets and bundles by their StringHash, so the tests hash
 * readable names to compare them.
 */
#include "client/packer/ContentPacker.h"

#include <gmock/gmock.h>

#include "client/ClientStage.h"
#include "core/text/LocationManager.h"
#include "core/text/TextData.h"
#include "engine/assets/BundleFile.h"
#include "records/Codec.h"
#include "resources/bundles/StringHash.h"
#include "schema/resources/asset_bundles.h"

using namespace brelm;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

struct ContentPackerTest : testing::Test {
  template <class T>
  Ptr<T> database(const char* file) {
    return decode<T>(FileStore::read(concat(client.package, "/AssetBundle/ABDatabase_", file, ".json")));
  }
  ClientStage client;
};

TEST_F(ContentPackerTest, HashesNamesAsTheDatabaseDoes) {
  EXPECT_EQ(StringHash(""), 371857150);
  EXPECT_EQ(StringHash("abc"), 1099313834);
  // The hash stops at the first null character. The length of 5 is given because the literal alone
  // would end there as well.
  EXPECT_EQ(StringHash(std::string_view("abc\0d", 5)), 1099313834);
}

TEST_F(ContentPackerTest, OpensASceneWithWhatItNeeds) {
  const int32_t scene = StringHash("village.scene");
  std::vector<int32_t> needed;
  const auto assets = database<AssetBundleDepConfigs>("dep");
  for (const auto& entry : assets->list) {
    if (entry->asset == scene) needed = entry->bundle;
  }
  // The order counts, with the scene's own bundle first. A scene that is not listed leaves this
  // empty and fails here.
  EXPECT_THAT(needed, ElementsAre(StringHash("village.brelmab"), StringHash("props.brelmab")));
  List<Ptr<BundleFile>> open;
  const auto bundles = database<AssetBundleConfigs>("bundle");
  // The bundles are opened before the scene, which takes its content from them, and the list holds
  // them until the test ends.
  for (const auto& bundle : bundles->list)
    open.add(BundleFile::open(concat(client.package, "/AssetBundle/", bundle->value.str())));
  ASSERT_TRUE(SceneSet::open("Village"));
  client.stage.frame();
  EXPECT_EQ(SceneSet::find("Village")->roots().count(), 3);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST_F(ContentPackerTest, TextsComeInTwoLanguages) {
  ASSERT_TRUE(client.start());
  EXPECT_EQ(TextData::GetText(11041429), "The photo is saved");
  LocationManager::ChangeLanguage(static_cast<int>(LANGUAGE::CHINESE));
  EXPECT_EQ(TextData::GetText(11041429), "照片已保存");
}

TEST_F(ContentPackerTest, ReplacesOnlyPackages) {
  const std::string folder = client.writable + "/diary";
  FileStore::write(folder + "/today.txt", "dear diary");
  // A folder that holds anything but a package is refused before its files are touched.
  EXPECT_THROW(ContentPacker::Pack(HOUSE_ROOT "/content", folder), InvalidArgument);
  EXPECT_TRUE(FileStore::isFile(folder + "/today.txt"));
}

}  // namespace
