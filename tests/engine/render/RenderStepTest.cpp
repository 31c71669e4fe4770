/*
 * Checks what a frame draws and in which order, by comparing the text of the DrawLog line by line.
 * Each line names the camera, the target and the command. The fixture provides a main camera and a
 * plain material; the tests add cubes, callbacks, image passes or command buffers, run a frame and
 * read the log. Notes on the TestStage record the order of callbacks, and its errors show that a
 * failure was reported without ending the frame.
 */
#include "engine/render/RenderStep.h"

#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/surfaces/RenderTexture.h"

using namespace engine;

namespace {

class RenderSteps : public testing::Test {
 protected:
  // The members are already built when this body runs, so the camera can be tagged here.
  RenderSteps() { camera->object()->setTag("MainCamera"); }
  // Runs one frame and returns the log of that frame alone; a second call does not repeat the
  // lines of the first.
  std::string drawn() {
    stage.frame();
    return DrawLog::text();
  }

  // Has to stay the first member: it registers assets and rendering before the camera and the
  // material are made, and it is destroyed after them.
  RenderStage stage;
  Ptr<Camera> camera = RenderStage::place<Camera>("Main");
  Ptr<Material> solid = RenderStage::material("Solid");
};

TEST_F(RenderSteps, DrawsByQueueThenSortingOrderThenDistance) {
  const auto glass = RenderStage::material("Glass", Shader::Transparent);
  RenderStage::cube("glassNear", 2, glass);
  RenderStage::cube("glassFar", 9, glass);
  // The sorting order outweighs the distance: at 5 this cube would lie between the other two, but
  // -1 puts it ahead of both.
  RenderStage::cube("glassFirst", 5, glass)->sortingOrder = -1;
  RenderStage::cube("far", 8, solid);
  RenderStage::cube("near", 3, solid);
  // Solid cubes go from near to far, 3 before 8, while transparent ones go from far to near, 9
  // before 2, so that they blend over what lies behind.
  EXPECT_EQ(drawn(),
            "Main > screen: clear\n"
            "Main > screen: draw near/0 with Solid/0\n"
            "Main > screen: draw far/0 with Solid/0\n"
            "Main > screen: draw glassFirst/0 with Glass/0\n"
            "Main > screen: draw glassFar/0 with Glass/0\n"
            "Main > screen: draw glassNear/0 with Glass/0\n");
}

TEST_F(RenderSteps, LeavesOutWhatTheCameraDoesNotSee) {
  // The mask has one bit per layer. 1 admits only layer 0, while layer 5 would need 1 << 5 = 32.
  camera->cullingMask = 1;
  RenderStage::cube("seen", 1, solid);
  RenderStage::cube("otherLayer", 1, solid)->object()->setLayer(5);
  RenderStage::cube("unseen", 1, solid)->setSeen(false);
  RenderStage::cube("off", 1, solid)->setEnabled(false);
  RenderStage::cube("inactive", 1, solid)->object()->setActive(false);
  RenderStage::cube("shadow", 1, solid)->shadowMode = Renderer::ShadowMode::ShadowsOnly;
  // destroy() comes before the frame, and the object must already be missing from it.
  destroy(RenderStage::cube("destroyed", 1, solid)->object());
  EXPECT_EQ(drawn(), "Main > screen: clear\nMain > screen: draw seen/0 with Solid/0\n");
  Renderer::setAllSeen(false);
  EXPECT_EQ(drawn(), "Main > screen: clear\n");
}

/// Notes every callback of drawing, and what it is told to do in one of them.
class Witness : public Component {
 public:
  void onBeforeCull() override { TestStage::note("cull"); }
  void onBeforeRender() override { TestStage::note("before"); }
  void onAfterRender() override { TestStage::note("after"); }
  // The note is written before whenDrawn runs, so notes made inside the callback, even by another
  // camera, come after it.
  void onWillBeDrawn(const Ptr<Camera>& camera) override {
    TestStage::note(object()->name() + "By" + camera->object()->name());
    if (whenDrawn) whenDrawn();
  }
  Delegate<void()> whenDrawn;
};

TEST_F(RenderSteps, CallbacksComeInTheirOrderAndMayStillChangeTheQueue) {
  camera->object()->addComponent<Witness>();
  Camera::beforeRenderOfAny() += [](const Ptr<Camera>&) { TestStage::note("any"); };
  RenderStage::cube("a", 1, solid);
  const auto witness = RenderStage::cube("b", 2, RenderStage::material("Late"))->object()->addComponent<Witness>();
  // Asking for material() gives the renderer its own copy, hence "Late (Instance)" in the log.
  // Queue 100 lies before Geometry, so b overtakes the nearer a; this works only if sorting
  // happens after the callbacks.
  witness->whenDrawn = [&] { witness->object()->component<Renderer>()->material()->setQueue(100); };

  EXPECT_EQ(drawn(),
            "Main > screen: clear\n"
            "Main > screen: draw b/0 with Late (Instance)/0\n"
            "Main > screen: draw a/0 with Solid/0\n");
  // The camera's witness is not told that it will be drawn, as it sits on an object without a
  // renderer.
  EXPECT_EQ(TestStage::takeCalls(), "cull bByMain any before after");

  witness->whenDrawn = [] { throw InvalidOperation("broken"); };
  EXPECT_NE(drawn().find("draw a/0"), std::string::npos) << "an error ends only its callback";
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
}

TEST_F(RenderSteps, AnotherCameraMayDrawInsideACallback) {
  const auto mirror = RenderStage::place<Camera>("Mirror");
  // Disabled, so the frame does not draw it by itself; render() still works.
  mirror->setEnabled(false);
  mirror->target = make<RenderTexture>(64, 64);
  mirror->target->setName("Glass");
  const auto floor = RenderStage::cube("floor", 1, solid)->object()->addComponent<Witness>();
  floor->whenDrawn = [&] {
    // The floor is announced to the mirror as well. Without this condition the callback would ask
    // the mirror to render again from within its own rendering.
    if (Camera::current() == camera) mirror->render();
    TestStage::note(Camera::current()->object()->name());
  };
  // The mirror finishes before the main camera has even cleared its target, because the callbacks
  // come before the first command.
  EXPECT_EQ(drawn(),
            "Mirror > Glass: clear\n"
            "Mirror > Glass: draw floor/0 with Solid/0\n"
            "Main > screen: clear\n"
            "Main > screen: draw floor/0 with Solid/0\n");
  // The inner drawing ends before the outer callback writes its own note, and by then current() is
  // the main camera again.
  EXPECT_EQ(TestStage::takeCalls(), "floorByMain floorByMirror Mirror Main");
  EXPECT_EQ(Camera::current(), nullptr);

  floor->whenDrawn = [&] { camera->render(); };
  drawn();
  EXPECT_EQ(TestStage::takeErrors().size(), 0u) << "a camera does not start itself again";
}

// An image pass that copies the picture through a material. It names the source so that the log
// can show it, even in lines that were logged before the pass ran.
class Blur : public Component {
 public:
  void onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) override {
    source->setName("picture");
    Graphics::blit(source, destination, material);
  }
  Ptr<Material> material;
};

