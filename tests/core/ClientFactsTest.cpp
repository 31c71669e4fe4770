/*
 * Checks what the client learns about itself: its server list, addresses from the package, version
 * numbers, frame rate and layers. The values start from defaults or from a first lookup, and the
 * tests change the source afterwards to see whether the answer follows. Files are written to the
 * package folder of the FileStore before InitValue() reads them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/files/GlobalCrypto.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/PublicTool.h"
#include "engine/device/FileStore.h"
#include "engine/testing/TestStage.h"

using namespace brelm;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct ClientFactsTest : testing::Test {
  TestStage stage;
};

TEST_F(ClientFactsTest, ServersOfTheUpdateReply) {
  ClientConfig config;
  // Entries are separated by semicolons and hold name, address and port. Names are stored in lower
  // case, which makes the second "west" a duplicate; a port that is no number becomes 0 and the
  // entry stays.
  config.InitReleaseValue("West:10.0.0.1:13001;broken:1;west:10.0.0.9:5;East:10.0.0.2:none");
  EXPECT_EQ(config.RELEASE_ADDR.count(), 2);
  EXPECT_EQ(config.RELEASE_ADDR.at("west"), "10.0.0.1") << "the first of two servers of one name stays";
  EXPECT_EQ(config.RELEASE_PORT.at("west"), 13001);
  EXPECT_EQ(config.RELEASE_PORT.at("east"), 0);
  EXPECT_THAT(TestStage::takeErrors(),
              ElementsAre("server config error :broken:1 Length must be three when split the str with ':'.",
                          StartsWith("server config error :west:10.0.0.9:5 ")));
  EXPECT_FALSE(config.USE_HVDIR);
  config.InitReleaseValue("");
  EXPECT_TRUE(config.USE_HVDIR);
  EXPECT_EQ(config.RELEASE_ADDR.count(), 2) << "an empty reply only switches to the directory service";
}

TEST_F(ClientFactsTest, ThePackageOverridesTheDefaults) {
  ClientConfig config;
  config.InitValue();
  // Until a package says otherwise, this field holds its own name as a placeholder.
  EXPECT_EQ(config.UPDATE_URL, "UPDATE_URL");
  EXPECT_EQ(config.CDN_DOWNLOAD_NUM, "0");
  const std::string package = FileStore::folder(FileStore::Folder::Package);
  // Spaces and line breaks are dropped, so both lines join into "1234".
  FileStore::write(package + "/jobNum.cf", " 12\n34\n");
  GlobalCrypto::InitCry("00112233445566778899aabbccddeeff");
  // Compressed first and encrypted second, so reading has to undo the two in reverse order. The
  // cipher must be initialised before this call. The number 7 arrives as the text "7", and a key
  // that is absent keeps its default.
  FileStore::write(
      package + "/Json/ResClientImportValueList.json",
      GlobalCrypto::Encrypte(GlobalCrypto::Compress(R"({"UPDATE_URL": "http://update", "NOTICE_URL": 7})")));
  config.InitValue();
  EXPECT_EQ(config.CDN_DOWNLOAD_NUM, "1234");
  EXPECT_EQ(config.UPDATE_URL, "http://update");
  EXPECT_EQ(config.GetNoticeUrl(), "7");
  EXPECT_EQ(config.UPDATE_URL_BAK, "UPDATE_URL_BAK");
}

TEST_F(ClientFactsTest, VersionsAsNumbers) {
  // Three parts give first * 1000000 + second * 10000 + third: 1000000 + 50000 + 12. A fourth part
  // is ignored and a lone number stands for itself, but two parts are an error.
  EXPECT_EQ(PublicTool::GetVerInit("1.5.12"), 1050012);
  EXPECT_EQ(PublicTool::GetVerInit("1.2.3.4"), 1020003);
  EXPECT_EQ(PublicTool::GetVerInit("7"), 7);
  EXPECT_EQ(PublicTool::GetVerInit(""), 0);
  for (const char* broken : {"1.5", "1.x.2", "seven"}) EXPECT_THROW(PublicTool::GetVerInit(broken), FormatError);
  EXPECT_EQ(PublicTool::GetName(typeid(ClientConfig)), "ClientConfig");
}

TEST_F(ClientFactsTest, FactsAreAskedOnce) {
  DeviceFacts::current().targetFrameRate = 30;
  EXPECT_EQ(BrApplication::targetFrameRate(), 30);
  // The first answer is kept, so a later change on the device goes unnoticed; only the setter
  // changes both the kept value and the device.
  DeviceFacts::current().targetFrameRate = 20;
  EXPECT_EQ(BrApplication::targetFrameRate(), 30);
  BrApplication::setTargetFrameRate(60);
  EXPECT_EQ(BrApplication::targetFrameRate(), 60);
  EXPECT_EQ(DeviceFacts::current().targetFrameRate, 60);
}

TEST_F(ClientFactsTest, LayersAndTheirMasks) {
  EXPECT_EQ(LayerConstants::Door(), -1);
  // A missing layer is -1, and its mask is bit 31 alone, as a shift by -1 taken modulo 32 gives.
  // It is not an empty mask.
  EXPECT_EQ(LayerConstants::DoorLayerMask(), INT32_MIN);
  Layers::load("8 Ground\n9 Building\n10 Door\n11 NoneIngore\n12 3DName\n");
  EXPECT_EQ(LayerConstants::Door(), 10) << "a missing layer is looked up again";
  EXPECT_EQ(LayerConstants::BuildingNoneIngoreAndDoorLayerMask(), 1 << 9 | 1 << 10 | 1 << 11);
  EXPECT_EQ(LayerConstants::HeadName(), LayerConstants::TDName());
}

}  // namespace
