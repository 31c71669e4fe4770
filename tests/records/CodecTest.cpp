/*
 * Checks which bytes come back when records are decoded and encoded again, and where the codec
 * changes them on purpose. Two tests work on random records from a Judge, one with intact and one
 * with damaged bytes; the others spell out short byte strings for single rules. Input that cannot
 * be read has to end in FormatError, and a record nested too deep to be written in
 * InvalidArgument.
 */
#include "records/Codec.h"

#include <gtest/gtest.h>

#include "Judge.h"
#include "schema/map/map_file.h"
#include "schema/tables/damage.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "schema/wire/shared_items.h"

using namespace brelm;

namespace {

TEST(Codec, AgreesWithTheStandardLibraryOnEveryRecord) {
  const Judge judge;
  // A fixed seed, so a failure comes back on the next run.
  std::mt19937 random(1);
  EXPECT_GT(RecordClass::all().size(), 3800u);
  for (const RecordClass* type : RecordClass::all()) {
    for (int i = 0; i < 3; ++i) {
      const std::string bytes = judge.randomRecord(*type, random);
      ASSERT_EQ(encode(*decode(*type, bytes)), bytes) << type->fullName();
    }
  }
}

// Input, the bytes expected after decoding and encoding, and the words printed when they differ.
struct Case {
  const char* what;
  std::string bytes, again;
};

// A tag is the field number times eight plus the wire type: 0x08 is field 1 as a number, 0x0a
// field 1 with a length, and c0 a3 09 makes 152000, field 19000. Strings that contain a zero byte
// are given their length, since a literal would end there.
TEST(Codec, HasRulesOfItsOwnForWhatIsWritten) {
  // CSPackageHead: 1 required, 2 required, 3 and 4 optional. ReqMapItem.m_trapType (18) starts at -1.
  const Case cases[] = {
      {"required numbers are written even when they never came", "", std::string("\x08\0\x10\0", 4)},
      {"optional ones are not written at 0", std::string("\x08\1\x10\2\x18\0", 6), "\x08\1\x10\2"},
      {"the last value counts", "\x08\1\x08\5\x10\2", "\x08\5\x10\2"},
      {"another wire type makes a field unknown", "\x0a\1x\x10\2", std::string("\x08\0\x10\2\x0a\1x", 7)},
      {"tags that no schema may use are kept", "\x08\1\x10\2\xc0\xa3\x09\1", "\x08\1\x10\2\xc0\xa3\x09\1"},
      {"unknown fields keep their order, at the end", "\x50\1\x08\1\x48\2\x10\2", "\x08\1\x10\2\x50\1\x48\2"},
  };
  for (const Case& one : cases) EXPECT_EQ(encode(*decode<CSPackageHead>(one.bytes)), one.again) << one.what;
}

TEST(Codec, TellsMissingFromEmpty) {
  const auto item = decode<ProxyDirRoles>("");
  EXPECT_TRUE(item->name.isMissing());
  // Fields 1, 3 and 4 are written as 0, while the missing name, field 2, leaves no trace. Set to
  // an empty text it appears as 12 00.
  EXPECT_EQ(encode(*item), std::string("\x08\0\x18\0\x20\0", 6)) << "what is required but not there is left out";
  item->name = "";
  EXPECT_EQ(encode(*item), std::string("\x08\0\x12\0\x18\0\x20\0", 8));
  const auto package = make<CSPackage>();
  EXPECT_EQ(encode(*package), "");
  package->body = make<CSPackageBody>();
  EXPECT_EQ(encode(*package), std::string("\x12\0", 2));
}

TEST(Codec, StartsFromOtherValuesWhereTheSchemaSaysSo) {
  const auto item = decode<ReqMapItem>("");
  EXPECT_EQ(item->m_trapType, -1);
  // Zero differs from the starting value, so it has to be written; left out, it would be read back
  // as -1.
  item->m_trapType = 0;
  EXPECT_EQ(decode<ReqMapItem>(encode(*item))->m_trapType, 0);
}

TEST(Codec, ReadsPackedListsAndMergesRecords) {
  // Field 2 comes twice, first packed as three numbers in one block (0x12), then as a single
  // number (0x10). Both forms add to the same list.
  const auto coefficients = decode<ResDamageCoef>("\x08\7\x12\3\1\2\3\x10\4");
  EXPECT_EQ(coefficients->coef, (List<int32_t>{1, 2, 3, 4}));
  // The head comes in two pieces, one with cmd and one with seq. The second must add to the first
  // and not replace it.
  const auto package = decode<CSPackage>("\x0a\2\x08\1\x0a\2\x10\2");
  EXPECT_EQ(package->head->cmd, 1);
  EXPECT_EQ(package->head->seq, 2);
}

TEST(Codec, RefusesRecordsThatAreEmbeddedTooDeep) {
  const auto nested = [](int depth) {
    const auto outermost = make<Mount>();
    // The outermost record counts too: a depth of 3 makes two children.
    for (Ptr<Mount> mount = outermost; --depth > 0; mount = mount->child) mount->child = make<Mount>();
    return outermost;
  };
  const std::string deepest = encode(*nested(kDeepestRecord));
  EXPECT_EQ(encode(*decode<Mount>(deepest)), deepest);
  EXPECT_THROW(encode(*nested(kDeepestRecord + 1)), InvalidArgument);
  // encode() refuses to write one level more, so the bytes of that level are put together by hand.
  const std::string child = encode(*nested(2)).substr(0, 2);
  // The length as a number of two bytes, low seven bits first: 300 becomes ac 02. This fits sizes
  // below 16384.
  const std::string length{static_cast<char>(deepest.size() | 0x80), static_cast<char>(deepest.size() >> 7)};
  EXPECT_THROW(decode<Mount>(child + length + deepest), FormatError);
}

TEST(Codec, SurvivesDamagedInput) {
  const Judge judge;
  std::mt19937 random(2);
  const auto types = RecordClass::all();
  int refused = 0;
  for (int i = 0; i < 20000; ++i) {
    const RecordClass& type = *types[random() % types.size()];
    std::string bytes = judge.randomRecord(type, random);
    // Stops when a cut has left nothing, because the remainder by a size of zero is undefined.
    for (int damages = 1 + static_cast<int>(random() % 3); damages > 0 && !bytes.empty(); --damages) {
      const size_t at = random() % bytes.size();
      if (random() % 4 == 0)
        bytes.resize(at);
      else
        bytes[at] = static_cast<char>(random() % 2 ? random() : 0xff);
    }
    try {
      const Ptr<Record> record = decode(type, bytes);
      // Compared with its own first encoding and not with the damaged bytes, which may hold forms
      // that encode() would write differently.
      EXPECT_EQ(encode(*decode(type, encode(*record))), encode(*record)) << type.fullName();
    } catch (const FormatError&) {
      ++refused;
    }
  }
  // Between a quarter and three quarters must be refused, so that both outcomes are really put to
  // the test.
  EXPECT_GT(refused, 5000);
  EXPECT_LT(refused, 15000) << "some damage changes only values";
}

TEST(Codec, RefusesWhatIsNoRecord) {
  // In order: a tag without a value, a length of 127 with three bytes behind it, a length far
  // beyond the input, a group's wire type, field number 0, and a number of more than ten bytes.
  // The second literal is split so that abc is not read as part of the hex escape.
  const std::string cases[] = {"\x08",
                               "\x12\x7f"
                               "abc",
                               "\x12\xff\xff\xff\xff\xff\xff\xff\xff\x7f",
                               "\x0b\1",
                               "\x02\1",
                               "\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\xff\1"};
  for (const std::string& bytes : cases) EXPECT_THROW(decode<ResDamage>(bytes), FormatError);
}

}  // namespace
