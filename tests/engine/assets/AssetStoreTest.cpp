/*
 * Checks how assets are found, loaded, shared and let go, from single files and from bundles. A
 * path leads to one asset however it is spelled or asked for, and references between files are
 * followed while loading. What lives on depends on who still holds it, so the tests drop their
 * references, unload or close, and read the notes that dying assets leave. Faults in files end as
 * lines in the log and a null result, which is why many tests finish by taking the errors.
 */
#include "engine/assets/AssetStore.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/AssetKind.h"
#include "engine/assets/BundleBuilder.h"
#include "engine/assets/BundleFile.h"
#include "engine/assets/DataFile.h"
#include "engine/assets/NameHash.h"
#include "engine/assets/SceneFile.h"
#include "engine/assets/Template.h"
#include "engine/base/TextNode.h"
#include "engine/base/TypeRegistry.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/testing/TestStage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Two of them may refer to each other.
class Link : public Asset {
 public:
  Ptr<Link> next;
  Ptr<SceneObject> model;
  // Destruction leaves a note, so a test can see when an asset really goes and in which order.
  ~Link() override { TestStage::note("-" + name()); }
};

class AssetStoreTest : public testing::Test {
 protected:
  AssetStoreTest() {
    registerAssets();
    TypeBuilder<Link>("Link").base<Asset>().field("next", &Link::next).field("model", &Link::model);
    AssetKind::add<Link>({"link"});
  }

  std::string folder(const std::string& name) { return FileStore::folder(FileStore::Folder::Package) + "/" + name; }
  /// A bundle of these files, in the package folder.
  std::string bundle(std::initializer_list<std::pair<const char*, const char*>> files) {
    const std::string source = folder("source");
    // Files of an earlier bundle would otherwise get into this one.
    if (FileStore::isFolder(source)) FileStore::remove(source);
    for (const auto& [name, content] : files) FileStore::write(source + "/" + name, content);
    // Paths in the bundle get this prefix and are held in lower case: "Door.prefab" becomes
    // "game/door.prefab".
    BundleBuilder::build(source, folder("test.bundle"), "Game/");
    return folder("test.bundle");
  }

  TestStage stage;
};

TEST_F(AssetStoreTest, BuiltInFilesAreFoundWithoutTheirExtension) {
  FileStore::write(folder("Resources/VerUpdate/Window.prefab"), "object: window");
  FileStore::write(folder("Resources/VerUpdate/Window.txt"), "hello");
  const auto window = AssetStore::load<Template>("VerUpdate/Window");
  EXPECT_EQ(window->path(), "verupdate/window.prefab");
  EXPECT_EQ(window, AssetStore::load<Template>("verupdate/window.PREFAB"));
  // The same path as the window's: the wanted type decides between the two files.
  EXPECT_EQ(AssetStore::load<DataFile>("VerUpdate/Window")->bytes(), "hello");
  EXPECT_EQ(AssetStore::load("VerUpdate/Nothing"), nullptr);
  EXPECT_EQ(AssetStore::load<Link>("VerUpdate/Window"), nullptr);
  EXPECT_THAT(stage.takeErrors(), ElementsAre());
}

TEST_F(AssetStoreTest, ABrokenFileGivesNoneAndALineInTheLog) {
  AssetStore::addFile("a.prefab", "object: a\n  b: [");
  AssetStore::addFile("b.blob", "x");
  AssetStore::addFile("c.asset", "asset: Lamp");
  for (const char* path : {"a.prefab", "b.blob", "c.asset"}) EXPECT_EQ(AssetStore::load(path), nullptr);
  EXPECT_THAT(stage.takeErrors(), ElementsAre(HasSubstr("a.prefab:2: "), "b.blob: no kind of assets has this extension",
                                              "c.asset: there is no class of assets \"Lamp\""));
}

TEST_F(AssetStoreTest, ADataAssetSaysWhatItIs) {
  AssetStore::addFile("a.asset", "# By hand\nasset: Link\nnext: $b.asset");
  // When b asks for a, a is still being read, so the store has to know it before it is complete.
  AssetStore::addFile("b.asset", "asset: Link\nnext: $a.asset");
  const auto a = AssetStore::load<Link>("a.asset");
  EXPECT_EQ(a->next->next, a) << "two assets may refer to each other";
  EXPECT_THAT(stage.takeErrors(), ElementsAre());
  // Two counted references in a ring would keep each other alive.
  a->next = nullptr;
}

