/*
 * Checks how text is measured, wrapped, placed and turned into geometry. A layout splits text into
 * glyphs and lines; a label fits its font or its own size to that layout, and a typewriter limits
 * how many glyphs it shows. Where no font gives widths, a Latin letter is half as wide as the font
 * size and a Chinese character as wide as it, so most numbers can be worked out by hand: at size
 * 20 they are 10 and 20.
 */
#include "engine/ui/text/UiLabel.h"

#include <gtest/gtest.h>

#include "engine/ui/UiStage.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/UiFont.h"
#include "engine/ui/text/UiTypewriter.h"

namespace engine {
namespace {

class Labels : public testing::Test {
 protected:
  UiStage stage;
};

TEST_F(Labels, TextIsMeasuredCharacterByCharacter) {
  // lastWidth belongs to the last line only, and a maxWidth of 0 means no limit. Spacing follows
  // the last character too: 30 + 3 * 1.5 = 34.5. Tabs and carriage returns have no width. A
  // character wider than the line still gets a line of its own. Known markup takes no room, while
  // "[x] []" is plain text of six characters.
  const struct {
    const char* text;
    int maxWidth;
    float spacing, lastWidth;
    int lines;
  } kCases[] = {
      {"", 100, 0, 0, 1},
      {"abc", 0, 0, 30, 1},
      {"三国a", 0, 0, 50, 1},
      {"abc", 0, 1.5f, 34.5f, 1},
      {"a\tb\r", 0, 0, 20, 1},
      {"ab\n", 0, 0, 0, 2},
      {"ab cd", 30, 0, 20, 2},
      // 30.4 is still 30, 30.5 rounds to the even 30, 30.6 is past it.
      {"abc", 30, 0.4f / 3, 30.4f, 1},
      {"abc", 30, 0.5f / 3, 30.5f, 1},
      {"abc", 30, 0.6f / 3, 10.2f, 2},
      {"三三", 5, 0, 20, 2},
      {"[b]a[/b][ff0000]b[-][u]c[/u]", 0, 0, 30, 1},
      {"[x] []", 0, 0, 60, 1},
  };
  for (const auto& one : kCases) {
    const UiTextLayout layout(one.text, {.fontSize = 20, .spacingX = one.spacing, .maxWidth = one.maxWidth});
    EXPECT_NEAR(layout.lastLineWidth(), one.lastWidth, 1e-4f) << one.text << " " << one.spacing;
    EXPECT_EQ(layout.lineCount(), one.lines) << one.text << " " << one.spacing;
  }
}

TEST_F(Labels, MarkupColoursAndMarksCharacters) {
  // Colours are nested: the first "[-]" goes back to red, the second to white. Underlining is
  // independent of them and lasts until its own end tag. The alpha 80 is 128 of 255, about a half.
  const UiTextLayout layout("a[ff0000]b[00ff0080][u]c[-]d[/u][-]e", {});
  const auto& glyphs = layout.glyphs();
  ASSERT_EQ(glyphs.size(), 5u);
  EXPECT_EQ(glyphs[1].color, Color::red);
  EXPECT_NEAR(glyphs[2].color.a, 0.5f, 0.01f);
  EXPECT_EQ(glyphs[3].color, Color::red);
  EXPECT_EQ(glyphs[3].look, UiTextLayout::Underlined);
  EXPECT_EQ(glyphs[4].color, Color::white);
}

TEST_F(Labels, WrapGivesThePartThatFits) {
  const auto label = stage.add<UiLabel>("label");
  label->setFontSize(20);
  label->setSpacingY(5);
  // A line holds three characters of 20, so nine fill three lines and a tenth would need a fourth.
  label->setSize(60, 70);
  std::string part;
  EXPECT_TRUE(label->wrap("三国三国三国三国三", part)) << "three lines of 20 and two gaps of 5 are 70";
  EXPECT_FALSE(label->wrap("三国三国三国三国三国", part));
  EXPECT_EQ(part, "三国三国三国三国三");
  // Two lines need 20 + 5 + 20 = 45, one more than allowed. The part ends before the line break.
  EXPECT_FALSE(label->wrap("ab\ncd", part, 44));
  EXPECT_EQ(part, "ab");
  // Not even one line of 20 fits, and the part is emptied instead of keeping its old text.
  EXPECT_FALSE(label->wrap("ab", part, 19));
  EXPECT_EQ(part, "");
  label->setMaxLines(2);
  EXPECT_FALSE(label->wrap("三国三国三国三", part));
  EXPECT_EQ(part, "三国三国三国");
}

TEST_F(Labels, WidgetOrFontGiveWay) {
  const auto label = stage.add<UiLabel>("label");
  label->setFontSize(20);
  label->setSize(100, 45);
  label->setText("三国三国三国三国三国三国三国三国");
  // Sixteen characters at size 16 make three lines of 48, too high for 45. At 15, six fit into a
  // line and three lines are exactly 45.
  EXPECT_EQ(label->layout().lineCount(), 3) << "smaller until it fits";
  EXPECT_EQ(label->printedFontSize(), 15);
  label->setOverflow(UiLabel::Overflow::Cut);
  // At the full size of 20, five fit into a line and two lines into 45.
  EXPECT_EQ(label->layout().glyphs().size(), 10u);
  label->setOverflow(UiLabel::Overflow::ResizeHeight);
  // Four lines of five make 80; with a width of 200 there are ten to a line and two lines,
  // whatever height is asked for.
  EXPECT_EQ(label->height(), 80);
  label->setSize(200, 1);
  EXPECT_EQ(label->height(), 40);
  label->setOverflow(UiLabel::Overflow::ResizeFreely);
  // One line of 16 * 20 = 320. A limit of 60 then leaves three to a line and six lines, but a
  // short text may still be narrower.
  EXPECT_EQ(label->width(), 320);
  label->setOverflowWidth(60);
  EXPECT_EQ(label->width(), 60);
  EXPECT_EQ(label->height(), 120);
  label->setText("ab");
  EXPECT_EQ(label->width(), 20);
}

TEST_F(Labels, SizesBeyondAllMeasureAreCutToTheRange) {
  const auto label = stage.add<UiLabel>("label");
  label->setText("三国");
  label->setFontSize(INT_MAX);
  EXPECT_EQ(label->printedFontSize(), 50);
  label->setOverflow(UiLabel::Overflow::ResizeFreely);
  // Twice the font size is more than an int can hold, so the width stops at the largest one.
  EXPECT_EQ(label->width(), INT_MAX);
  // Converting NaN or 1e20 to int is undefined in C++, so both have to be cut before that.
  label->setRect({0, 0, NAN, 1e20f});
  EXPECT_EQ(label->height(), INT_MAX);
}

TEST_F(Labels, CharactersStandWhereTheyWereMeasured) {
  const auto label = stage.add<UiLabel>("label");
  label->setFontSize(20);
  label->setPivot(UiWidget::Pivot::TopRight);
  label->setSize(100, 100);
  label->setText("ab\nc");
  const auto glyphs = label->placedGlyphs();
  // The pivot also aligns the lines: "ab" starts 20 left of the right edge and "c" only 10. A
  // corner is the lower left one, so the first line has y -20.
  EXPECT_EQ(glyphs[0].corner, Vector2(-20, -20));
  EXPECT_EQ(glyphs[2].corner, Vector2(-10, -40));
  label->setPivot(UiWidget::Pivot::Center);
  EXPECT_EQ(label->placedGlyphs()[2].corner, Vector2(-5, -20));
  label->setEffect(UiLabel::Effect::Outline);
  UiGeometry geometry;
  label->fill(geometry);
  // Four vertices for each of three glyphs, drawn five times: four for the outline and one for the
  // character itself. The line break has no glyph.
  EXPECT_EQ(geometry.count(), 4 * 3 * 5);
}

TEST_F(Labels, FontsKnowTheirWidths) {
  AssetStore::addFile("font/main.ttf", "{size: 10, advances: {a: 3, 国: 12}}");
  // The length is given because a plain literal would end at its first zero byte. Such a file
  // loads without an error, and its letters get the usual half width.
  AssetStore::addFile("font/outlines.ttf", std::string("\0\1\0\0x", 5));
  // An advance belongs to a single character, so "ab" makes loading fail with one error.
  AssetStore::addFile("font/broken.ttf", "{advances: {ab: 3}}");
  AssetStore::addFile("font/numbers.texture", "{size: [100, 50]}");
  AssetStore::addFile("font/numbers.font", R"(
size: 10
texture: $numbers.texture
glyphs: {"7": {x: 10, y: 20, width: 5, height: 10, advance: 6}}
)");
  const auto font = AssetStore::load<Font>("font/main");
  // Advances are given for size 10 and double at 20. The "b" that is not listed falls back to half
  // the size.
  EXPECT_FLOAT_EQ(font->advance(U'a', 20), 6);
  EXPECT_FLOAT_EQ(font->advance(U'国', 20), 24);
  EXPECT_FLOAT_EQ(font->advance(U'b', 20), 10);
  EXPECT_FLOAT_EQ(AssetStore::load<Font>("font/outlines")->advance(U'a', 20), 10);
  EXPECT_TRUE(TestStage::takeErrors().empty());
  EXPECT_EQ(AssetStore::load<Font>("font/broken"), nullptr);
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);

