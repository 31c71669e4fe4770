/*
 * Checks that textures store, convert, load and pack pixels correctly, and that temporary render
 * textures are reused. Reading and writing depend on the format and on whether the pixels are
 * still kept in memory, so the tests cover both what is returned and what is refused. Pictures
 * that cannot be decoded leave the texture as it was and are reported, while wrong coordinates,
 * sizes or states throw.
 */
#include "engine/render/surfaces/Texture.h"

#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/data/ImageFile.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/RenderTexture.h"

using namespace engine;

namespace {

TEST(Texture, PngFilesKeepEveryPixel) {
  RenderStage stage;
  const auto texture = make<Texture>(3, 2);
  texture->setPixel(0, 0, Color::red);
  // Small colours under a low alpha would be lost if they were multiplied by it on the way to the
  // file.
  texture->setPixel(2, 1, Color::fromBytes(1, 2, 3, 4));
  const auto copy = Texture::fromFile(texture->toPng());
  ASSERT_EQ(copy->width(), 3);
  EXPECT_EQ(copy->pixels(), texture->pixels());

  EXPECT_FALSE(copy->loadImage("no image"));
  // 40 bytes hold the signature of 8 and the header chunk of 25, but break off in the chunk after
  // it.
  EXPECT_FALSE(copy->loadImage(std::string_view(texture->toPng()).substr(0, 40)));
  EXPECT_EQ(copy->width(), 3);
  EXPECT_EQ(TestStage::takeErrors().size(), 2u);

  const auto packed = make<Texture>(1, 1, PixelFormat::Astc8x8);
  EXPECT_TRUE(packed->loadImage(texture->toPng()));
  // The format stays packed, yet the pixels of a decoded picture can be read, unlike packed bytes
  // handed to setData.
  EXPECT_EQ(packed->format(), PixelFormat::Astc8x8);
  EXPECT_EQ(packed->pixel(0, 0), Color::red);
}

TEST(Texture, FormatsKeepWhatTheyCan) {
  const Color color(1, 0.5f, 0.25f, 0.75f);
  const struct {
    PixelFormat format;
    Color expected;
    float tolerance;
  } cases[] = {
      {PixelFormat::Alpha8, {0, 0, 0, 0.75f}, 0.002f},
      {PixelFormat::Rgb24, {1, 0.5f, 0.25f, 1}, 0.002f},
      {PixelFormat::Argb32, color, 0.002f},
      {PixelFormat::Rgb565, {1, 0.5f, 0.25f, 1}, 0.02f},
      {PixelFormat::Rgba4444, color, 0.04f},
      {PixelFormat::RgbaHalf, color, 0},
      {PixelFormat::RgFloat, {1, 0.5f, 0, 1}, 0},
  };
  for (const auto& [format, expected, tolerance] : cases) {
    const auto texture = make<Texture>(2, 2, format);
    texture->setPixel(1, 1, color);
    const Color found = texture->pixel(1, 1);
    for (const auto channel : {&Color::r, &Color::g, &Color::b, &Color::a}) {
      EXPECT_NEAR(found.*channel, expected.*channel, tolerance) << static_cast<int>(format);
    }
  }
}

TEST(Texture, MipmapsRawDataAndTheEndOfReading) {
  const auto texture = make<Texture>(4, 2, PixelFormat::Rgba32, true);
  EXPECT_EQ(texture->levels(), 3);
  texture->setPixels(0, 0, 2, 2, std::vector<Color>(4, Color::black));
  texture->apply();
  // Level 1 is 2 x 1 and averages blocks of 2 x 2. The left block was painted black, the right one
  // is still the white of a new texture.
  EXPECT_EQ(texture->pixels(1), (std::vector<Color>{Color::black, Color::white}));
  // 4 bytes a pixel for levels of 4 x 2, 2 x 1 and 1 x 1, 44 in all; setData takes no other size.
  EXPECT_EQ(texture->data().size(), 4u * (8 + 2 + 1));
  EXPECT_THROW(texture->setData(std::vector<uint8_t>(12)), InvalidArgument);
  EXPECT_THROW(texture->pixel(4, 0), IndexOutOfRange);
  EXPECT_THROW(texture->pixel(0, 0, 3), IndexOutOfRange);

  // From here on the pixels are no longer kept: reading and setting throw, while loadImage answers
  // false.
  texture->apply(false, false);
  EXPECT_THROW(texture->pixels(), InvalidOperation);
  EXPECT_THROW(texture->setPixel(0, 0, Color::red), InvalidOperation);
  EXPECT_FALSE(texture->loadImage(Texture::white()->toPng()));
  EXPECT_EQ(texture->image().height, 2) << "pictures can still be drawn with it";

  // 512 x 512 with all levels, 8 bits a pixel, the smallest levels as whole blocks->
  const auto blocks = make<Texture>(512, 512, PixelFormat::Etc2Rgba8, true);
  // The levels from 512 down to 4 take 349520 bytes. Those of 2 x 2 and 1 x 1 still need a whole
  // block of 16 each, which makes 349552.
  blocks->setData(std::vector<uint8_t>(349552, 7));
  EXPECT_EQ(blocks->data().back(), 7);
  EXPECT_THROW(blocks->pixel(0, 0), InvalidOperation);
}

TEST(Texture, PacksManyIntoOne) {
  List<Ptr<Texture>> textures;
  const Color colors[] = {Color::red, Color::green, Color::blue};
  for (int i = 0; i < 3; ++i) {
    textures.add(make<Texture>(20 + 10 * i, 40));
    textures[i]->setPixels(std::vector<Color>(textures[i]->width() * 40, colors[i]));
  }
  const auto atlas = make<Texture>();
  const auto check = [&](int largest, int side) {
    // The places are fractions of the atlas, so they are multiplied by its size to get pixels.
    const List<Rect> places = atlas->pack(textures, 2, largest);
    ASSERT_EQ(places.count(), 3);
    for (int i = 0; i < 3; ++i) {
      EXPECT_LE(std::max(atlas->width(), atlas->height()), largest);
      EXPECT_NEAR(places[i].height * atlas->height(), side, 0.01f);
      const Vector2 corner = places[i].min(), end = places[i].max();
      // Half a pixel inwards from each corner hits the middle of the first and last pixel, which
      // must not have taken on a neighbour's colour.
      EXPECT_EQ(atlas->pixel(corner.x * atlas->width() + 0.5f, corner.y * atlas->height() + 0.5f), colors[i]);
      EXPECT_EQ(atlas->pixel(end.x * atlas->width() - 0.5f, end.y * atlas->height() - 0.5f), colors[i]);
    }
  };
  check(2048, 40);
  // Widths of 20, 30 and 40 at a height of 40 do not fit into 64 x 64, so all are halved; 10 + 15
  // + 20 with the gaps does.
  check(64, 20);
}

TEST(Texture, TextFilesDescribeOne) {
  RenderStage stage;
  AssetStore::addFile("sky.texture", "{size: [8, 8], shape: Cube, color: \"#0000FF\", wrap: Clamp, mipmaps: true}");
  const auto sky = AssetStore::load<Texture>("sky.texture");
  ASSERT_TRUE(sky);
  EXPECT_EQ(sky->layers(), 6);
  EXPECT_EQ(sky->wrap, Texture::Wrap::Clamp);
  // 8 x 8 has the levels 8, 4, 2 and 1, so level 3 is a single pixel; layer 5 is the last face of
  // the cube.
  EXPECT_EQ(sky->pixel(0, 0, 3, 5), Color::blue);
}

TEST(RenderTexture, TemporaryOnesAreUsedAgain) {
  RenderStage stage;
  const auto a = RenderTexture::temporary(64, 32, 16);
  a->setName("old");
  const auto b = RenderTexture::temporary(64, 32, 16);
  EXPECT_NE(a, b);
  EXPECT_EQ(RenderTexture::temporariesOut(), 2);
  RenderTexture::giveBack(a);
  // The second return must be refused, or the same texture could be handed to two users at once.
  RenderTexture::giveBack(a);
  EXPECT_EQ(TestStage::takeLog().size(), 1u) << "given back twice";
  // A waiting texture is reused only if its format matches too.
  EXPECT_NE(RenderTexture::temporary(64, 32, 16, PixelFormat::RgbaHalf), a);
  const auto again = RenderTexture::temporary(64, 32, 16);
  EXPECT_EQ(again, a);
  // The name of the last user is wiped before the texture is given out again.
  EXPECT_EQ(again->name(), "");

  RenderTexture::giveBack(b);
  // The texture is destroyed while it waits for reuse, so the next request has to pass it over.
  destroyNow(b);
  EXPECT_NE(RenderTexture::temporary(64, 32, 16), nullptr) << "a destroyed one is never given out";
}

TEST(RenderTexture, TheGameReadsWhatAPainterHasPainted) {
  RenderStage stage;
  const auto target = make<RenderTexture>(4, 4);
  RenderTexture::setActive(target);
  const auto shot = make<Texture>(2, 2);
  shot->readTarget({2, 2, 2, 2}, 0, 0);
  // Without a picture source the target's own pixels are read, and nothing has painted them yet.
  EXPECT_EQ(shot->pixel(0, 0), Color::clear);
  Graphics::setPictureSource([&](const Ptr<RenderTexture>& wanted) {
    EXPECT_EQ(wanted, target);
    target->setPixel(3, 2, Color::red);
    return target;
  });
  shot->readTarget({2, 2, 2, 2}, 0, 0);
  // The area starts at (2, 2), so the target's pixel (3, 2) arrives at (1, 0).
  EXPECT_EQ(shot->pixel(1, 0), Color::red);
  // From 3 with a size of 2 the area would end at 5, outside the 4 x 4 target.
  EXPECT_THROW(shot->readTarget({3, 3, 2, 2}, 0, 0), IndexOutOfRange);
}

}  // namespace
