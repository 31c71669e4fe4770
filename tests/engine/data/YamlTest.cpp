#include "engine/data/Yaml.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Error.h"

using namespace engine;

namespace {

TEST(Yaml, KeepsOrderKindsAndPlaces) {
  const TextNode root = parseYaml(
      "object: button\n"
      "pos: [10, 20.5, -3]\n"
      "nothing:\n"
      "components:\n"
      "  - UiLabel: {text: 关闭, id: '0042', wrap: true}\n",
      "ui/button.prefab");
  ASSERT_TRUE(root.isMap());
  EXPECT_EQ(root.members[3].name, "components");
  EXPECT_EQ(root.get<std::string>("object", ""), "button");
  EXPECT_EQ(root.at("pos").as<List<double>>(), (List<double>{10, 20.5, -3}));
  EXPECT_TRUE(root.at("nothing").isNone());
  EXPECT_EQ(root.get("missing", 7), 7);
  const TextNode& label = root.at("components").items.at(0).at("UiLabel");
  EXPECT_EQ(label.place(), "ui/button.prefab:5");
  EXPECT_EQ(label.at("text").as<std::string>(), "关闭");
  EXPECT_EQ(label.at("id").value().kind(), Value::Kind::Text) << "quoted";
  EXPECT_EQ(label.at("wrap").as<std::string>(), "true") << "a text where a text is asked for";
  EXPECT_TRUE(label.at("wrap").as<bool>());
  EXPECT_TRUE(parseYaml("# nothing yet\n", "new").isNone());
}

TEST(Yaml, NamesFilePlaceAndCause) {
  struct Case {
    const char *text, *error;
  };
  // So many that they are no longer compared one by one.
  std::string many;
  for (int i = 1; i <= 100; ++i) many += concat("m", i, ": 1\n");
  many += "m5: 2\n";
  for (const Case& one : {Case{many.c_str(), "f:101: \"m5\" stands here twice"}, Case{"a: 1\nb: [1, 2\n", "f:3: "}, Case{"a: 1\na: 2\n", "f:2: \"a\" stands here twice"},
                          Case{"a: &x 1\nb: *x\n", "f:2: aliases"}, Case{"a: !t 1\n", "f:1: tags"},
                          Case{"a: 1\n---\nb: 2\n", "f:3: a second document"}, Case{"[a]: 1\n", "f:1: the name"}}) {
    try {
      parseYaml(one.text, "f");
      ADD_FAILURE() << one.text;
    } catch (const FormatError& error) {
      EXPECT_THAT(error.what(), testing::StartsWith(one.error));
    }
  }
  const TextNode node = parseYaml("speed: fast\n", "f");
  EXPECT_THROW(node.at("speed").as<int>(), FormatError);
  EXPECT_THROW(parseYaml("2.5", "f").as<int>(), FormatError);
  EXPECT_THROW(parseYaml("3000000000", "f").as<int>(), FormatError);
  EXPECT_THROW(node.at("size"), FormatError);
  EXPECT_THROW(node.value(), FormatError);
  EXPECT_THROW(parseYaml(std::string(100000, '['), "deep"), FormatError);
}

}  // namespace
