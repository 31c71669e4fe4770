/*
 * Checks helper functions for numbers, texts, transforms, layers, renderers, ground queries and
 * animators against scene objects made on the spot. gtest builds the fixture anew for each test,
 * so a test starts with its own TestStage and shares no fixture members with the others. The scene
 * tests set up objects, call one helper and read the effect back from the object itself, often
 * calling a second helper on the state the first one left. The order of the steps within such a
 * test therefore matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/tools/BrelmTools/Format.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/testing/TestStage.h"
#include "map/collision/GroundQueries.h"

using namespace brelm;
using testing::ElementsAre;

namespace {

struct BrelmToolsTest : testing::Test {
  TestStage stage;
};

TEST_F(BrelmToolsTest, RoundingFollowsTheWrittenDigits) {
  using namespace BrelmTools;
  // Halves go to the even neighbour: 2.5 falls to 2 while 3.5 rises to 4.
  EXPECT_EQ(Round(2.5, 0), 2);
  EXPECT_EQ(Round(3.5, 0), 4);
  // The expected value is a float literal on purpose: as a double, -1.2f differs from -1.2, so the
  // rounded result has to carry float precision.
  EXPECT_EQ(Round(-1.25, 1), -1.2f);
  EXPECT_EQ(Ceiling(-1.21, 1), -1.3);
  EXPECT_EQ(Ceiling(2.3, 2), 2.3) << "2.3 x 100 is 229.99... in binary";
  EXPECT_EQ(Floor(-1.29, 1), -1.2);
  EXPECT_EQ(Floor(2.3, 2), 2.3);
  // Here a half goes up, 1.25 to 1.3, where Round would choose the even digit; the remainder of
  // 1.201 is below a half and is dropped.
  EXPECT_EQ(SeeDownUp(1.201, 1), 1.2);
  EXPECT_EQ(SeeDownUp(1.25, 1), 1.3);
  EXPECT_EQ(Floor(-INFINITY, 1), -INFINITY);
}

TEST_F(BrelmToolsTest, Amounts) {
  // Without a text table a unit shows as its number there.
  const std::string wan = "[NO LABEL]11050200", yi = "[NO LABEL]11050201";
  // Columns are the number, its short form with about four digits, and its long form with a comma
  // before the last four. 123456789 is 1.2345... units of 10^8, hence "1.23", or 12345.6789 units
  // of 10^4, rounded to 12346 and written "1,2346". In the last row 12e15 is 120000000 units of
  // 10^8 and still gets a single comma.
  const std::tuple<double, std::string, std::string> cases[] = {
      {7, "7", "7"},
      {12.5, "12.50", "12.50"},
      {123.46, "123.5", "123.5"},
      {500, "500", "500"},
      {1234, "1234", "1234"},
      {12000, "1.20" + wan, "1,2000"},
      {1234567, "123.5" + wan, "123,4567"},
      {12345678, "1235" + wan, "1234,5678"},
      {123456789, "1.23" + yi, "1,2346" + wan},
      {12345678901, "123.5" + yi, "123,4568" + wan},
      {1.5e12, "1.50" + wan + yi, "1,5000" + yi},
      {12e15, "12000" + wan + yi, "12000,0000" + yi},
  };
  for (const auto& [number, four, eight] : cases) {
    EXPECT_EQ(BrelmTools::SetFourDigitNumValue(number), four) << number;
    EXPECT_EQ(BrelmTools::SetEightDigitNumValue(number), eight) << number;
  }
  // The sign is put back in front of the shortened amount: 12345 / 10000 is 1.2345, cut to two
  // decimals.
  EXPECT_EQ(BrelmTools::GetNumFormatVaule(-12345, 4), "-1.23" + wan);
  EXPECT_EQ(BrelmTools::GetNumFormatVaule(-0.5, 0), "-0.5");
  EXPECT_EQ(BrelmTools::GetChineseNumeric(11), "");
}

TEST_F(BrelmToolsTest, Times) {
  // Up to 99 hours the units are joined; from 100 hours on, only whole days remain. 360000 s are
  // 100 h, or 4 days and 4 hours, and the 4 hours are not shown.
  const std::pair<int, const char*> cases[] = {{-5, "-5s"},      {59, "59s"},           {61, "1m1s"},
                                               {3661, "1h1m1s"}, {359999, "99h59m59s"}, {360000, "4d"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(BrelmTools::GetTimeFormatStr(seconds, false), text);
  // 3725 is 1 * 3600 + 2 * 60 + 5. Hours do not turn into days in this form, and they may grow
  // past two digits.
  EXPECT_EQ(BrelmTools::GetTimeHHMMSSStr(3725), "01:02:05");
  EXPECT_EQ(BrelmTools::GetTimeHHMMSSStr(360000), "100:00:00");
}

TEST_F(BrelmToolsTest, Names) {
  using namespace BrelmTools;
  // A Chinese character counts as two and a Latin letter as one: 3 * 2 + 2 = 8. It is neither the
  // number of bytes nor that of characters.
  EXPECT_EQ(GetCharacterCount("三国人ab"), 8);
  EXPECT_TRUE(IsContainChinese("ab三") && !IsContainChinese("ab"));
  // Each percent sign of the address is doubled; without an address the bare label comes back,
  // free of any markup.
  EXPECT_EQ(GetHyperlinkText("http://x/%%", "go"), "[url=http://x/%%%%][u]go[/u][/url]");
  EXPECT_EQ(GetHyperlinkText("", "go"), "go");
  // This encoder turns even plain letters into lower-case hex, while the next one leaves them as
  // letters; its flag raises the whole result to upper case, so "a" becomes "A".
  EXPECT_EQ(UrlEncode("a b\n"), "%61%20%62%0a");
  EXPECT_EQ(UrlEncode_New("a/é", true), "A%2F%C3%A9");
  EXPECT_EQ(GetFieldName("Effects/fx_hit.bytes"), "fx_hit");
  EXPECT_EQ(GetFieldName("fx_hit.bytes"), "fx_hit");
  EXPECT_TRUE(IsLinearTex("wall_n.png") && !IsLinearTex("wall.png"));
  // Two numbers are enough for a Vector3, whose z then stays 0, but three are not accepted for a
  // Vector2 and yield zero.
  EXPECT_EQ(ListToVector3(List<int>{1, 2}), Vector3(1, 2, 0));
  EXPECT_EQ(ListToVect2(List<float>{1, 2, 3}), Vector2::zero);
}

TEST_F(BrelmToolsTest, WhatIsNotThereIsPassedOver) {
  using namespace BrelmTools;
  // The pointer still refers to something after destroyNow, so the loop covers two kinds of
  // absence: a destroyed object and a null pointer.
  const Ptr<SceneObject> gone = SceneObject::create();
  destroyNow(gone);
  for (const Ptr<SceneObject>& object : {gone, Ptr<SceneObject>()}) {
    SetActive(object, false);
    SetLayer(object, 3, true);
    EXPECT_EQ(GetOrAddComponent<BoxCollider>(object), nullptr);
  }
  const Ptr<Transform> nowhere;
  SetPosition(nowhere, 1, 2, 3);
  Show(nowhere, true);
  SetParent(nowhere, nowhere);
  // Setting one coordinate is stricter than setting all three: it throws for a missing transform.
  EXPECT_THROW(SetPositionX(nowhere, 1), NullReference);
}

TEST_F(BrelmToolsTest, PlacesAndParents) {
  using namespace BrelmTools;
  const Ptr<Transform> parent = SceneObject::create("parent")->transform();
  const Ptr<Transform> child = SceneObject::create("child")->transform();
  parent->setPosition({5, 0, 0});
  child->setLocalScale({2, 2, 2});
  child->setPosition({1, 1, 1});
  // Of the child's local state the scale survives, but its position becomes zero. It lands on the
  // parent at (5, 0, 0), not at (6, 1, 1).
  SetParentKeepLocalState(child, parent);
  EXPECT_EQ(child->position(), Vector3(5, 0, 0));
  EXPECT_EQ(child->localScale(), Vector3(2, 2, 2));
  // The last argument is the position relative to the parent, 5 + 0 and 0 + 1; unlike the call
  // before, this one also resets the scale.
  SetParent(child, parent, {0, 1, 0});
  EXPECT_EQ(child->position(), Vector3(5, 1, 0));
  EXPECT_EQ(child->localScale(), Vector3::one);
  SetPositionY(child, 7);
  EXPECT_EQ(child->position(), Vector3(5, 7, 0));

  // Hiding moves the object far away along z and leaves it active, so code that asks activeSelf()
  // cannot tell that it is hidden.
  Show(child, false);
  EXPECT_EQ(child->localPosition(), Vector3(0, 0, 10001));
  EXPECT_TRUE(child->object()->activeSelf());
  child->object()->setActive(false);
  // Showing does not bring back the place from before hiding, which was (0, 7, 0) relative to the
  // parent; it sets zero and also activates the object.
  Show(child, true);
  EXPECT_TRUE(child->object()->activeSelf() && child->localPosition() == Vector3::zero);
}

TEST_F(BrelmToolsTest, LayersLeaveExcludedTreesAlone) {
  const Ptr<SceneObject> root = SceneObject::create("root");
  const Ptr<SceneObject> spared = SceneObject::create("spared", root->transform());
  const Ptr<SceneObject> below = SceneObject::create("below", spared->transform());
  const Ptr<SceneObject> other = SceneObject::create("other", root->transform());
  BrelmTools::SetLayerExclude(root, 4, {spared});
  // Both reached objects carry layer 4, hence the sum of 8. The excluded one shields its own
  // children as well, so "below" keeps layer 0.
  EXPECT_EQ(root->layer() + other->layer(), 8);
  EXPECT_EQ(spared->layer() + below->layer(), 0);
  BrelmTools::SetLayerRecursive(root->transform(), 5);
  EXPECT_EQ(below->layer(), 5);
}

TEST_F(BrelmToolsTest, KeptRoots) {
  SceneObject::create("scene");
  const Ptr<SceneObject> kept = SceneObject::create("kept");
  SceneSet::keep(kept);
  EXPECT_THAT(BrelmTools::GetDontDestroyOnLoadGameObjects(), ElementsAre(kept->transform()));
  // The numbers count up from 1000 with each call, so nothing earlier in this test may ask for
  // one.
  EXPECT_EQ(BrelmTools::GetGenerateMiniMapGroup(), 1000);
  EXPECT_EQ(BrelmTools::GetGenerateMiniMapGroup(), 1001);
}

TEST_F(BrelmToolsTest, RenderersLightMapsAndTweens) {
  const Ptr<SceneObject> parent = SceneObject::create("parent");
  const Ptr<SceneObject> child = SceneObject::create("child", parent->transform());
  const Ptr<Renderer> renderer = parent->addComponent<MeshRenderer>();
  // The child has no renderer of its own; the helper finds the one on the parent above it.
  BrelmTools::HandleRendererState(child, false);
  EXPECT_FALSE(renderer->enabled());
  const Ptr<ParticleSystem> sparks = parent->addComponent<ParticleSystem>();
  BrelmTools::HandleRendererState(child, false);
  EXPECT_FALSE(sparks->emits);
  BrelmTools::HandleRendererState(child, true);
  EXPECT_TRUE(sparks->emits && renderer->enabled());

  // Switching off the parent makes the child inactive in the scene while its own flag stays true.
  // Only the helper can then have cleared activeSelf().
  child->addComponent<ParticleSystem>();
  parent->setActive(false);
  BrelmTools::HidePlayerPartilce(parent);
  EXPECT_FALSE(child->activeSelf()) << "inactive ones are found, too";
  parent->setActive(true);
  child->setActive(true);

  const auto old = make<Texture>(1, 1), next = make<Texture>(1, 1);
  // Both entries get the new colour texture, and the direction texture of the first is dropped;
  // the number of entries stays at two.
  Environment::current().setLightMaps({{.color = old, .direction = old}, {.color = old}});
  BrelmTools::SetMainCityLightingMap(next);
  EXPECT_THAT(Environment::current().lightMaps(), ElementsAre(LightMap{.color = next}, LightMap{.color = next}));

  parent->transform()->setPosition({1, 0, 0});
  const Ptr<Transform> target = SceneObject::create("target")->transform();
  target->setPosition({5, 0, 0});
  BrelmTools::AddTweenPosition(child->transform(), target, 0.5, [] { TestStage::note("there"); });
  // 30 * 0.02 is 0.6 seconds, a little more than the 0.5 of the tween, so it has arrived and the
  // single note is there.
  stage.frames(30, 0.02);
  EXPECT_EQ(child->transform()->position(), target->position());
  EXPECT_EQ(TestStage::takeCalls(), "there");
}

TEST_F(BrelmToolsTest, GroundAndColliders) {
  using namespace BrelmTools;
  Layers::load("8 Ground\n9 Building\n");
  const Ptr<SceneObject> ground = SceneObject::create("ground");
  ground->setLayer(8);
  // The box is centred on the origin and 2 high, so its top is at y = 1 and the answer lies 0.1
  // above it. It spans x from -5 to 5, which is why the query at x = 50 finds nothing and returns
  // zero.
  ground->addComponent<BoxCollider>()->size = {10, 2, 10};
  EXPECT_EQ(GetRayCastGroundPosition({1, 50, 2}), Vector3(1, 1.1f, 2));
  EXPECT_EQ(GetRayCastGroundPosition({50, 0, 0}), Vector3::zero);
  EXPECT_EQ(HeroToGroundDis(VInt3(1, 3, 2), true), VInt(1));
  EXPECT_EQ(HeroToGroundDis(VInt3(50, 3, 0), true), VInt(0));

  const Ptr<SceneObject> door = SceneObject::create("door_a");
  door->setLayer(9);
  door->setTag("Door");
  door->addComponent<BoxCollider>();
  EXPECT_TRUE(CheckHasCollider(Vector3(0, 0, 1), 1, 1 << 9));
  EXPECT_FALSE(CheckHasCollider(door->transform(), 1, 1 << 9, "Wall", "Door")) << "names with _a do not count";
  door->setName("door");
  // The collider's tag has to equal one of the two names given; "Door" is the second here.
  EXPECT_TRUE(CheckHasCollider(door->transform(), 1, 1 << 9, "Wall", "Door"));
  EXPECT_FALSE(CheckHasCollider(door->transform(), 1, 1 << 9, "Wall", ""));
}

TEST_F(BrelmToolsTest, DirectionsToATarget) {
  using BrelmTools::IsGetPosition;
  const Vector3 here, ahead{0, 0, 5}, forward = Vector3::forward;
  // Without a direction only being there counts. With one, the target also counts as reached once
  // it no longer lies ahead, as (5, 0, 0) does at a right angle to forward.
  EXPECT_TRUE(IsGetPosition(here, here, Vector3::zero, 0));
  EXPECT_FALSE(IsGetPosition(here, ahead, Vector3::zero, 0));
  EXPECT_TRUE(IsGetPosition(here, {0, 0, 1.1f}, forward, 1)) << "near enough";
  EXPECT_FALSE(IsGetPosition(here, ahead, forward, 0));
  EXPECT_TRUE(IsGetPosition(here, {5, 0, 0}, forward, 0));
  EXPECT_TRUE(IsGetPosition(here, {0.3f, 0, 5}, {0.0599f, 0, 1.0001f}, 2)) << "the cosine is just above 1";
}

// Makes a controller with two states. Mentioning "rest" is enough to insert it, and it gives an
// animator somewhere to be other than the state under test until that is played.
Ptr<AnimatorController> controllerOf(const std::string& clipName, const std::string& state) {
  const auto controller = make<AnimatorController>();
  controller->states["rest"];
  controller->states[state].clip = make<AnimationClip>();
  controller->states[state].clip->setName(clipName);
  return controller;
}

TEST_F(BrelmToolsTest, PlaysOnTheFirstAnimatorThatHasTheClip) {
  const auto actor = SceneObject::create("actor");
  List<Ptr<Animator>> animators;
  // All three controllers have a state "san_end", so the state alone cannot decide. Only the clip
  // names of the second and third contain "_san_end", and the second comes first among the
  // children.
  for (const char* clip : {"sword_run", "umbrella_san_end", "hat_san_end"}) {
    const auto part = SceneObject::create(clip, actor->transform());
    animators.add(part->addComponent<Animator>());
    animators.back()->setController(controllerOf(clip, "san_end"));
  }
  // The actor's own animator has no controller and must not stop the search.
  actor->addComponent<Animator>();
  BrelmTools::PlayAnimate(actor, "_san_end", "san_end");
  // A step of zero seconds lets the requested state take effect without moving time on.
  for (const auto& animator : animators) animator->update(0);
  EXPECT_FALSE(animators[0]->currentState().isName("san_end"));
  EXPECT_TRUE(animators[1]->currentState().isName("san_end"));
  EXPECT_FALSE(animators[2]->currentState().isName("san_end"));
}

TEST_F(BrelmToolsTest, AnOverrideControllerLetsGoOfItsBase) {
  const auto animator = SceneObject::create("actor")->addComponent<Animator>();
  const auto base = controllerOf("run", "run"), next = controllerOf("walk", "walk");
  const auto exchanging = make<AnimatorController>();
  exchanging->setBase(base);
  animator->setController(exchanging);
  // A null replacement changes nothing: the states of the base can still be reached.
  BrelmTools::ReplaceAnimator(animator, nullptr);
  EXPECT_TRUE(animator->hasState("run"));
  // The new controller takes the place of the exchanging one instead of becoming its base, and the
  // old base is released.
  BrelmTools::ReplaceAnimator(animator, next);
  EXPECT_EQ(animator->controller(), next);
  EXPECT_EQ(exchanging->base(), nullptr);
}

}  // namespace
