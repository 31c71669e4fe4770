/*
 * Checks small enum helpers: attributes looked up per value, tests for shared bits, parsing by
 * registered name, and a bit mask that counts its holders. Attributes come from a table
 * specialised for the enum, while parsing depends on a registration made at run time.
 */
#include <gtest/gtest.h>

#include "core/containers/CountedFlagMask.h"
#include "core/text/EnumHelp.h"
#include "core/text/EnumParser.h"
#include "core/text/LanguageEnum.h"

using namespace brelm;

namespace {
enum class Vehicle { Horse = 1, Cart = 2 };
struct Speed {
  int value;
};
}  // namespace

// A specialisation must be declared in its template's namespace scope and before its first use, so
// the unnamed namespace is closed above and opened again below. The table is static because
// callers get references into it.
template <>
const OrderedMap<Vehicle, Speed>& brelm::attributesOf<Vehicle, Speed>() {
  static const OrderedMap<Vehicle, Speed> kTable = {{Vehicle::Horse, {9}}};
  return kTable;
}

namespace {

TEST(EnumHelp, FindsAttributesAndSharedBits) {
  EXPECT_EQ(EnumHelp::GetAttributeOfType<Speed>(Vehicle::Horse)->value, 9);
  EXPECT_EQ(EnumHelp::GetAttributeOfType<Speed>(static_cast<Vehicle>(3)), nullptr);
  EXPECT_EQ(EnumHelp::GetAttributeOfType<LanguageAttribute>(LanguageEnum{3})->Name, "en");
  // 5 is 101 and 4 is 100 in binary, so they share a bit; 2 is 010 and shares none with 5. The
  // shared bits must form a positive number, which is why INT32_MIN does not even contain itself.
  EXPECT_TRUE(EnumHelp::IsCointainEnum(5, 4));
  EXPECT_FALSE(EnumHelp::IsCointainEnum(5, Vehicle::Cart));
  EXPECT_FALSE(EnumHelp::IsCointainEnum(INT32_MIN, INT32_MIN));
  EXPECT_THROW(EnumHelp::IsCointainEnum(int64_t{1} << 40, 1), InvalidCast);
}

TEST(EnumParser, KnowsRegisteredNamesExactly) {
  TypeBuilder<Vehicle>("Vehicle").constant("Horse", Vehicle::Horse).constant("Cart", Vehicle::Cart);
  EXPECT_EQ(EnumParser<Vehicle>::Parse("Cart"), Vehicle::Cart);
  EXPECT_THROW(EnumParser<Vehicle>::Parse("cart"), KeyMissing);
  EXPECT_THROW(EnumParser<int>::Parse("Cart"), InvalidOperation);
  // Drops the registration again, so later tests do not find Vehicle already known.
  resetProcessState();
}

TEST(CountedFlagMask, HoldsAFlagAsLongAsSomebodyDoes) {
  CountedFlagMask mask;
  mask.AddFlag(3);
  mask.AddFlag(3);
  // Added twice, removed once: bit 3, worth 8, stays until the second removal.
  mask.RemoveFlag(3);
  EXPECT_EQ(mask.m_mask, 8u);
  mask.RemoveFlag(3);
  EXPECT_EQ(mask.m_mask, 0u);
  EXPECT_THROW(mask.AddFlag(32), IndexOutOfRange);
  EXPECT_THROW(mask.RemoveFlag(-1), IndexOutOfRange);
}

}  // namespace
