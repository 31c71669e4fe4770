/*
 * Loads templates from prefab text and compares the object trees, field values and errors that
 * come out. The fixture registers the types and one paint file, then its door() helper wraps field
 * lines in a template with a knob below the door and loads it. It returns the door inside the
 * template itself, while made keeps the template, so a test that wants an independent tree calls
 * create() on it. Errors gather in the stage until a test takes them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/AssetKind.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/math/Registration.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace engine {
namespace {

using testing::ElementsAre;

class Paint : public Asset {
 public:
  int red = 0;
  Ptr<Paint> under;
};

struct Hinge {
  float angle = 90;
  Vector3 axis = Vector3::up;
  Ptr<Paint> paint;
};

class Lock : public Component {
 public:
  int code = 0;
};

class Door : public Component {
 public:
  enum class Way { In, Out };

  std::string label;
  int price = 0;
  Way way = Way::In;
  Ptr<SceneObject> knob;
  Ptr<Lock> lock;
  List<Ptr<Lock>> locks;
  Ptr<Paint> paint;
  Ptr<SceneObject> spare;
  // Differs from Hinge's own defaults of 90 and up, so a test can tell a kept value from a fresh
  // one.
  Hinge hinge{45, Vector3::one, nullptr};
  List<Hinge> hinges;
  OrderedMap<std::string, int> prices;

  void onWake() override { TestStage::note(label + (lock ? ":" + std::to_string(lock->code) : "")); }
};

class TemplateTest : public testing::Test {
 protected:
  TemplateTest() {
    registerMath();
    registerAssets();
    TypeBuilder<Paint>("Paint").base<Asset>().field("red", &Paint::red).field("under", &Paint::under);
    TypeBuilder<Hinge>("Hinge").field("angle", &Hinge::angle).field("axis", &Hinge::axis).field("paint", &Hinge::paint);
    TypeBuilder<Door::Way>("Way").constant("In", Door::Way::In).constant("Out", Door::Way::Out);
    registerComponent<Lock>("Lock").field("code", &Lock::code);
    registerComponent<Door>("Door")
        .needs<Lock>()
        .field("label", &Door::label)
        .field("price", &Door::price)
        .field("way", &Door::way)
        .field("knob", &Door::knob)
        .field("lock", &Door::lock)
        .field("locks", &Door::locks)
        .field("paint", &Door::paint)
        .field("spare", &Door::spare)
        .field("hinge", &Door::hinge)
        .field("hinges", &Door::hinges)
        .field("prices", &Door::prices);
    AssetKind::add<Paint>({"paint"});
    AssetStore::addFile("house/colors/red.paint", "red: 255");
  }

  /// The door of a template with this text below "Door:".
  Ptr<Door> door(const std::string& fields) {
    AssetStore::addFile("house/door.prefab", R"(
object: door
components:
  - Door:
)" + fields + R"(
children:
  - object: knob
    components: [{Lock: {code: 7}}, {Lock: {code: 8}}]
)");
    // Tests that call this repeatedly count on the load giving the text just added, not an earlier
    // one under the same path.
    made = AssetStore::load<Template>("house/door");
    return made->object()->component<Door>();
  }

  TestStage stage;
  Ptr<Template> made;
};

TEST_F(TemplateTest, ATreeComesFromText) {
  AssetStore::addFile("button.prefab", R"(
object: button
layer: UI
tag: Player
pos: [10, 20, 0]
scale: [2, 2, 2]
components: [Lock]
children:
  - object: caption
    active: false
    rot: [0, 90, 0]
)");
  // The name is given without extension and with other capitals than the file has.
  const auto button = AssetStore::load<Template>("Button")->create();
  EXPECT_EQ(button->name(), "button(Clone)");
  EXPECT_EQ(button->layer(), 5);
  EXPECT_EQ(button->tag(), "Player");
  EXPECT_EQ(button->transform()->position(), Vector3(10, 20, 0));
  EXPECT_EQ(button->transform()->scale(), Vector3(2, 2, 2));
  EXPECT_TRUE(button->component<Lock>());
  const auto caption = button->transform()->find("caption");
  EXPECT_FALSE(caption->object()->activeSelf());
  // 90 degrees about the y axis turn forward into right.
  EXPECT_EQ(caption->forward(), Vector3::right);
  EXPECT_THAT(stage.takeErrors(), ElementsAre());
}

TEST_F(TemplateTest, FieldsTakeWhatTheirTypeWants) {
  // The type of the field decides how text is read: "$5 ./off" stays as it is for a string, while
  // the same signs lead to an asset or an object elsewhere.
  const auto door = this->door(R"(
      label: $5 ./off
      price: 5
      way: Out
      knob: ./knob
      lock: ./knob
      locks: [., ./knob:Lock]
      paint: $colors/red.paint
      spare: $door.prefab
      hinge: {angle: 10}
      hinges: [{axis: [0, 0, 1]}, {paint: $red.paint}]
      prices: {1001: 5, gate: 6}
)");
  // Paths after $ start at the folder of the template, so colors/red.paint is found in house and
  // the bare red.paint is not. That hinge still joins the list, as the count of 2 below shows.
  EXPECT_THAT(stage.takeErrors(), ElementsAre(testing::HasSubstr("there is no asset \"red.paint\"")));
  const auto red = AssetStore::load<Paint>("HOUSE/colors/Red");
  EXPECT_EQ(red->red, 255);
  EXPECT_EQ(door->label, "$5 ./off");
  EXPECT_EQ(door->way, Door::Way::Out);
  EXPECT_EQ(door->knob->name(), "knob");
  // A path to an object gives its first Lock, with code 7, not the second with 8.
  EXPECT_EQ(door->lock->code, 7);
  EXPECT_EQ(door->paint, red);
  EXPECT_EQ(door->spare, made->object());
  EXPECT_EQ(door->hinge.angle, 10);
  EXPECT_EQ(door->hinge.axis, Vector3::one) << "a struct keeps what the text does not name";
  ASSERT_EQ(door->hinges.count(), 2);
  EXPECT_EQ(door->hinges[0].axis, Vector3::forward);
  EXPECT_EQ(door->prices.valueOr("1001", 0), 5);
}

TEST_F(TemplateTest, ReferencesLeadIntoTheCopy) {
  door("      {label: door, lock: ./knob, paint: $colors/red.paint, spare: $door.prefab}");
  const auto copy = made->create()->component<Door>();
  EXPECT_EQ(stage.takeCalls(), "door:7") << "only the copy wakes, with its fields set";
  // ./knob is the copy's own child, whereas the paint is an asset that copy and template share.
  EXPECT_EQ(copy->lock->object(), copy->transform()->find("knob")->object());
  EXPECT_EQ(copy->paint, made->object()->component<Door>()->paint);
}

TEST_F(TemplateTest, AFaultIsToldWithItsPlaceAndTheRestGoesOn) {
  struct Case {
    // Each text also sets the label to x, which proves that loading went on after the fault. Only
    // the start of the first error is compared.
    const char *fields, *error;
  } cases[] = {
      {"      {colour: 1, label: x}", "house/door.prefab:5: Door has no field \"colour\""},
      {"      price: many\n      label: x", "house/door.prefab:5: \"many\" does not fit \"price\""},
      {"      {price: 1.5, label: x}", "house/door.prefab:5: \"price\" takes whole numbers"},
      {"      {knob: ./bell, label: x}", "house/door.prefab:5: there is no object \"./bell\""},
      {"      {knob: ../../x, label: x}", "house/door.prefab:5: there is no object \"../../x\""},
      {"      {lock: $colors/red.paint, label: x}", "house/door.prefab:5: \"$colors/red.paint\" is no Lock"},
      {"      {paint: {red: 1}, label: x}", "house/door.prefab:5: no group of members can be a Paint"},
      {"      {hinge: {angel: 1}, label: x}", "house/door.prefab:5: Hinge has no field \"angel\""},
      {"      label: x\n  - Dor\n  - Paint: {}", "house/door.prefab:6: there is no component \"Dor\""},
      {"      label: x\nchildern: []", "house/door.prefab:6: an object has no member \"childern\""},
  };
  for (const Case& one : cases) {
    EXPECT_EQ(door(one.fields)->label, "x") << one.fields;
    const auto errors = stage.takeErrors();
    ASSERT_FALSE(errors.empty()) << one.fields;
    EXPECT_THAT(errors[0], testing::StartsWith(one.error));
  }
}

TEST_F(TemplateTest, ATemplateBuildsOnAnother) {
  door("      {label: plain, price: 3}");
  AssetStore::addFile("house/gate.prefab", R"(
template: $door.prefab
pos: [1, 0, 0]
components:
  - Door: {label: wide}
  - Lock: {code: 5}
  - Lock: {code: 6}
)");
  const auto gate = AssetStore::load<Template>("house/gate")->object();
  // The text has no object line, and the name comes out as that of the file, not the door's.
  EXPECT_EQ(gate->name(), "gate");
  EXPECT_EQ(gate->component<Door>()->label, "wide");
  // The price of 3 comes from the door's template, since the gate names only the label.
  EXPECT_EQ(gate->component<Door>()->price, 3);
  std::vector<int> codes;
  for (const auto& lock : gate->components<Lock>()) codes.push_back(lock->code);
  EXPECT_THAT(codes, ElementsAre(5, 6)) << "the lock that came with the door is changed, the other added";
  EXPECT_TRUE(gate->transform()->find("knob"));

  // The child that names its own file is refused with one error, and its sibling x is still built.
  AssetStore::addFile("loop.prefab", "children: [{template: $loop.prefab}, {object: x}]");
  EXPECT_TRUE(AssetStore::load<Template>("loop")->object()->transform()->find("x"));
  EXPECT_THAT(stage.takeErrors(), ElementsAre("loop.prefab:1: a template cannot contain itself"));
}

}  // namespace
}  // namespace engine
