/*
 * Covers the layers that data files pass through: encipherment with a key, compression, and both
 * in one stream. GlobalCrypto needs InitCry before it can decipher, either with a key given or
 * with one found in the package folder. Wrong input must end in an exception, not in shortened or
 * garbled content.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "core/files/NetCrypte.h"
#include "core/files/ZipHelper.h"
#include "engine/data/Compression.h"
#include "engine/device/FileStore.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

// 32 hexadecimal digits, hence a key of 16 bytes.
constexpr const char* kKey = "00112233445566778899aabbccddeeff";

struct GlobalCryptoTest : testing::Test {
  TestStage stage;
};

TEST_F(GlobalCryptoTest, OpensDataFilesWithTheKeyOfThePackage) {
  GlobalCrypto::InitCry();
  EXPECT_THROW(GlobalCrypto::Decrypte("anything"), InvalidOperation);
  // The line break at the end of the file must not count as part of the key.
  FileStore::write(FileStore::folder(FileStore::Folder::Package) + "/DATA_KEY", std::string(kKey) + "\n");
  GlobalCrypto::InitCry();
  const std::string enciphered = GlobalCrypto::Encrypte("0123456789abcdef");
  EXPECT_EQ(enciphered.size(), 20u);
  // The length of the plain text stands in front, high byte first: 16 is 00 00 00 10. Sixteen
  // bytes fill a block exactly, so the total is 4 + 16 = 20.
  EXPECT_EQ(enciphered.substr(0, 4), std::string("\0\0\0\x10", 4));
  EXPECT_EQ(GlobalCrypto::Decrypte(enciphered), "0123456789abcdef");
}

TEST_F(GlobalCryptoTest, RefusesDamagedData) {
  GlobalCrypto::InitCry(kKey);
  const std::string good = GlobalCrypto::Encrypte("seventeen letters");
  // The 17 letters are filled up to 32 bytes. A length of 33 claims more than there is, and a
  // first byte of 0xFF makes the signed length negative.
  const std::string tooLong = std::string("\0\0\0\x21", 4) + good.substr(4), negative = "\xFF" + good.substr(1);
  for (const std::string& bad : {std::string(), good.substr(0, 3), good.substr(0, 30), tooLong, negative}) {
    EXPECT_THROW(GlobalCrypto::Decrypte(bad), FormatError) << bad.size();
  }
  EXPECT_THROW(GlobalCrypto::Decompress("no gzip"), FormatError);
}

TEST_F(GlobalCryptoTest, ReadsAnEncipheredPackedStream) {
  GlobalCrypto::InitCry(kKey);
  const auto lengthOf = [](size_t size) {
    // Enough for sizes below 65536: 1000 becomes 00 00 03 E8.
    return std::string{'\0', '\0', static_cast<char>(size >> 8), static_cast<char>(size)};
  };
  const std::string content(1000, 'x'), packed = Compression::deflate(content);
  // The stream holds the unpacked size, the packed size and the enciphered bytes. Encrypte's own
  // length is cut off and written again to show the layout.
  const std::string body = lengthOf(packed.size()) + GlobalCrypto::Encrypte(packed).substr(4);
  // The sizes 999 and 1001 are off by one either way, and both must be refused.
  std::istringstream good(lengthOf(1000) + body), shorter(lengthOf(999) + body), longer(lengthOf(1001) + body);
  EXPECT_EQ(GlobalCrypto::LoadDLL(&good), content);
  EXPECT_THROW(GlobalCrypto::LoadDLL(&shorter), FormatError);
  EXPECT_THROW(GlobalCrypto::LoadDLL(&longer), FormatError);
  EXPECT_FALSE(GlobalCrypto::LoadDLL(nullptr));
}

TEST_F(GlobalCryptoTest, PacksTextForTravel) {
  using CompressTools::ZipHelper;
  EXPECT_EQ(ZipHelper::GZipCompressString(""), "");
  EXPECT_EQ(ZipHelper::GZipDecompressString(ZipHelper::GZipCompressString("赤壁")), "赤壁");
  EXPECT_THROW(ZipHelper::GZipDecompressString("not base 64!"), FormatError);
}

}  // namespace
