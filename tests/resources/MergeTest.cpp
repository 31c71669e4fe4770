/*
 * Checks how parts of a figure are merged into one skinned mesh with one texture atlas, and how
 * pixels are packed into ETC and PVRTC blocks. The merging tests build a PartsShelf, which packs
 * small bundles and writes raw textures, then send requests and run frames until a callback has
 * added a soldier or counted a failure. Several of them end with ResourceMgr::Clear and one more
 * frame, after which no bundle may be open and no error logged. The compression tests need no
 * shelf: they feed pictures made in code to the encoders and read the blocks back.
 */
#include <gmock/gmock.h>

#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "resources/Shelf.h"
#include "resources/textures/EtcPack.h"
#include "resources/textures/PvrtcCompress.h"
#include "resources/textures/TexCompressTool.h"

using namespace brelm;

namespace {

/// A body and a weapon, each with a skin of one colour.
struct PartsShelf : Shelf {
  // Body and sword share this text, and with it one mesh and one material, so only their textures
  // tell them apart in the merged result. Each part brings exactly one bone, which lets a test
  // count parts by counting bones.
  static constexpr char kPart[] =
      "children:\n  - {object: Root_node}\n  - {object: MeshRenderer, components: [{SkinnedRenderer: {mesh: "
      "$part.mesh, material: $part.mat, bones: [../Root_node]}}]}";
  PartsShelf()
      : Shelf({{"parts/body.prefab", kPart},
               {"parts/sword.prefab", kPart},
               {"parts/surface.shader", kShader},
               {"parts/part.mat", "shader: $surface.shader"},
               {"parts/part.mesh", "pivots: [[0, 0, 0]]\nsolids: [{shape: Cube, size: [1, 1, 1], bone: 0}]"}}) {
    // The list is compressed first and encrypted second, so a reader has to undo the two in the
    // opposite order. Its keys are names without an extension, while the requests name
    // "body.prefab".
    FileStore::write(
        package + "/Json/Resources/mergeTexture.json",
        GlobalCrypto::Encrypte(GlobalCrypto::Compress(
            R"({"part": [{"textureName": "body.tga", "property": "_MainTex"}], "body": [{"textureName": "body.tga", "property": "_MainTex"}], "sword": [{"textureName": "sword.tga", "property": "_MainTex"}]})")));
    // The explicit length 4 is needed because the pixel begins with zero bytes, at which a plain
    // literal would end. The bytes run blue, green, red, alpha, so the body is red and the sword
    // blue. Together they have 256 * (192 + 64) pixels, which is a square of 256.
    paint("body.tga", 256 * 192, {"\0\0\xff\xff", 4});
    paint("sword.tga", 256 * 64, {"\xff\0\0\xff", 4});
  }
  void paint(const std::string& name, int pixels, std::string_view bgra) const {
    // The header is eighteen zero bytes, so width and height stand nowhere in the file; only the
    // number of pixels that follow tells one size from another.
    std::string file(18, '\0');
    while (pixels-- > 0) file += bgra;
    FileStore::write(concat(package, "/MergeTexture/", name), file);
  }
  void request() {
    // Both callbacks hold `this`, so the shelf must outlive the request until it has ended or been
    // dropped.
    ResourceMgr::CreateMergeInstanceAsync(
        [this](const Ptr<InstanceObject>& one, const Ptr<Object>&) { soldiers.add(one->m_GameObject); }, nullptr,
        [this](const std::string&, const Ptr<Object>&) { ++failures; }, EnumMergeType::EMT_Monster,
        RessStorgeType::RST_Never, {"body.prefab", "sword.prefab"});
  }
  List<Ptr<SceneObject>> soldiers;
  int failures = 0;
};

TEST(Merging, PartsBecomeOneMeshWithOneAtlasThatAllInstancesShare) {
  PartsShelf shelf;
  shelf.request();
  // The second request comes before any frame has run, so the two are under way together and must
  // still end with the same mesh object.
  shelf.request();
  shelf.frames(30);
  ASSERT_EQ(shelf.soldiers.count(), 2);
  const auto skin = [&](int i) { return shelf.soldiers[i]->componentInChildren<SkinnedRenderer>(true); };
  EXPECT_EQ(skin(0)->mesh, skin(1)->mesh);
  EXPECT_EQ(skin(0)->mesh->submeshCount(), 1);
  const Ptr<Texture> atlas = skin(0)->sharedMaterial()->getTexture("_MainTex");
  // Column 10 is read in rows 191 and 192, across the seam: the body fills the 192 rows from 0 to
  // 191 and is red, and the sword's blue starts right after it.
  EXPECT_EQ(atlas->pixels(10, 191, 1, 2), (std::vector{Color(1, 0, 0, 1), Color(0, 0, 1, 1)}));

  ResourceMgr::Clear();
  shelf.frames(1);
  // The test still holds this Ptr, yet it must read as empty: a Ptr turns false once its object is
  // destroyed.
  EXPECT_FALSE(atlas);
  EXPECT_EQ(shelf.bundles(), 0);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Merging, APartStaysAsLongAsWhatWasMergedOfIt) {
  PartsShelf shelf;
  shelf.request();
  shelf.frames(30);
  // Somebody else shows the parts for a while.
  for (const char* part : {"body.prefab", "sword.prefab"})
    shelf.prefabs().DestroyInstance(shelf.prefabs().CreateInstance(part));
  // The instances made above are gone again, so only the merged soldier still needs the parts'
  // material. If merging did not count as a use, this call would take the shader away from it.
  ResourceMgr::ClearNoUse();
  EXPECT_TRUE(shelf.soldiers[0]->componentInChildren<SkinnedRenderer>(true)->sharedMaterial()->shader());
}

TEST(Merging, AMissingTextureFailsEveryRequestAndALaterOneTriesAgain) {
  PartsShelf shelf;
  std::filesystem::remove(shelf.package + "/MergeTexture/sword.tga");
  shelf.request();
  shelf.request();
  shelf.frames(30);
  // Both requests wait for the same merge, and its failure has to reach each of them, not just the
  // first.
  EXPECT_EQ(shelf.failures, 2);
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("merge texture load error")));

  // Once the file is back, a new request must succeed, so the failure may not be remembered.
  // "abcd" serves as any four bytes of a pixel.
  shelf.paint("sword.tga", 256 * 64, "abcd");
  shelf.request();
  shelf.frames(30);
  EXPECT_EQ(shelf.soldiers.count(), 1);
}