TEST_F(AssetStoreTest, ARequestIsDoneInALaterFrame) {
  AssetStore::addFile("a.txt", "a");
  const auto request = AssetStore::loadLater("a.txt");
  const auto early = AssetStore::loadLater("a.txt");
  // asset() finishes only this request; the other one for the same path goes on waiting for a
  // frame.
  EXPECT_TRUE(early->asset());
  EXPECT_TRUE(early->isDone()) << "reading the result completes it";
  request->addCompleted([](const auto&) { TestStage::note("done"); });
  EXPECT_FALSE(request->isDone());
  // Upper case makes no difference here either. The request stays open, however many frames pass,
  // until letGo.
  AssetStore::holdBack("A.txt");
  stage.frames(3);
  EXPECT_FALSE(request->isDone());
  AssetStore::letGo("a.txt");
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "done");
  EXPECT_EQ(request->asset<DataFile>(), early->asset());

  // From here on the path gives nothing, even though its asset was loaded before.
  AssetStore::breakPath("a.txt");
  EXPECT_EQ(AssetStore::loadLater("a.txt")->asset(), nullptr);
}

TEST_F(AssetStoreTest, UnusedAssetsGo) {
  AssetStore::addFile("a.link", "next: $b.link");
  AssetStore::addFile("b.link", "");
  AssetStore::addFile("c.link", "model: $m.prefab");
  AssetStore::addFile("m.prefab", "children: [{object: x}]");
  AssetStore::add("made", make<Link>());
  // Nobody keeps the result, so a is unused, and with it b.
  AssetStore::load("a.link");
  auto c = AssetStore::load<Link>("c.link");
  AssetStore::unloadUnused();
  EXPECT_EQ(stage.takeCalls(), "-a -b") << "what only the first one used goes as well";
  ASSERT_TRUE(c->model) << "who holds the object uses the template";
  EXPECT_EQ(c->model, AssetStore::load<Template>("m")->object());

  const Ptr<SceneObject> model = std::exchange(c->model, nullptr);
  // Now c no longer refers to the model, but the test holds the object, and that keeps its
  // template as well: loading it later gives the same address.
  AssetStore::unloadUnused();
  EXPECT_TRUE(model);
  const SceneObject* address = model.raw();
  c = nullptr;
  AssetStore::unloadUnused();
  EXPECT_EQ(AssetStore::load<Template>("m")->object().raw(), address);
  EXPECT_TRUE(AssetStore::load("made")) << "nobody could bring this one back";
}

TEST_F(AssetStoreTest, ABundleGivesOutWhatIsInIt) {
  const std::string path = bundle({{"Door.prefab", "object: door"}, {"sub/a.link", "model: $door.prefab"}});
  EXPECT_FALSE(AssetStore::has("game/door.prefab"));
  // This is how Android names a file inside a package; it leads to the same bundle as the plain
  // path opened below.
  const auto open = BundleFile::open("jar:file:///base.apk!/assets/test.bundle");
  ASSERT_TRUE(open);
  EXPECT_THAT(open->assetPaths(), ElementsAre("game/door.prefab", "game/sub/a.link"));
  const auto link = open->load<Link>("Game/Sub/A.link");
  EXPECT_EQ(link->model, AssetStore::load<Template>("game/door.prefab")->object());

  const auto again = BundleFile::open(path);
  EXPECT_EQ(again->load("game/sub/a.link"), link) << "one file, one asset";
  // Both openings share the assets, so these stay until the second is closed. Then they go even
  // though link still points to one, and link reads as null.
  open->close(true);
  EXPECT_TRUE(link);
  again->close(true);
  EXPECT_FALSE(link);
  EXPECT_EQ(again->load("game/sub/a.link"), nullptr);
  EXPECT_EQ(AssetStore::load("game/sub/a.link"), nullptr);
}

TEST_F(AssetStoreTest, AssetsMayOutliveTheirBundle) {
  const auto open = BundleFile::open(bundle({{"a.link", "model: $m.prefab"}, {"b.link", ""}, {"m.prefab", "{}"}}));
  EXPECT_EQ(open->loadAll().count(), 3);
  auto a = AssetStore::load<Link>("game/a.link");
  // Closing with false spares what is held: b, which nobody holds, goes at once, while a stays
  // with its model but can no longer be found by its path.
  open->close(false);
  EXPECT_EQ(stage.takeCalls(), "-b");
  EXPECT_TRUE(a->model);
  EXPECT_FALSE(AssetStore::has("game/a.link"));
  a = nullptr;
  AssetStore::unloadUnused();
  EXPECT_EQ(stage.takeCalls(), "-a");
}

