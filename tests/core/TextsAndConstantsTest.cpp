/*
 * Checks how texts and constants come out of tables that the fixtures write first. A text may hold
 * numbered places for arguments and labels, an at sign with a number, which lead to the location
 * table of the chosen language. Changing the language swaps that table and tells the listeners.
 * Constants are read by number, rounded or scaled, and some are copied into the shared object by
 * InitConstant.
 */
#include <gmock/gmock.h>

#include "core/CoreModule.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/text/LocationManager.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "engine/script/ScriptEnvironment.h"
#include "schema/tables/texts.h"
#include "tables/TableFixture.h"

using namespace brelm;

namespace {

template <class Row>
Ptr<Row> textRow(int id, const char* text) {
  const auto row = make<Row>();
  row->ID = id;
  row->text = text;
  return row;
}
Ptr<Constant> constantRow(int id, double value, const char* symbol = "") {
  const auto row = make<Constant>();
  row->ID = id;
  row->value = value;
  row->symbol = symbol;
  return row;
}

struct TextDataTest : TableFixture {
  TextDataTest() {
    writeTable<ResTextList>("ResTextList", {textRow<ResText>(1, "Level #STR0# of #STR1#"), textRow<ResText>(2, "@12"),
                                            textRow<ResText>(static_cast<int>(EnumText::ET_ErrSure), "Sure")});
    // Row 123 holds a label itself and row 7 points to itself, which tests following labels and
    // stopping. The English table has just row 12, so other labels have no text there.
    writeTable<ResLocationList>("ResLocationList",
                                {textRow<ResLocationText>(12, "twelve"), textRow<ResLocationText>(123, "more @12"),
                                 textRow<ResLocationText>(7, "@7")});
    writeTable<ResLocationList>("ResLocationList_en", {textRow<ResLocationText>(12, "a dozen")});
  }
};

TEST_F(TextDataTest, FillsPlacesAndFollowsLabels) {
  EXPECT_EQ(TextData::GetText(EnumText::ET_ErrSure), "Sure");
  EXPECT_EQ(TextData::GetText(2), "twelve");
  EXPECT_EQ(TextData::GetText(1, {"@12", "10"}), "Level twelve of 10");
  // Places are filled one after another over the whole text: the first argument puts a second
  // #STR1# in, and then both become 10.
  EXPECT_EQ(TextData::GetText(1, {"#STR1#", "10"}), "Level 10 of 10") << "one argument may bring the next along";
  EXPECT_EQ(TextData::GetText(42, 5), "[NO LABEL]42");
  // The closing sign belongs to the place, so #STR1# does not eat the beginning of #STR10#.
  EXPECT_EQ(TextData::GetText("#STR1##STR10#", std::vector<std::string>(11, "x")), "xx");
  // GetText takes a label only when it is the whole text. Labels within a longer text are the work
  // of ReplaceLocationString.
  for (const char* plain : {"@", "@me", "12", "a@12"}) EXPECT_EQ(TextData::GetText(plain), plain);
}

TEST_F(TextDataTest, ScriptsReadTexts) {
  registerCore();
  const auto scripts = make<ScriptEnvironment>();
  const auto get = [&](const std::string& arguments) {
    return scripts->run("return classes.TextData.GetText(" + arguments + ")", "test").text();
  };
  EXPECT_EQ(get("2"), "twelve");
  // A place without an argument stays visible in the result.
  EXPECT_EQ(get("1, 10"), "Level 10 of #STR1#");
  EXPECT_EQ(get("1, {'@12', 10}"), "Level twelve of 10");
  EXPECT_EQ(get("'#STR0#', 7"), "7");
  EXPECT_EQ(get("'#STR0##STR1#', {'a', '@12'}"), "atwelve");
}

TEST_F(TextDataTest, ReplacesWholeReferencesInsideAText) {
  // The digits are read to their end, so @123 is not taken for @12 and a 3. A number too big for
  // an int leaves the text alone, a label that leads to itself stays, and an unknown one loses its
  // sign.
  const std::pair<const char*, const char*> cases[] = {
      {"@12 and @123", "twelve and more twelve"},
      {"mail@home", "mail@home"},
      {"@99999999999 @12", "@99999999999 twelve"},
      {"@12@12", "twelvetwelve"},
      {"@7", "@7"},
      {"@55", "55"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(TextData::ReplaceLocationString(text), expected) << text;
}

TEST_F(TextDataTest, TheLanguageDecidesAndListenersHearOfIt) {
  const Ptr<Object> first = make<Object>(), second = make<Object>();
  LocationManager::Init();
  LocationManager::AddOnLuanguageChange(first, [] { TestStage::note("first"); });
  LocationManager::AddOnLuanguageChange(second, [] { TestStage::note("second"); });
  // An owner has one listener: the second one for the same object is ignored, so "again" is not
  // noted below.
  LocationManager::AddOnLuanguageChange(second, [] { TestStage::note("again"); });
  // An unknown language number changes nothing and nobody is told.
  LocationManager::ChangeLanguage(5);
  EXPECT_EQ(TestStage::takeCalls(), "");
  LocationManager::ChangeLanguage(2);
  EXPECT_EQ(TestStage::takeCalls(), "first second");
  EXPECT_FALSE(LocationManager::CheckIsCHINESE());
  EXPECT_EQ(TextData::GetText(2), "a dozen");
  EXPECT_EQ(LocationManager::GetTextForLabel(123), "123");
  LocationManager::RemoveOnLuangeChange(first);
  LocationManager::ChangeLanguage(1);
  EXPECT_EQ(TestStage::takeCalls(), "second");
}

struct ConstantsTest : TableFixture {};

TEST_F(ConstantsTest, ValuesOfTheTable) {
  writeTable<ResConstantList>(
      "ResConstantList",
      {constantRow(1, 2.5), constantRow(2, 3.5), constantRow(3, -2.5, "kg"), constantRow(901202, 3.2),
       constantRow(2001500, 255), constantRow(2001501, 128), constantRow(2001525, 300), constantRow(5010002, 50)});
  // Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4 and -2.5 gives -2.
  EXPECT_EQ(ConstantsData::GetIntValue(1), 2);
  EXPECT_EQ(ConstantsData::GetIntValue(2), 4);
  EXPECT_EQ(ConstantsData::GetIntValue(3), -2);
  EXPECT_EQ(ConstantsData::GetStringSymbol(3) + ConstantsData::GetStringSymbol(4), "kg");
  EXPECT_EQ(ConstantsData::GetValue(EnumConstants::Arrow_MinDoorArrowDistance), 0);
  // 3.2 is held in ten-thousandths, which makes 32000.
  EXPECT_EQ(ConstantsData::NAV_SHOWTARGETNAME_DISTANCE().L(), 32000);

  Constants& constants = Constants::Shared();
  constants.InitConstant();
  // Colour parts run from 0 to 255 in the table, and 128 / 255 is 0.50196. The times and heights
  // below are in thousandths: 300 becomes 0.3 and 50 becomes 0.05.
  EXPECT_FLOAT_EQ(constants.m_wpColor.g, 0.50196081f);
  EXPECT_EQ(constants.m_wpColor.a, 1);
  EXPECT_FLOAT_EQ(constants.m_hitEffectTime, 0.3f);
  EXPECT_FLOAT_EQ(constants.m_warningCircleHeight, 0.05f);
}

TEST_F(ConstantsTest, Switches) {
  struct Release : Object, IGameStart {
    bool IsRELEASE() const override { return true; }
  };
  // The answer comes from the game start object, so asking before one is set throws.
  EXPECT_THROW(Constants::RELEASE(), NullReference);
  Constants::SetGameStart(make<Release>());
  EXPECT_TRUE(Constants::RELEASE());

  Constants::SetENABLE_LOCKSTEP_LOG(true);
  // The switch alone is not enough; the log counts as on only while lockstep is on too.
  EXPECT_FALSE(Constants::ENABLE_LOCKSTEP_LOG());
  LockStep::Current().isOn = true;
  EXPECT_TRUE(Constants::ENABLE_LOCKSTEP_LOG());
}

}  // namespace