TEST(Merging, OneThatAChangeOfScenesDropsHoldsNothingAndDoesNotFailTheNextRequest) {
  // Clear strikes after 0 to 11 frames, so that it meets the merge at different stages, from not
  // begun to possibly finished.
  for (int frames = 0; frames < 12; ++frames) {
    SCOPED_TRACE(frames);
    PartsShelf shelf;
    shelf.request();
    shelf.frames(frames);
    const int before = shelf.soldiers.count();
    ResourceMgr::Clear();
    shelf.request();
    shelf.frames(30);
    EXPECT_EQ(shelf.failures, 0);
    // `before` counts what arrived ahead of Clear. Just one more may come, from the second
    // request; a dropped request that still delivered would make it two.
    EXPECT_EQ(shelf.soldiers.count(), before + 1);
    ResourceMgr::Clear();
    shelf.frames(1);
    EXPECT_EQ(shelf.bundles(), 0);
    EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
  }
}

TEST(Merging, AMountOfFivePartsTakesItsMaterialAndLeavesNothingBehind) {
  PartsShelf shelf;
  shelf.paint("body.tga", 512 * 224, "abcd");
  Ptr<SceneObject> mount;
  shelf.prefabs().CreateMergeMonsterInstanceForMount(
      [&](const Ptr<InstanceObject>& one, const Ptr<Object>&) { mount = one->m_GameObject; }, RessStorgeType::RST_Never,
      nullptr, EnumMergeType::EMT_Mount, nullptr, List<std::string>(5, "body.prefab"), List<std::string>(5, "part.mat"),
      "Mount_1");
  shelf.frames(40);
  ASSERT_TRUE(mount);
  const auto skin = mount->componentInChildren<SkinnedRenderer>(true);
  // Five times the same part gives five bones: bones of equal name are not folded into one.
  EXPECT_EQ(skin->bones.count(), 5);
  EXPECT_TRUE(skin->sharedMaterial()->getTexture("_MainTex"));
  ResourceMgr::Clear();
  shelf.frames(1);
  EXPECT_EQ(shelf.bundles(), 0);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

/// One channel of one pixel of a block, as the format's standard reads it.
int etcChannel(std::span<const uint8_t> block, int x, int y, size_t channel) {
  constexpr int kSteps[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
  // Bit 1 of byte 3 chooses the differential mode. Bit 0 turns the split: when set, the halves lie
  // one above the other and y decides, otherwise side by side and x decides.
  const bool isDifferential = block[3] & 2, isSecond = (block[3] & 1 ? y : x) >= 2;
  // Without the differential mode each half has four bits of its own, and times 17 spreads 0..15
  // over 0..255.
  int base = (isSecond ? block[channel] & 15 : block[channel] >> 4) * 17;
  if (isDifferential) {
    // The second half is stored as a signed difference of three bits: 3 stays 3, 4 becomes -4 and
    // 7 becomes -1. The five bits are then widened by repeating their top three, so 31 gives 248 |
    // 7 = 255.
    const int fiveBits = (block[channel] >> 3) + (isSecond ? ((block[channel] & 7) ^ 4) - 4 : 0);
    base = fiveBits << 3 | fiveBits >> 2;
  }
  // Pixels are numbered down the columns, so x = 1, y = 2 is place 6. Bytes 4 and 5 hold the
  // signs, bytes 6 and 7 the choice of the larger step.
  const int place = x * 4 + y, sign = (block[4] << 8 | block[5]) >> place & 1,
            large = (block[6] << 8 | block[7]) >> place & 1;
  const int step = kSteps[block[3] >> (isSecond ? 2 : 5) & 7][large];
  return std::clamp(base + (sign ? -step : step), 0, 255);
}

TEST(TextureCompression, EtcBlocksDecodeToNearlyThePicture) {
  constexpr int kSide = 32;
  std::vector<uint8_t> rgba, blocks;
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x)
      for (const int value : {x * 4 + y * 3, y < 14 ? 30 + x * 3 : 220, 200 - y * 2, 255})
        rgba.push_back(static_cast<uint8_t>(value));
  EtcPack::compressImageData(rgba, kSide, kSide, std::array{EtcPack::Plane::Color}, blocks);
  ASSERT_EQ(blocks.size(), kSide * kSide / 2u);
  int worst = 0;
  for (size_t i = 0; i < rgba.size(); ++i) {
    const int x = static_cast<int>(i / 4 % kSide), y = static_cast<int>(i / 4 / kSide);
    // Blocks lie row by row, eight to a row and eight bytes each: pixel (9, 5) is in block 1 * 8 +
    // 2 = 10, at byte 80. Alpha is left out of the comparison, as these blocks hold colour only.
    const auto block = std::span(blocks).subspan(static_cast<size_t>(y / 4 * kSide / 4 + x / 4) * 8);
    if (i % 4 != 3) worst = std::max(worst, std::abs(etcChannel(block, x % 4, y % 4, i % 4) - rgba[i]));
  }
  EXPECT_LE(worst, 20);
}

TEST(TextureCompression, CopiesFromTheThreadArriveInTheOrderOfTheRequests) {
  ClientStage client;
  TexCompressTool& tool = *TexCompressTool::Instance();
  std::vector<int> widths;
  // The largest comes first, so a smaller one that is done sooner could overtake it if the order
  // were not kept.
  for (const int side : {64, 4, 16})
    tool.CompressTexture(make<Texture>(side, side, PixelFormat::Rgba32, true), TexCompressTool::Codec::CODEC_ETC2,
                         TexCompressTool::CompressFormat::ETC2PACKAGE_RGBA_NO_MIPMAPS, false, true,
                         [&](const Ptr<Texture>& copy) { widths.push_back(copy->width()); });
  EXPECT_TRUE(widths.empty());
  for (int round = 0; round < 5000 && widths.size() < 3; ++round) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    tool.Update();
  }
  EXPECT_THAT(widths, testing::ElementsAre(64, 4, 16));
}

