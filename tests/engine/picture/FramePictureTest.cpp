/*
 * Renders small scenes and compares the pixels with what can be worked out by hand. A test places
 * objects, calls stage.frame() and then FramePicture::take(), which gives the picture of the frame
 * that was run last. Scene tests use the fixture's scale of 10 pixels to the unit, widget tests
 * call lookAtWidgets() first. Colours are read as letters and counted in rectangles, so most
 * expectations are areas in pixels.
 */
#include "engine/picture/FramePicture.h"

#include <gtest/gtest.h>

#include "engine/data/ImageFile.h"
#include "engine/device/FileStore.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/UiStage.h"
#include "engine/ui/text/UiLabel.h"

namespace engine {
namespace {

/// A small screen, on which one unit is 10 pixels, and the root one pixel to the unit.
class Pictures : public testing::Test {
 protected:
  // The camera's size is half the height of its view: 4 means 8 units on 80 pixels.
  Pictures() {
    DeviceFacts::current().screenWidth = 100;
    DeviceFacts::current().screenHeight = 80;
    FramePicture::prepare();
    stage.root->setDesignWidth(100);
    stage.root->setDesignHeight(80);
    camera = SceneObject::create("camera")->addComponent<Camera>();
    camera->orthographic = true;
    camera->orthographicSize = 4;
    camera->clearMode = Camera::ClearMode::Color;
    camera->background = Color::black;
  }

  // Each thing gets a material and a shader of its own, so a test can change colour, queue or
  // properties without touching the others.
  Ptr<MeshRenderer> show(Mesh::Shape shape, const Vector3& place, const Color& color) {
    const auto renderer = SceneObject::create("thing")->addComponent<MeshRenderer>();
    renderer->transform()->setPosition(place);
    renderer->setSharedMesh(Mesh::shape(shape));
    renderer->setSharedMaterial(make<Material>(make<Shader>("plain")));
    renderer->sharedMaterial()->setColor(color);
    return renderer;
  }
  /// Looks at widgets as windows are looked at.
  void lookAtWidgets() {
    camera->orthographicSize = 1;
    camera->near = -10;
    camera->far = 10;
  }

  /// Pixel by letter: r, g, b, w, m for the colours, "." for black and "?" for what lies between. y from below.
  static char at(const Image& image, int x, int y) {
    // The image stores its top row first, with four bytes to a pixel. In a picture 80 high, y 0 is
    // therefore row 79.
    const uint8_t* p = &image.pixels[(size_t(image.height - 1 - y) * image.width + x) * 4];
    const auto is = [&](int r, int g, int b) { return p[0] == r && p[1] == g && p[2] == b; };
    if (is(0, 0, 0)) return '.';
    if (is(255, 0, 0)) return 'r';
    if (is(0, 255, 0)) return 'g';
    if (is(0, 0, 255)) return 'b';
    if (is(255, 255, 255)) return 'w';
    return '?';
  }
  /// How many pixels of that letter the rectangle has.
  static int count(const Image& image, char letter, int x, int y, int width, int height) {
    int count = 0;
    // Walks the rectangle row by row: with a width of 20, step 25 is the pixel at x + 5, y + 1.
    for (int i = 0; i < width * height; ++i) count += at(image, x + i % width, y + i / width) == letter;
    return count;
  }