TEST_F(RenderSteps, ImagePassesHandThePictureOn) {
  // Only depth is cleared, so what is on the screen must first be copied into the temporary
  // picture that the passes read.
  camera->clearMode = Camera::ClearMode::Depth;
  for (const char* name : {"First", "Second"}) {
    camera->object()->addComponent<Blur>()->material = RenderStage::material(name);
  }
  // The first pass writes to a second temporary picture, which is the source of the next; only the
  // last pass reaches the screen. A pass of -1 is logged when blit is called without one.
  EXPECT_EQ(drawn(),
            "Main > picture: blit screen\n"
            "Main > picture: clear depth\n"
            "Main > picture: blit picture with First/-1\n"
            "Main > screen: blit picture with Second/-1\n");
  EXPECT_EQ(RenderTexture::temporariesOut(), 0);
}

TEST_F(RenderSteps, CommandBuffersRunAtTheirPlaceAndLeaveTheTargetAlone) {
  const auto buffer = make<CommandBuffer>("shadow");
  const auto cube = RenderStage::cube("hero", 1, solid);
  const PropertyId map = "_ShadowMap";
  ShaderValues globals;
  globals.setFloat("_Bias", 0.5f);
  buffer->takeTemporary(map, 256, 256, 16);
  buffer->setTarget(map);
  // The flags are depth, then colour, so the log reads "clear depth" only.
  buffer->clearTarget(true, false, Color::black);
  buffer->setGlobals(globals);
  // The last two numbers are the submesh and the pass, logged as hero/0 and Caster/2.
  buffer->draw(cube, RenderStage::material("Caster"), 0, 2);
  // One name stands for two things: the shader property to set, and the temporary texture to put
  // there.
  buffer->setGlobalTexture(map, map);
  buffer->giveBackTemporary(map);
  camera->addBuffer(Camera::Event::BeforeOpaque, buffer);
  // The buffer runs after the camera's clear and before the first opaque cube. It never sets the
  // screen as target again, yet the cube is drawn there.
  EXPECT_EQ(drawn(),
            "Main > screen: clear\n"
            "Main > _ShadowMap: clear depth\n"
            "Main > _ShadowMap: draw hero/0 with Caster/2\n"
            "Main > screen: draw hero/0 with Solid/0\n");
  const DrawEntry& last = DrawLog::entries().back();
  EXPECT_EQ(std::get<float>(*last.value("_Bias")), 0.5f);
  // Globals set by the buffer last into the camera's later draws, also for the texture given back
  // by then.
  EXPECT_TRUE(std::get<Ptr<Texture>>(*last.value(map)));
  EXPECT_EQ(RenderTexture::temporariesOut(), 0);

  camera->removeBuffer(Camera::Event::BeforeOpaque, buffer);
  buffer->clear();
  // No temporary texture has this name. Of the two commands that use it, one reports an error, and
  // the clear after them still reaches the screen.
  buffer->giveBackTemporary("nothing");
  buffer->setTarget("nothing");
  buffer->clearTarget(true, true, Color::black);
  DrawLog::clear();
  Graphics::execute(*buffer);
  EXPECT_EQ(DrawLog::text(), " > screen: clear\n") << "a broken command ends only itself";
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
}