TEST_F(AssetStoreTest, ABundleOpensByRequest) {
  const auto request = BundleFile::openLater(bundle({{"a.txt", "a"}}));
  const auto missing = BundleFile::openLater("nowhere");
  stage.frames(2);
  EXPECT_TRUE(request->isDone());
  EXPECT_EQ(request->bundle()->loadLater("game/a.txt")->asset<DataFile>()->bytes(), "a");
  EXPECT_TRUE(missing->isDone());
  EXPECT_EQ(missing->bundle(), nullptr);
  EXPECT_THAT(stage.takeErrors(), ElementsAre()) << "whoever asks for a missing bundle deals with it";
}

TEST_F(AssetStoreTest, ADamagedBundleIsToldInTheLog) {
  // The temporary string lives until bundle() has returned, so its pointer is good for the whole
  // call.
  const std::string path = bundle({{"a.txt", std::string(5000, 'a').c_str()}});
  std::string bytes = FileStore::read(path);
  FileStore::write(folder("short"), bytes.substr(0, bytes.size() / 2));
  EXPECT_EQ(BundleFile::open(folder("short")), nullptr);
  EXPECT_THAT(stage.takeErrors(), ElementsAre(HasSubstr("/short: ")));

  ZipWriter writer;
  writer.add("manifest.txt", "a.txt\ttxt\ta.txt\nb.txt\ttxt\tb.txt\nc.txt\n");
  writer.add("a.txt", "a");
  writer.save(folder("odd"));
  const auto odd = BundleFile::open(folder("odd"));
  EXPECT_THAT(stage.takeErrors(), ElementsAre(HasSubstr("/odd/manifest.txt:2: "), HasSubstr("/odd/manifest.txt:3: ")));
  EXPECT_TRUE(odd->load("a.txt")) << "the rest can be used";
}

TEST_F(AssetStoreTest, TheBuilderKnowsWhatNeedsWhat) {
  const std::string source = folder("source");
  // Among the needs, the first and the last reference stay as written, while $b.prefab:Y loses the
  // part after the colon and gets the folder of a. '$no' in quotes is plain text and needs
  // nothing.
  FileStore::write(source + "/ui/a.prefab",
                   "components: [{X: {a: $../other.mat, b: $b.prefab:Y, c: '$no', d: $ui/b}}]");
  FileStore::write(source + "/ui/B.prefab", "{}");
  // Neither this file nor the hidden one is read as data; their open brackets would otherwise be
  // an error, as the one in d.mat is below.
  FileStore::write(source + "/c.lua", "x = '$no' -- [");
  FileStore::write(source + "/.hidden", "[");
  const auto entries = BundleBuilder::build(source, folder("one"));
  ASSERT_EQ(entries.count(), 3);
  EXPECT_EQ(entries[2].path, "ui/a.prefab");
  EXPECT_THAT(entries[2].needs, ElementsAre("../other.mat", "ui/b.prefab", "ui/b"));
  // b stands before a, which needs it, against the order of the alphabet.
  EXPECT_EQ(entries[1].path, "ui/b.prefab");

  BundleBuilder::build(source, folder("two"));
  EXPECT_EQ(FileStore::read(folder("one")), FileStore::read(folder("two")));
  FileStore::write(source + "/d.mat", "a: 1\nb: [");
  EXPECT_THROW(BundleBuilder::build(source, folder("two")), FormatError);
}

TEST_F(AssetStoreTest, ScenesOpenFromFiles) {
  SceneFile::addPart("fog", [](Scene&, const TextNode& part) { TestStage::note("fog" + part.text); });
  const auto open = BundleFile::open(bundle({{"maps/Village.scene", R"(
scene: village
fog: 5
sky: blue
objects:
  - object: ground
  - template: $gate.prefab
)"},
                                             {"maps/gate.prefab", "object: gate"}}));
  EXPECT_FALSE(SceneSet::open("Town"));
  ASSERT_TRUE(SceneSet::open("Village"));
  stage.frame();
  EXPECT_EQ(SceneSet::active()->name(), "Village");
  ASSERT_EQ(SceneSet::active()->roots().count(), 2);
  EXPECT_TRUE(SceneObject::find("gate")->isActive());
  EXPECT_EQ(stage.takeCalls(), "fog5");
  EXPECT_THAT(stage.takeErrors(),
              ElementsAre(HasSubstr("\"Town\""), "game/maps/village.scene:4: a scene has no part \"sky\""));
}

TEST_F(AssetStoreTest, NamesHaveTheirNumber) {
  // The number is signed, and this one lies above the largest int32_t, so it comes out negative
  // and needs the cast.
  EXPECT_EQ(nameHash("123456789"), static_cast<int32_t>(0xCBF43926));
  EXPECT_EQ(nameHash(""), 0);
}

}  // namespace
}  // namespace engine