  UiStage stage;
  Ptr<Camera> camera;
};

TEST_F(Pictures, NearThingsHideFarOnesWhereverTheyStandInTheLog) {
  // The red cube covers 20 x 20 pixels in the middle. The green one is as large but 10 pixels up
  // and to the right, so 100 of its 400 are hidden. It is made later and would cover the red one
  // if order decided instead of depth.
  show(Mesh::Shape::Cube, {0, 0, 5}, Color::red)->transform()->setLocalScale({2, 2, 2});
  show(Mesh::Shape::Cube, {1, 1, 20}, Color::green)->transform()->setLocalScale({2, 2, 2});
  stage.frame();
  const Image image = FramePicture::take();
  EXPECT_EQ(count(image, 'r', 0, 0, 100, 80), 400);
  EXPECT_EQ(count(image, 'r', 40, 30, 20, 20), 400);
  EXPECT_EQ(count(image, 'g', 0, 0, 100, 80), 300) << "up and to the right, as the world is";
  EXPECT_EQ(at(image, 65, 55), 'g');

  // The cube reaches from z 4 to 6, so the camera is inside it now.
  camera->transform()->setPosition({0, 0, 4.9f});
  camera->orthographic = false;
  stage.frame();
  EXPECT_EQ(count(FramePicture::take(), 'r', 0, 0, 100, 80), 0) << "inside of a cube only its back would be seen";
}

TEST_F(Pictures, TransparentSurfacesAreMixedOnceWhereTheirTrianglesMeet) {
  const auto glass = show(Mesh::Shape::Quad, {0, 0, 5}, {1, 1, 1, 0.5f});
  // The odd size and angle let the seam between the two triangles cross the pixels irregularly.
  glass->transform()->setLocalScale({7.3f, 5.7f, 1});
  glass->transform()->setLocalRotation(Rotation::euler({0, 0, 31}));
  glass->sharedMaterial()->setQueue(Shader::Transparent);
  stage.frame();
  const Image image = FramePicture::take();
  for (size_t i = 0; i < image.pixels.size(); i += 4) {
    // White at half strength over black gives 128. A pixel painted by both triangles would come to
    // about 192.
    ASSERT_TRUE(image.pixels[i] == 0 || image.pixels[i] == 128) << i / 4;
  }
}

TEST_F(Pictures, WhatFadesCoversFewerAndFewerPixelsButNoneByHalf) {
  const auto ghost = show(Mesh::Shape::Cube, {0, 0, 5}, Color::white);
  ghost->transform()->setLocalScale({4, 4, 4});
  ghost->sharedMaterial()->setQueue(Shader::AlphaTest);
  ghost->sharedMaterial()->shader()->properties = {{"_AlphaValue", Shader::Type::Float}};
  // The cube covers 40 x 40 = 1600 pixels, and the share decides how many of them are painted.
  // Those must be fully white and the others black, hence no "?".
  for (const auto& [share, pixels] : {std::pair{1.0f, 1600}, {0.5f, 800}, {0.25f, 400}, {0.0f, 0}}) {
    ghost->sharedMaterial()->setFloat("_AlphaValue", share);
    stage.frame();
    const Image image = FramePicture::take();
    EXPECT_EQ(count(image, 'w', 0, 0, 100, 80), pixels);
    EXPECT_EQ(count(image, '?', 0, 0, 100, 80), 0);
  }
}

TEST_F(Pictures, TexturesStandUpright) {
  const auto texture = make<Texture>(2, 2);
  // The lower row comes first: red and green below, blue and white above. The letters at the end
  // are read from the top left, which gives "bwrg".
  texture->setPixels(std::vector<Color>{Color::red, Color::green, Color::blue, Color::white});
  // Without blending between neighbours each quarter of the quad keeps its pure colour.
  texture->filter = Texture::Filter::Point;
  const auto picture = show(Mesh::Shape::Quad, {0, 0, 5}, Color::white);
  picture->sharedMaterial()->setMainTexture(texture);
  picture->transform()->setLocalScale({2, 2, 1});
  stage.frame();
  const Image image = FramePicture::take();
  EXPECT_EQ((std::string{at(image, 42, 47), at(image, 57, 47), at(image, 42, 32), at(image, 57, 32)}), "bwrg");
}

TEST_F(Pictures, ACameraInATextureIsSeenWhereTheTextureIsAlsoWhenItDrawsLater) {
  const auto portrait = make<RenderTexture>(20, 20, 24);
  const auto painter = SceneObject::create("painter")->addComponent<Camera>();
  // Far enough aside that the painter does not see the quad that shows its own texture.
  painter->transform()->setPosition({100, 0, 0});
  painter->clearMode = Camera::ClearMode::Color;
  painter->background = Color::green;
  painter->target = portrait;
  painter->depth = 5;
  show(Mesh::Shape::Quad, {0, 0, 5}, Color::white)->sharedMaterial()->setMainTexture(portrait);
  stage.frame();
  EXPECT_EQ(count(FramePicture::take(), 'g', 0, 0, 100, 80), 100);

  painter->object()->setActive(false);
  // Two frames, because a texture that outlived just one without being painted again would pass a
  // single check.
  for (int picture = 0; picture < 2; ++picture) {
    stage.frame();
    EXPECT_EQ(count(FramePicture::take(), 'g', 0, 0, 100, 80), 100) << "what it has drawn stays";
  }
}

TEST_F(Pictures, AWidgetOverTheWholeScreenHidesWhatWasDrawnBeforeUnlessItIsClear) {
  lookAtWidgets();
  show(Mesh::Shape::Quad, {0, 0, 5}, Color::green)->sharedMaterial()->setQueue(Shader::Transparent);
  const auto texture = make<Texture>(2, 2);
  const auto curtain = stage.addPicture("curtain", texture, 0);
  // Larger than the screen of 100 x 80, so every one of its 8000 pixels is covered.
  curtain->setSize(200, 200);
  stage.frame();
  EXPECT_EQ(count(FramePicture::take(), 'w', 0, 0, 100, 80), 8000);
  // The curtain keeps its size and just its pixels turn clear. What lies behind may therefore not
  // be skipped on account of size alone, and the new pixels must be noticed after a picture was
  // already taken.
  texture->setPixels(std::vector<Color>(4, Color::clear));
  stage.frame();
  EXPECT_GT(count(FramePicture::take(), 'g', 0, 0, 100, 80), 0);
}

TEST_F(Pictures, AWindowIsCutOffAtItsPanel) {
  lookAtWidgets();
  const auto panel = stage.add<UiPanel>("window");
  panel->clip = UiPanel::Clip::Soft;
  panel->baseRegion = {0, 0, 30, 20};
  const auto content = stage.addPicture("content", Texture::white(), 0, panel->transform());
  // Sticks out of the panel on all sides. What remains is the panel's 30 x 20 = 600 pixels, and
  // the second count finds them all in the middle of the screen.
  content->setSize(60, 60);
  content->setColor(Color::red);
  stage.frame();
  const Image image = FramePicture::take();
  EXPECT_EQ(count(image, 'r', 0, 0, 100, 80), 600);
  EXPECT_EQ(count(image, 'r', 35, 30, 30, 20), 600);
}

TEST_F(Pictures, TextIsReadableAndStandsInItsCells) {
  lookAtWidgets();
  const auto label = stage.add<UiLabel>("label");
  label->setFontSize(40);
  label->setText("L国");
  // Centred on the screen, the label covers x 20 to 80 and y 20 to 60. The L has the cell up to x
  // 40, the second character the rest.
  label->setSize(60, 40);
  stage.frame();
  const Image image = FramePicture::take();
  const auto ink = [&](int x, int y, int width, int height) {
    return width * height - count(image, '.', x, y, width, height);
  };
  EXPECT_EQ(ink(0, 0, 100, 80), ink(20, 20, 60, 40)) << "nothing beside the label";
  // The right half of the L's cell: ink in its lower part, none in its upper part.
  EXPECT_GT(ink(31, 20, 9, 20), 20) << "the foot of the L";
  EXPECT_EQ(ink(31, 40, 9, 20), 0);
  EXPECT_GT(ink(40, 20, 40, 40), 300) << "a character that only the Chinese font has";
}

TEST_F(Pictures, WhatGoesWithTheEndOfAFrameIsStillInItsPicture) {
  lookAtWidgets();
  const auto sun = SceneObject::create("sun")->addComponent<Light>();
  sun->type = Light::Type::Directional;
  sun->color = Color::blue;
  show(Mesh::Shape::Cube, {0, 0, 5}, Color::white);
  const auto label = stage.add<UiLabel>("label");
  label->setFontSize(40);
  label->setText("L");
  stage.frame();
  const Image image = FramePicture::take();
  // Takes the picture again without running a frame, so it has to come from what the last frame
  // kept and not from the objects destroyed in between.
  const auto isSame = [&] { return FramePicture::take().pixels == image.pixels; };
  destroyNow(label->object());
  EXPECT_TRUE(isSame()) << "a text";
  destroyNow(stage.root->object());
  EXPECT_TRUE(isSame()) << "a window with text";
  destroyNow(sun->object());
  EXPECT_TRUE(isSame()) << "the light of a scene";
}

TEST_F(Pictures, TheGameCanReadWhatItHasDrawnAndAFileHoldsTheSame) {
  camera->background = Color::blue;
  show(Mesh::Shape::Quad, {0, 0, 5}, Color::red);
  stage.frame();
  const Ptr<Texture> screen = Graphics::targetContent();
  // The quad covers 10 x 10 pixels around the centre (50, 40), and the other pixel lies well
  // outside of it.
  EXPECT_EQ(screen->pixel(50, 40), Color::red);
  EXPECT_EQ(screen->pixel(5, 70), Color::blue);

  const std::string file = FileStore::folder(FileStore::Folder::Cache) + "/frame.png";
  FramePicture::save(file);
  // PNG loses nothing, so the pixels can be compared exactly.
  EXPECT_EQ(ImageFile::read(FileStore::read(file)).pixels, FramePicture::take().pixels);
}

}  // namespace
}  // namespace engine