// Only a material whose shader carries the same value for the asked tag is drawn with the
// replacement: Opaque matches, Cutout does not, and the plain one has no tag at all.
TEST_F(RenderSteps, ReplacementShadersChooseByTag) {
  const auto depth = make<Shader>("Depth");
  depth->tags["RenderType"] = "Opaque";
  const auto tagged = RenderStage::material("Tagged");
  tagged->shader()->tags["RenderType"] = "Opaque";
  const auto cutout = RenderStage::material("Cutout");
  cutout->shader()->tags["RenderType"] = "Cutout";
  RenderStage::cube("tagged", 1, tagged);
  RenderStage::cube("cutout", 1, cutout);
  RenderStage::cube("plain", 1, solid);
  camera->setEnabled(false);
  const auto count = [&](const std::string& tag) {
    DrawLog::clear();
    camera->renderWith(depth, tag);
    // One entry is the camera's clear; the rest are draws.
    return DrawLog::entries().size() - 1;
  };
  EXPECT_EQ(count("RenderType"), 1u);
  EXPECT_EQ(DrawLog::entries().back().shader, depth);
  // With an empty tag nothing is compared, and all three cubes are drawn.
  EXPECT_EQ(count(""), 3u);
}

TEST_F(RenderSteps, MaterialsBeyondTheSubmeshesAndOnlyPassesForCameras) {
  const auto outline = RenderStage::material("Outline");
  // Pass 1 is meant for shadows, so a camera skips it and draws passes 0 and 2. The cube has one
  // submesh, and the second material draws that one once more.
  outline->shader()->passes = {{"A", {}}, {"ShadowCaster", {{"LightMode", "ShadowCaster"}}}, {"B", {}}};
  RenderStage::cube("hero", 1, solid)->setSharedMaterials({solid, outline});
  EXPECT_EQ(drawn(),
            "Main > screen: clear\n"
            "Main > screen: draw hero/0 with Solid/0\n"
            "Main > screen: draw hero/0 with Outline/0\n"
            "Main > screen: draw hero/0 with Outline/2\n");
}