TEST(TextureCompression, PvrtcBlocksOfOneColourHoldItTwiceInMortonOrder) {
  std::vector<Color> colors(16 * 16, Color(0, 0, 1, 1));
  // Paints rows 0 to 3 of columns 4 to 7 red, which is exactly the block at (1, 0); the rest stays
  // blue.
  for (size_t i = 0; i < 16; ++i) colors[i / 4 * 16 + 4 + i % 4] = Color(1, 0, 0, 1);
  const std::vector<uint8_t> bytes = PvrtcCompress::EncodeRgb4Bpp(colors, 16, 16);
  ASSERT_EQ(bytes.size(), 128u);
  const auto coloursOf = [&](size_t block) { return std::vector(&bytes[block * 8 + 4], &bytes[block * 8 + 7] + 1); };
  EXPECT_EQ(PvrtcCompress::GetMortonNumber(1, 0), 2u);
  // The upper four bytes of a block are two little-endian colours of 16 bits. Red is 0xfc00 in
  // both. Blue differs, 0x801e and 0x801f, because the first colour has one bit less for blue and
  // gives its lowest bit to the mode.
  EXPECT_THAT(coloursOf(2), testing::ElementsAre(0x00, 0xfc, 0x00, 0xfc));
  EXPECT_THAT(coloursOf(1), testing::ElementsAre(0x1e, 0x80, 0x1f, 0x80));
}

}  // namespace
