/*
 * Feeds broken or excessive prefab text to the template loader and checks that it reports an
 * error. A test registers what its text needs, writes the text below the package's Resources
 * folder and loads it by bare name through faultsOf. That helper drops the loaded template, so a
 * test sees only the errors the stage gathered.
 */
#include <gmock/gmock.h>

#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/base/TypeRegistry.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "engine/testing/TestStage.h"

using namespace engine;
using testing::Contains;
using testing::HasSubstr;

namespace {

struct Lever : Component {
  enum class Side { Left, Right } side = Side::Left;
};

struct DamagedTemplatesTest : testing::Test {
  DamagedTemplatesTest() { registerAssets(); }
  static void write(const std::string& name, const std::string& text) {
    FileStore::write(concat(FileStore::folder(FileStore::Folder::Package), "/Resources/", name, ".prefab"), text);
  }
  static std::vector<std::string> faultsOf(const std::string& name) {
    AssetStore::load<Template>(name);
    return TestStage::takeErrors();
  }
  TestStage stage;
};

TEST_F(DamagedTemplatesTest, ANumberThatIsNoMemberIsRefused) {
  registerEnum<Lever::Side>("Side", {"Left", "Right"});
  registerComponent<Lever>("Lever").field("side", &Lever::side);
  write("lever", "object: lever\ncomponents:\n  - Lever: {side: 40}");
  EXPECT_THAT(faultsOf("lever"), Contains(HasSubstr("lever.prefab:3: 40 is no member of Side")));
}

TEST_F(DamagedTemplatesTest, TemplatesOfTemplatesHaveAnEnd) {
  // No link names an earlier one, so a check for cycles alone would not end this chain of 101
  // templates.
  for (int i = 0; i < 100; ++i) write(concat("link", i), concat("children: [{template: $link", i + 1, "}]"));
  write("link100", "object: last");
  std::string children;
  for (int i = 0; i < 400; ++i) children += "{template: $NEXT},";
  // 400 groups of 400 children ask for 160,000 objects at a depth of three templates, so the
  // number must be limited apart from the depth.
  write("crowd", concat("children: [", replaceText(children, "NEXT", "group"), "]"));
  write("group", concat("children: [", replaceText(children, "NEXT", "link100"), "]"));
  EXPECT_THAT(faultsOf("link0"), Contains(HasSubstr("deep")));
  EXPECT_THAT(faultsOf("crowd"), Contains(HasSubstr("objects")));
}

}  // namespace
