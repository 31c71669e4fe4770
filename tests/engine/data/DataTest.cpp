/*
 * Checks the data formats: JSON, ciphers and digests, text codes for bytes, compression and zip
 * archives. Results are compared with fixed known values or by going there and back, and damaged,
 * cut or oversized input must end in an error rather than a wrong result. The tests share no
 * state; only the zip test touches the disk, in a folder of its own.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Error.h"
#include "engine/data/Cipher.h"
#include "engine/data/Compression.h"
#include "engine/data/Json.h"
#include "engine/data/ZipArchive.h"

using namespace engine;

namespace {

TEST(Json, KeepsOrderAndKindsThereAndBack) {
  const std::string text =
      R"({"z":9007199254740993,"a":1.0,"list":[null,true,-3,"\u4e09\n"],"empty":{},"big":18446744073709551615})";
  const Json json = Json::parse(text);
  // 2^53 + 1 has no exact double, so whole numbers must be kept as integers.
  EXPECT_EQ(json["z"].integer(), 9007199254740993);
  EXPECT_EQ(json["a"].kind(), Json::Kind::Number);
  // 2^64 - 1 does not fit a signed 64-bit integer and falls back to a Number, which is why it is
  // written rounded below.
  EXPECT_EQ(json["big"].kind(), Json::Kind::Number);
  EXPECT_EQ(json["list"][3].text(), "三\n");
  EXPECT_EQ(json.write(),
            "{\"z\":9007199254740993,\"a\":1.0,\"list\":[null,true,-3,\"三\\n\"],\"empty\":{},"
            "\"big\":1.8446744073709552e+19}");
  EXPECT_EQ(Json::object({{"a", Json::list({1})}}).write(2), "{\n  \"a\": [\n    1\n  ]\n}");
}

TEST(Json, ReadsTolerantlyOnlyWhenAsked) {
  const Json json = Json::parse(R"({"port":"10000","on":true,"rate":1.50,"who":{"id":7}})");
  EXPECT_EQ(json["port"].plainText(), "10000");
  EXPECT_EQ(json["on"].plainText(), "True");
  EXPECT_EQ(json["rate"].plainText(), "1.5");
  EXPECT_EQ(json["who"].plainText(), R"({"id":7})");
  // plainText converts from other kinds; integer() refuses a text even if it holds digits.
  EXPECT_THROW(json["port"].integer(), InvalidCast);
  EXPECT_THROW(json["missing"], KeyMissing);
  EXPECT_FALSE(json["port"].has("anything"));
}

TEST(Json, ErrorNamesPlaceAndCauseButNotTheContent) {
  const auto problemOf = [](std::string_view text) -> std::string {
    try {
      Json::parse(text, "svrlist.json");
    } catch (const FormatError& error) {
      return error.message();
    }
    return "none";
  };
  const std::string problem = problemOf("{\n  \"token\" \"s3cret\"}");
  // Column 18 is the closing quote of the second string, where the parser notices the missing
  // colon. The message must not quote that string, since it could be a token.
  EXPECT_EQ(problem.find("svrlist.json: line 2, column 18: "), 0u) << problem;
  EXPECT_EQ(problem.find("s3cret"), std::string::npos) << problem;
  EXPECT_NE(problemOf(""), "none");
  EXPECT_NE(problemOf("{} {}"), "none");
  // Nesting this deep must give an error before it uses up the stack.
  EXPECT_NE(problemOf(std::string(1'000'000, '[')), "none");
}

TEST(Json, CopiesAreValuesAndMovedOnesAreNull) {
  Json first = Json::object({{"a", 1}});
  Json second = first;
  // set and add return the value, so calls chain; add turns a null into a list. first must keep
  // its 1.
  second.set("a", 2).set("b", Json().add(1).add("x"));
  EXPECT_EQ(first.write(), R"({"a":1})");
  EXPECT_EQ(second.write(), R"({"a":2,"b":[1,"x"]})");
  const Json third = std::move(second);
  EXPECT_TRUE(second.isNull());  // NOLINT: that a moved one stays usable is the point
}

TEST(Cipher, MatchesPublishedVectors) {
  const auto bytes = [](const char* digits) { return Cipher::fromHex(digits); };
  const std::string start = bytes("000102030405060708090a0b0c0d0e0f"),
                    block = bytes("6bc1bee22e409f96e93d7e117393172a");
  const std::string key128 = bytes("2b7e151628aed2a6abf7158809cf4f3c");
  const std::string key256 = bytes("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
  using enum Cipher::Algorithm;
  EXPECT_EQ(Cipher::hex(Cipher::encrypt(Aes, block, key128, start)), "7649abac8119b246cee98e9b12e9197d");
  EXPECT_EQ(Cipher::hex(Cipher::encrypt(Aes, block, key256, start)), "f58c4c04d6e5f1ba779eabfb5f7bfbd6");
  EXPECT_EQ(
      Cipher::hex(Cipher::encrypt(Des, bytes("0123456789abcde7"), bytes("0123456789abcdef"), std::string(8, '\0'))),
      "c95744256a5ed31d");
  EXPECT_EQ(Cipher::hex(Cipher::md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Cipher::hex(Cipher::sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(Cipher::hex(Cipher::hmacSha256("Jefe", "what do ya want for nothing?")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  const std::string signer = bytes("3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c");
  const std::string signature = bytes(
      "92a009a9f0d4cab8720e820b5f642540a2b27b5416503f8fb3762223ebdb69da"
      "085ac1e43e15996e458f3613d0f11d8c387b2eaeb4302aeeb00d291612bb0c00");
  EXPECT_TRUE(Cipher::ed25519Verify(signer, "\x72", signature));
  EXPECT_FALSE(Cipher::ed25519Verify(signer, "\x73", signature));
  // A signature of the wrong length counts as invalid and does not throw.
  EXPECT_FALSE(Cipher::ed25519Verify(signer, "\x72", "short"));
}

TEST(Cipher, FillsTheLastBlockWithZerosAndGivesThemBack) {
  using enum Cipher::Algorithm;
  const std::string key(16, 'k');
  // These lie on and around the block limits: 0 stays 0, 16 stays 16 and 17 grows to 32.
  for (const size_t size : {0, 1, 15, 16, 17, 5000}) {
    const std::string plain(size, 'x');
    std::string back = Cipher::decrypt(Aes, Cipher::encrypt(Aes, plain, key, key), key, key);
    EXPECT_EQ(back.size(), (size + 15) / 16 * 16);
    // The zeros are not removed, so a caller who needs the exact length must keep it elsewhere.
    EXPECT_EQ(back, plain + std::string(back.size() - size, '\0'));
  }
  EXPECT_THROW(Cipher::decrypt(Aes, "seventeen bytes..", key, key), FormatError);
  EXPECT_THROW(Cipher::encrypt(Aes, "x", "short", key), InvalidArgument);
  // The key of 8 bytes is right here; the start value of 16 is what is refused.
  EXPECT_THROW(Cipher::encrypt(Des, "x", key.substr(8), key), InvalidArgument);
}

TEST(Cipher, CodesBytesAsText) {
  EXPECT_EQ(Cipher::base64("any carnal pleas"), "YW55IGNhcm5hbCBwbGVhcw==");
  EXPECT_EQ(Cipher::fromBase64("YW55IGNhcm5hbCBwbGVhcw=="), "any carnal pleas");
  EXPECT_THROW(Cipher::fromBase64("YW5*"), FormatError);
  EXPECT_THROW(Cipher::fromBase64("YW5"), FormatError);
  // With an odd number of digits the last one makes a byte by itself.
  EXPECT_EQ(Cipher::fromHex("0aFf1"), std::string("\x0a\xff\x01"));
  EXPECT_THROW(Cipher::fromHex("0x"), FormatError);
  EXPECT_NE(Cipher::randomBytes(16), Cipher::randomBytes(16));
}

TEST(Compression, GivesBackWhatItTookAndRefusesTheRest) {
  std::string large;
  for (int i = 0; i < 100'000; ++i) large += static_cast<char>(i * i >> 3);
  for (const std::string& plain : {std::string(), std::string("x"), large}) {
    EXPECT_EQ(Compression::gunzip(Compression::gzip(plain)), plain);
    // The limit equals the exact size, 0 for the empty text, and must still be enough.
    EXPECT_EQ(Compression::inflate(Compression::deflate(plain), plain.size()), plain);
  }
  const std::string packed = Compression::gzip(large);
  // Cuts off the 8 bytes of checksum and length that end a gzip stream, and one byte of packed
  // data.
  EXPECT_THROW(Compression::gunzip(packed.substr(0, packed.size() - 9)), FormatError);
  EXPECT_THROW(Compression::gunzip({}), FormatError);
  EXPECT_THROW(Compression::inflate(packed), FormatError);
  std::string damaged = packed;
  damaged[damaged.size() / 2] ^= 0x40;
  EXPECT_THROW(Compression::gunzip(damaged), FormatError);
  // One byte below the true size must be refused, not cut short.
  EXPECT_THROW(Compression::gunzip(packed, large.size() - 1), FormatError);
}

TEST(ZipArchive, ReadsWhatWasWrittenFromMemoryAndFile) {
  const auto folder = std::filesystem::temp_directory_path() / Cipher::hex(Cipher::randomBytes(8));
  std::filesystem::create_directory(folder);
  std::ofstream(folder / "source.txt") << "from a file";

  ZipWriter writer;
  writer.addFolder("maps/");
  writer.add("maps/三国.map", std::string(3'000'000, 'm'), 9);
  // Level 0 leaves the bytes as they are, so the damage check below can find the text inside the
  // archive.
  writer.addFile("source.txt", folder / "source.txt", 0);
  writer.save(folder / "a.zip");

  for (const ZipArchive& archive : {ZipArchive::open(folder / "a.zip"), ZipArchive::fromBytes(writer.bytes())}) {
    ASSERT_EQ(archive.entries().count(), 3);
    EXPECT_TRUE(archive.entries()[0].isFolder);
    EXPECT_EQ(archive.entries()[1].name, "maps/三国.map");
    EXPECT_EQ(archive.read("source.txt"), "from a file");
    EXPECT_EQ(archive.read("maps/三国.map").size(), 3'000'000u);
    EXPECT_THROW(archive.read("maps/三国.map", 1000), FormatError);
    EXPECT_THROW(archive.read("nothing"), KeyMissing);
    size_t got = 0;
    // Asks for pieces of 1 MiB and returns false once 2 MiB have come, so reading stops before the
    // end of the 3,000,000 bytes.
    archive.read(1, 1 << 20, [&](std::string_view piece) { return (got += piece.size()) < (2 << 20); });
    EXPECT_EQ(got, size_t{2} << 20);
  }
  ZipWriter().save(folder / "a.zip");
  EXPECT_TRUE(ZipArchive::open(folder / "a.zip").entries().empty()) << "an archive of nothing is one";
  EXPECT_TRUE(ZipArchive::fromBytes(ZipWriter().bytes()).entries().empty());
  EXPECT_THROW(ZipArchive::open(folder / "missing.zip"), IoError);
  EXPECT_THROW(ZipArchive::open(folder / "source.txt"), FormatError);
  EXPECT_THROW(ZipArchive::fromBytes("no archive"), FormatError);
  std::string damaged = writer.bytes();
  // One changed bit in the stored text has to be caught, since the entry's checksum no longer
  // fits.
  damaged[damaged.find("from a file")] ^= 1;
  EXPECT_THROW(ZipArchive::fromBytes(damaged).read("source.txt"), FormatError);
  std::filesystem::remove_all(folder);
}

}  // namespace
