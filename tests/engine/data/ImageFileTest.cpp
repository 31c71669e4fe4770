#include "engine/data/ImageFile.h"

#include <gmock/gmock.h>
#include <turbojpeg.h>

#include "engine/base/Error.h"

using namespace engine;

namespace {

TEST(ImageFile, PngKeepsEveryPixel) {
  const Image image{2, 1, {255, 0, 0, 10, 1, 2, 3, 255}, true};
  const std::string file = ImageFile::writePng(image);
  EXPECT_EQ(ImageFile::read(file).pixels, image.pixels);
  EXPECT_TRUE(ImageFile::read(file).hasAlpha);

  const Image opaque = ImageFile::read(ImageFile::writePng({2, 1, image.pixels, false}));
  EXPECT_EQ(opaque.pixels, (std::vector<uint8_t>{255, 0, 0, 255, 1, 2, 3, 255}));
  EXPECT_FALSE(opaque.hasAlpha);

  EXPECT_THROW(ImageFile::read(std::string_view(file).substr(0, 50)), FormatError);
  EXPECT_THROW(ImageFile::read("no image"), FormatError);
  EXPECT_THROW(ImageFile::writePng({2, 2, {1}, true}), InvalidArgument);
}

TEST(ImageFile, AFewBytesDoNotTakeAGigabyte) {
  using namespace std::string_literals;
  const std::string file =
      "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\x40\0\0\0\x40\0\x08\x06\0\0\0"
      "\xa9\xc8\x10\x84"
      "\0\0\0\1IDATx\0\0\0\0"s;
  const auto read = [&] { ImageFile::read(file); };
  EXPECT_THAT(read, testing::ThrowsMessage<FormatError>(testing::HasSubstr("too short")));
}

TEST(ImageFile, ReadsJpeg) {
  const std::vector<uint8_t> grey(16 * 8 * 3, 128);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  const tjhandle writer = tjInitCompress();
  tjCompress2(writer, grey.data(), 16, 0, 8, TJPF_RGB, &bytes, &size, TJSAMP_444, 90, 0);
  const std::string file(reinterpret_cast<char*>(bytes), size);
  tjFree(bytes);
  tjDestroy(writer);

  const Image image = ImageFile::read(file);
  EXPECT_EQ(image.width, 16);
  EXPECT_EQ(image.height, 8);
  EXPECT_FALSE(image.hasAlpha);
  ASSERT_EQ(image.pixels.size(), 16u * 8 * 4);
  EXPECT_NEAR(image.pixels[0], 128, 2);
  EXPECT_EQ(image.pixels[3], 255);
  EXPECT_THROW(ImageFile::read(std::string_view(file).substr(0, 20)), FormatError);
}

}  // namespace
