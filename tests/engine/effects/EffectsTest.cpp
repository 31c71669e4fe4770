/*
 * Drives particles, trails, shadows, springs, sky and rich text through a stage whose frames have
 * a chosen length, so that times and corners can be worked out by hand. Each test places
 * components on fresh scene objects, sets their public fields, lets frames pass and then looks at
 * state or at the drawn mesh. Rich text also needs hooks, which supply its pictures and keep its
 * results; the test installs its own before it sets a text.
 */
#include "engine/effects/Effects.h"

#include <gmock/gmock.h>

#include "engine/effects/DayNightCycle.h"
#include "engine/effects/LensFlareBatch.h"
#include "engine/effects/MeshShadowReceiver.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/PlaneShadowReceiver.h"
#include "engine/effects/Projector.h"
#include "engine/effects/RichTextMesh.h"
#include "engine/effects/SpringManager.h"
#include "engine/effects/TrailRenderer.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/ui/UiStage.h"

namespace engine {
namespace {

using testing::ElementsAre;

class EffectsTest : public testing::Test {
 protected:
  // The stage is a member and therefore already stands when the components are registered.
  EffectsTest() { registerEffects(); }
  // Sets the position before adding the component, so that a component which looks at its place
  // while waking finds the right one.
  template <class T>
  static Ptr<T> place(const std::string& name = "", const Vector3& position = {}) {
    const auto object = SceneObject::create(name);
    object->transform()->setPosition(position);
    return object->addComponent<T>();
  }
  UiStage stage;
};

TEST_F(EffectsTest, ParticlesPlayAnewAtEachActivationAndEnd) {
  const auto system = place<ParticleSystem>();
  system->loop = false;
  system->duration = 1;
  // At speed 2 a frame of 0.4 moves the time by 0.8. The second frame would reach 1.6, beyond the
  // duration of 1, and ends the playing; the particles already out live on for a while, so
  // isAlive() outlasts isPlaying().
  system->speed = 2;
  system->lifetime = 0.4f;
  const auto renderer = system->object()->component<ParticleRenderer>();
  ASSERT_TRUE(renderer);
  EXPECT_TRUE(system->isPlaying());
  stage.frame(0.4);
  EXPECT_FLOAT_EQ(system->time(), 0.8f);
  stage.frame(0.4);
  EXPECT_FALSE(system->isPlaying());
  EXPECT_TRUE(system->isAlive() && renderer->drawnMesh()) << "the last particles are still in the air";
  stage.frame(0.4);
  EXPECT_FALSE(system->isAlive() || renderer->drawnMesh());

  // Neither play() nor the half second simulated while inactive may survive: activation starts
  // from 0.
  system->object()->setActive(false);
  system->play();
  system->simulate(0.5f);
  system->object()->setActive(true);
  EXPECT_TRUE(system->isPlaying());
  EXPECT_EQ(system->time(), 0);
  // However long the frame in which it began was.
  stage.frame(0.4);
  system->stop();
  stage.frame(10);
  system->play();
  EXPECT_TRUE(system->isPlaying());
}

TEST_F(EffectsTest, ParticlesPauseAndMoveOnWithTheirChildren) {
  const auto root = place<ParticleSystem>("root");
  const auto child = SceneObject::create("child", root->transform())->addComponent<ParticleSystem>();
  root->duration = child->duration = 2;
  // The argument leaves the children out; the calls further down without it take them along.
  root->pause(false);
  EXPECT_TRUE(root->isPaused() && child->isPlaying());
  root->play();
  stage.frame(0.5);
  // Starts over by default and leaves the systems paused: the child stands at exactly 1, not at
  // 1.5, although a frame of 0.5 came before.
  root->simulate(1);
  EXPECT_TRUE(child->isPaused());
  EXPECT_EQ(child->time(), 1);
  // Without children and without starting over: 1 + 1.5 = 2.5, which in a cycle of 2 is 0.5. The
  // child stays at 1.
  root->simulate(1.5f, false, false);
  EXPECT_EQ(root->time(), 0.5f) << "it is in its next cycle";
  EXPECT_EQ(child->time(), 1);
  root->simulate(0);
  root->play();
  EXPECT_EQ(child->time(), 0);

  // A paused game: what is moved by hand must not begin again at its end.
  Clock::setTimeScale(0);
  root->loop = false;
  for (int i = 0; i < 5; ++i) {
    // Five steps of 1 run far past the duration of 2. With the loop off the time must reach 5; a
    // play() that began anew after the end would set it back. The frames add nothing, because the
    // time scale is 0.
    root->simulate(1, false, false);
    root->play();
    stage.frame(1);
  }
  EXPECT_EQ(root->time(), 5);
  // The scale is still 0, so only a system on unscaled time can move on.
  child->usesUnscaledTime = true;
  stage.frame(1);
  EXPECT_GT(child->time(), 0);
}

TEST_F(EffectsTest, Trails) {
  const auto weapon = place<WeaponTrail>();
  EXPECT_FALSE(weapon->drawnMesh());
  weapon->activate();
  EXPECT_TRUE(weapon->drawnMesh());
  // The switch is static and holds for all weapon trails, so it has to be set back before the
  // checks that follow.
  WeaponTrail::setAllowed(false);
  EXPECT_FALSE(weapon->isShown());
  WeaponTrail::setAllowed(true);
  weapon->forcesEnd = true;
  EXPECT_FALSE(weapon->isShown());
  weapon->forcesEnd = false;
  // Releasing twice must do no harm, and activate() has to build the mesh again afterwards.
  weapon->releaseMesh();
  weapon->releaseMesh();
  EXPECT_FALSE(weapon->drawnMesh());
  weapon->activate();
  EXPECT_TRUE(weapon->drawnMesh());

  const auto trail = place<TrailRenderer>();
  // The object never moves, yet the length is 3 after three frames of 1: it measures time, not
  // distance.
  stage.frames(3, 1);
  EXPECT_FLOAT_EQ(trail->length(), 3);
  trail->clear();
  EXPECT_EQ(trail->length(), 0);
}

TEST_F(EffectsTest, ShadowsFallOnFloorsAndMeshes) {
  const auto projector = place<Projector>("light", {0, 10, 0});
  // Turned by 90 degrees about x, the projector looks straight down from a height of 10.
  projector->transform()->setEulerAngles({90, 0, 0});
  projector->orthographic = true;
  projector->orthographicSize = 2;
  const auto floor = place<PlaneShadowReceiver>("floor", {0, 1, 0});
  floor->projector = projector;
  floor->target = SceneObject::create("hero")->transform();
  // A changed shadow comes as another mesh object, so the old one is kept for comparison.
  const Ptr<Mesh> before = floor->mesh();
  stage.frame();
  EXPECT_NE(floor->mesh(), before);
  // Half the width is the orthographic size, 2. The shadow lies at the height of the target, 0,
  // which is -1 as seen from the floor object at 1.
  EXPECT_THAT(floor->mesh()->vertices(),
              ElementsAre(Vector3(-2, -1, -2), Vector3(-2, -1, 2), Vector3(2, -1, 2), Vector3(2, -1, -2)));
  EXPECT_EQ(floor->mesh()->normals()[0], Vector3::up);
  EXPECT_EQ(floor->drawnMesh()->submeshCount(), 1);

  // From here on a frame leaves the mesh alone and only updateShadow() renews it, which is why the
  // corner is still at -2 after the frame.
  floor->isManual = true;
  projector->orthographic = false;
  projector->fieldOfView = 90;
  stage.frame();
  EXPECT_EQ(floor->mesh()->vertices()[0], Vector3(-2, -1, -2));
  floor->updateShadow();
  // With a field of view of 90 degrees half the width equals the distance. From 10 down to the
  // target at 0 that is 10; measured to the floor object it would be 9.
  EXPECT_EQ(floor->mesh()->vertices()[0], Vector3(-10, -1, -10));
  // Now the light looks upwards and finds no floor. The last mesh stays instead of becoming empty
  // or wrong.
  projector->transform()->setEulerAngles({-90, 0, 0});
  floor->updateShadow();
  EXPECT_EQ(floor->mesh()->vertices()[0], Vector3(-10, -1, -10)) << "the light misses the floor";

  const auto ground = place<MeshShadowReceiver>();
  ground->surface = Mesh::shape(Mesh::Shape::Plane);
  ground->updateShadow();
  // The shadow is drawn on the triangles of the surface itself, and no projector is needed for
  // that.
  EXPECT_EQ(ground->drawnMesh()->triangles(), ground->surface->triangles());
}

TEST_F(EffectsTest, SpringsRunInSightAndRelax) {
  const auto spring = place<SpringManager>();
  EXPECT_TRUE(spring->isRunning());
  spring->inSight = false;
  EXPECT_FALSE(spring->isRunning());
  // Both conditions count: being in sight does not help while a stop is forced.
  spring->inSight = spring->forceStop = true;
  EXPECT_FALSE(spring->isRunning());
  // Drops the stiffness to 1, from where it returns to the set value within a frame of 1. The
  // forced stop is still on, so this does not depend on the springs running.
  spring->smooth();
  EXPECT_EQ(spring->presentStiffness(), 1);
  stage.frame(1);
  EXPECT_EQ(spring->presentStiffness(), spring->stiffness);
}

TEST_F(EffectsTest, SkyAndFlares) {
  EXPECT_FALSE(DayNightCycle::current());
  const auto sky = place<DayNightCycle>();
  EXPECT_EQ(DayNightCycle::current(), sky);
  // Times wrap around the 86400 seconds of a day: -100 becomes 86300. One second of frame time
  // then adds one.
  sky->setTimeOfDay(-100);
  EXPECT_EQ(sky->timeOfDay(), 86300);
  sky->rains = true;
  stage.frame(5);
  EXPECT_EQ(sky->timeOfDay(), 86305);
  // Rain sets in gradually and is at half strength after 5 seconds.
  EXPECT_FLOAT_EQ(sky->rainIntensity(), 0.5f);
  sky->strike();
  EXPECT_TRUE(sky->isFlashing());
  stage.frame(1);
  EXPECT_FALSE(sky->isFlashing());
  // An inactive sky remains the current one. A newer sky takes its place, and destroying that one
  // gives it back, so the skies behave like a stack.
  sky->object()->setActive(false);
  EXPECT_TRUE(DayNightCycle::current());
  const auto overlay = place<DayNightCycle>();
  EXPECT_EQ(DayNightCycle::current(), overlay);
  destroyNow(overlay);
  EXPECT_EQ(DayNightCycle::current(), sky) << "that of the scene below";
  destroyNow(sky->object());
  EXPECT_FALSE(DayNightCycle::current());

  const auto batch = place<LensFlareBatch>();
  const auto flare = place<LensFlare>();
  // Flares do not announce themselves; the batch sees them only when it is refreshed.
  EXPECT_TRUE(batch->flares().empty());
  batch->refresh();
  EXPECT_THAT(batch->flares(), ElementsAre(flare));
}

// ---- Rich text

class Coin : public RichTextSprite {
 public:
  Vector4 border() const override { return {}; }
  Vector2 scale() const override { return {2, 1}; }
  float extraAdvance() const override { return 0.5f; }
  // Writes four corners from the given index on and moves the index past them, since the next
  // character continues there. The arrays must already have room for them.
  void fill(RichTextCorners& corners, const Color& color, int& index) const override {
    for (const Vector3& corner : {Vector3(0, 0), Vector3(0, 1), Vector3(2, 1), Vector3(2, 0)}) {
      corners.colors[static_cast<size_t>(index)] = color;
      corners.vertices[static_cast<size_t>(index++)] = corner;
    }
  }
};

class GameText : public RichTextHooks {
 public:
  // A null result means that nothing is kept yet for this source text.
  Ptr<RichTextResult> findResult(const std::string& source) override { return kept.valueOr(source, nullptr); }
  void keepResult(const std::string& source, const Ptr<RichTextResult>& result) override { kept[source] = result; }
  // Null for an unknown name tells the reader to leave the tag standing as plain text.
  Ptr<RichTextSprite> sprite(const std::string& name) override { return name == "coin" ? make<Coin>() : nullptr; }
  OrderedMap<std::string, Ptr<RichTextResult>> kept;
};

TEST_F(EffectsTest, RichTextReadsTagsAndSetsPictures) {
  const auto hooks = make<GameText>();
  RichTextHooks::install(hooks);
  const auto mesh = place<RichTextMesh>();
  mesh->usesResultCache = true;
  mesh->textMaterial = make<Material>();
  // The colour tags vanish, the coin becomes one blank at index 2, and the unknown picture and the
  // lone "<" stay as written. So "c" is character 3, and white again after the closing tag.
  mesh->setText("a<c=#ff0000>b</c><q=coin>c\nd<q=none><3");
  EXPECT_EQ(mesh->result()->text, "ab c\nd<q=none><3");
  EXPECT_EQ(mesh->result()->characters[0]->color, Color::white);
  EXPECT_EQ(mesh->result()->characters[1]->color, Color::red);
  EXPECT_EQ(mesh->result()->characters[3]->color, Color::white);

  const Ptr<Mesh> drawn = mesh->drawnMesh();
  EXPECT_EQ(drawn->submeshCount(), 2) << "characters, and the coin";
  EXPECT_EQ(mesh->sharedMaterials().size(), 2);
  // Each visible character takes four corners: 0 to 7 are "a" and "b", the coin starts at 8, "c"
  // at 12 and "d" at 16, since the line break has none. The coin is 2 wide with 0.5 extra, so "c"
  // starts at 1 + 2 + 0.5 = 3.5.
  EXPECT_EQ(drawn->vertices()[8], Vector3(1, 0, 0)) << "the coin stands behind two characters of half a unit";
  EXPECT_EQ(drawn->vertices()[12], Vector3(3.5f, 0, 0)) << "c";
  EXPECT_EQ(drawn->vertices()[16], Vector3(0, -1, 0)) << "d";

  const auto other = place<RichTextMesh>();
  other->usesResultCache = true;
  other->setText(mesh->text());
  // The very same object is expected, found through the hooks by its source text.
  EXPECT_EQ(other->result(), mesh->result());
}

}  // namespace
}  // namespace engine
