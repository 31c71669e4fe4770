/*
 * Checks the framing and the ciphers of NetCrypte: frames with a 32-bit checksum for streams,
 * datagrams with a 16-bit one, and block ciphers behind a length. The tests build data with the
 * encoding side, then cut, damage or extend it and look at what the decoding side reports. Some
 * expected bytes are written out, so that an error made alike in both directions would still show.
 */
#include "core/files/NetCrypte.h"

#include <gtest/gtest.h>

#include "core/files/WireBytes.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

using Result = NetCrypte::Result;

struct NetCrypteTest : testing::Test {
  // Accepts frames of up to 4096 bytes. The payload is shared by the calls of a test, so it is
  // worth reading only after Complete.
  Result decode(const std::string& received) { return NetCrypte::Decrypte_CRC32(received, 4096, payload); }
  TestStage stage;
  std::string payload;
};

TEST_F(NetCrypteTest, FramesWithTheLengthInFrontAndTheRestMasked) {
  // A total of 251 leaves the mask 0: the checksum of "abc" stands there as it is.
  EXPECT_EQ(NetCrypte::EncryptCRC32Data(std::string(243, 'a')).substr(8), std::string(243, 'a'));
  // Length and checksum take 4 + 4 bytes, so "abc" makes 11, and the mask is 0x0B in each byte.
  // The datagram spends 2 + 2 bytes, which makes 7 and the mask 0x07.
  const std::string frame = NetCrypte::EncryptCRC32Data("abc");
  EXPECT_EQ(readLittleEndian<uint32_t>(frame), 11u);
  EXPECT_EQ(readLittleEndian<uint32_t>(frame, 4) ^ 0x0B0B0B0Bu, 0x364B3FB7u);
  const std::string datagram = *NetCrypte::EncryptCRC16("abc");
  EXPECT_EQ(readLittleEndian<uint16_t>(datagram), 7);
  EXPECT_EQ(readLittleEndian<uint16_t>(datagram, 2) ^ 0x0707, 0xC3A0);
  const std::string request = NetCrypte::Encrypte_CRC32("body", 0x20006, 7);
  ASSERT_EQ(decode(request), Result::Complete);
  // The command takes four bytes and the sequence number two, lowest byte first, ahead of the
  // body. The explicit length 10 is needed because the text contains zeros.
  EXPECT_EQ(payload, std::string("\x06\x00\x02\x00\x07\x00"
                                 "body",
                                 10));
}

TEST_F(NetCrypteTest, DeciphersAStreamHoweverItIsCut) {
  const NetCrypte codec("000102030405060708090a0b0c0d0e0f");
  const std::string plain = "three blocks of sixteen bytes, none like another";
  const std::string blocks = codec.Encrypte(plain).substr(codec.pkgLen);
  for (const size_t size : {1u, 16u, 21u, 48u}) {
    // Each size needs a decipher of its own, as it carries state from piece to piece. With 21 the
    // pieces are 21, 21 and 6 bytes long, so the blocks of 16 are split between calls.
    const auto decipher = codec.GetCryptoTransform();
    std::string read;
    for (size_t at = 0; at < blocks.size(); at += size) read += decipher(blocks.substr(at, size));
    EXPECT_EQ(read, plain) << size;
  }
}

TEST_F(NetCrypteTest, TellsIncompleteFromCorrupt) {
  const std::string frame = NetCrypte::EncryptCRC32Data("some payload");
  // The frame has 20 bytes: up to 3 even the length is missing, from 4 to 19 the rest of the frame
  // is.
  for (const size_t length : {0u, 3u, 4u, 7u, 19u}) EXPECT_EQ(decode(frame.substr(0, length)), Result::Incomplete);
  ASSERT_EQ(decode(frame + "next"), Result::Complete);
  EXPECT_EQ(payload, "some payload");
  // Starts behind the length, so the frame keeps its size and mask and only the checksum can
  // reveal the change.
  for (size_t i = 4; i < frame.size(); ++i) {
    std::string damaged = frame;
    damaged[i] ^= 0x10;
    EXPECT_EQ(decode(damaged), Result::Corrupt) << i;
  }
  // A length of 7 cannot even cover the 8 bytes of length and checksum. The next one, 0x1001 =
  // 4097, is one above the limit and is refused before any payload has come.
  EXPECT_EQ(decode(std::string("\x07\0\0\0\0\0\0\0", 8)), Result::Corrupt);
  EXPECT_EQ(decode(std::string("\x01\x10\0\0", 4)), Result::Corrupt) << "larger than the receiver can hold";
  ASSERT_EQ(decode(NetCrypte::EncryptCRC32Data("")), Result::Complete);
  EXPECT_EQ(payload, "");
}

TEST_F(NetCrypteTest, RefusesDatagramsThatAreNone) {
  const std::string datagram = *NetCrypte::EncryptCRC16("fight");
  EXPECT_EQ(NetCrypte::DecryptCRC16(datagram + "more"), "fight");
  // In turn: the first byte missing, the last byte missing, a length of 3 that is below the 4
  // bytes of the header, and nothing at all.
  for (const std::string& bad :
       {datagram.substr(1), datagram.substr(0, 8), std::string("\x03\0\0\0", 4), std::string()}) {
    EXPECT_FALSE(NetCrypte::DecryptCRC16(bad));
  }
  // 65531 + 4 = 65535 is the largest total that the 16-bit length can express.
  EXPECT_EQ(NetCrypte::EncryptCRC16(std::string(65531, 'x'))->size(), 65535u);
  EXPECT_FALSE(NetCrypte::EncryptCRC16(std::string(65532, 'x')));
}

TEST_F(NetCrypteTest, EnciphersBehindALength) {
  for (const bool isAes : {true, false}) {
    NetCrypte codec("00112233445566778899aabbccddeeff");
    if (!isAes) {
      codec.InitDes();
      codec.setIV("0011223344556677");
      codec.setKey("0011223344556677");
    }
    const std::string enciphered = codec.Encrypte("seventeen letters");
    // Seventeen bytes fill two blocks of 16 or three of 8, and the length in front adds 2: 32 + 2
    // = 34 and 24 + 2 = 26.
    EXPECT_EQ(enciphered.size(), isAes ? 34u : 26u);
    EXPECT_EQ(codec.Decrypte(enciphered), "seventeen letters");
    EXPECT_THROW(codec.setKey("00"), FormatError);
  }
  NetCrypte off;
  off.isCrypte = false;
  EXPECT_EQ(off.Decrypte(off.Encrypte("x")), "x");
}

}  // namespace