TEST_F(RenderSteps, LevelsOfDetailGoByTheSizeInThePicture) {
  const auto fine = RenderStage::cube("fine", 0, solid), coarse = RenderStage::cube("coarse", 0, solid);
  const auto group = RenderStage::place<LodGroup>("house");
  // A level is shown while the object's share of the picture's height reaches its number; below
  // the last one nothing is drawn.
  group->setLevels({{0.5f, {fine}}, {0.1f, {coarse}}});
  const auto shown = [&](float distance) {
    // The share falls with the distance: 0.8 at 1 unit becomes 0.2 at 4 and 0.02 at 40, so fine,
    // coarse and nothing.
    camera->transform()->setPosition({0, 0, -distance});
    const std::string text = drawn();
    return std::string(text.find("fine") != std::string::npos ? "fine" : "") +
           (text.find("coarse") != std::string::npos ? "coarse" : "");
  };
  EXPECT_EQ(shown(1), "fine");
  EXPECT_EQ(shown(4), "coarse");
  EXPECT_EQ(shown(40), "");
  group->force(0);
  EXPECT_EQ(shown(40), "fine");

  // Only children are cloned with the group, so the renderer must hang below it for the copy to
  // get its own.
  fine->transform()->setParent(group->transform());
  const auto copy = group->object()->clone()->component<LodGroup>();
  EXPECT_EQ(copy->levels()[0].height, 0.5f);
  EXPECT_EQ(copy->levels()[0].renderers[0]->transform()->parent(), copy->transform()) << "a copy has its own";
}

TEST_F(RenderSteps, TheLogKeepsNoAssetFromBeingUnloaded) {
  AssetStore::addFile("box.mesh", "shape: Cube");
  const auto mesh = AssetStore::load<Mesh>("box.mesh");
  const auto box = RenderStage::cube("box", 1, solid)->object();
  box->component<MeshRenderer>()->setSharedMesh(mesh);
  stage.frame();
  // Takes away the renderer's hold on the mesh, while the log still has the entry of the draw.
  destroyNow(box);
  AssetStore::unloadUnused();
  EXPECT_EQ(mesh->referenceCount(), 2u) << "the store and this test";
}

TEST_F(RenderSteps, TheLogKeepsTheValuesOfTheMoment) {
  solid->setColor(Color::red);
  const auto cube = RenderStage::cube("hero", 1, solid);
  const auto block = make<PropertyBlock>();
  block->setFloat("_Glow", 2);
  cube->setPropertyBlock(block);
  camera->orthographic = true;
  cube->clip = Bounds({0, 0, 1}, {10, 5, 0});
  drawn();
  // Both changes come after the draw; the entry must still hold red and 2.
  solid->setColor(Color::blue);
  block->setFloat("_Glow", 3);
  const DrawEntry& entry = DrawLog::entries().back();
  EXPECT_EQ(std::get<Vector4>(*entry.value("_Color")), Vector4(1, 0, 0, 1));
  EXPECT_EQ(std::get<float>(*entry.value("_Glow")), 2);
  EXPECT_EQ(entry.value("_Other"), nullptr);
  // 10 units are 750 pixels high.
  EXPECT_NEAR(entry.scissor.height, 375, 0.01f);
  // At 75 pixels a unit the clip is 750 wide, so its left edge is 375 left of the middle of 1334,
  // at 292.
  EXPECT_NEAR(entry.scissor.x, 1334 / 2.0f - 375, 0.01f);
}

}  // namespace