  const auto label = stage.add<UiLabel>("label");
  label->setBitmapFont(AssetStore::load<Template>("font/numbers.font")->object()->component<UiFont>());
  label->setFontSize(20);
  label->setText("x77");
  // Each 7 advances 6 * 2 = 12, and the missing x takes no room.
  EXPECT_FLOAT_EQ(label->printedSize().x, 24) << "it has no x";
  EXPECT_EQ(label->defaultFontSize(), 10);
  EXPECT_TRUE(label->bitmapFont()->glyph('7'));
  UiGeometry geometry;
  label->fill(geometry);
  ASSERT_EQ(geometry.count(), 8);
  EXPECT_EQ(geometry.vertices[2] - geometry.vertices[0], Vector3(10, 20, 0));
  // The picture counts y from the top and texture coordinates from the bottom: 1 - (20 + 10) / 50
  // = 0.4.
  EXPECT_EQ(geometry.uvs[0], Vector2(0.1f, 0.4f));
}

TEST_F(Labels, AsksForTheTextOfItsId) {
  // Replaces the written text when a label is created, unless needsInitText is false or the id is
  // -10000, as the second and third prefab show.
  UiLabel::setTextCallback([](int id, const Ptr<UiLabel>&) { return concat("text ", id); });
  AssetStore::addFile("a.prefab", "{object: a, components: [{UiLabel: {textId: 7, text: old}}]}");
  AssetStore::addFile("b.prefab", "{object: b, components: [{UiLabel: {textId: 7, text: old, needsInitText: false}}]}");
  AssetStore::addFile("c.prefab", "{object: c, components: [{UiLabel: {textId: -10000, text: old}}]}");
  const auto textOf = [](const char* name) {
    return AssetStore::load<Template>(name)->create()->component<UiLabel>()->text();
  };
  EXPECT_EQ(textOf("a.prefab"), "text 7");
  EXPECT_EQ(textOf("b.prefab"), "old");
  EXPECT_EQ(textOf("c.prefab"), "old");
}

TEST_F(Labels, TypewritersWriteAndReport) {
  const auto label = stage.add<UiLabel>("label");
  label->setText("[b]abcd[/b]");
  const auto writer = label->object()->addComponent<UiTypewriter>();
  writer->charactersPerSecond = 10;
  writer->onFinished->add([] { TestStage::note("always"); });
  writer->onFinished->add([] { TestStage::note("once"); }, true);
  // 2.5 characters are due and only whole ones are shown. At 0.45 seconds all four are out, since
  // the tags do not count, and the end is reported.
  stage.frame(0.25);
  EXPECT_EQ(label->placedGlyphs().size(), 2u);
  EXPECT_EQ(TestStage::takeCalls(), "");
  stage.frame(0.2);
  EXPECT_EQ(label->placedGlyphs().size(), 4u);
  EXPECT_EQ(TestStage::takeCalls(), "always once");
  // The callback added with true was dropped after its first call, so the second end reaches only
  // the other one.
  writer->restart();
  EXPECT_TRUE(label->placedGlyphs().empty());
  writer->finish();
  EXPECT_EQ(TestStage::takeCalls(), "always");
  // The writer hides glyphs and leaves the text itself untouched.
  EXPECT_EQ(label->text(), "[b]abcd[/b]");
}

}  // namespace
}  // namespace engine
