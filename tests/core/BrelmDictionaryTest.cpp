/*
 * Checks a dictionary that keeps two orders at once: its own, in which it is walked, and that of
 * Keys, which can be sorted and indexed. Also checks how a Serialization rebuilds its map from two
 * lists.
 */
#include "core/containers/BrelmDictionary.h"

#include <gmock/gmock.h>

#include "core/files/Serialization.h"

using namespace brelm;
using testing::ElementsAre;

namespace {

using Dictionary = BrelmDictionary<int, std::string>;

std::vector<int> ownOrder(const Dictionary& dictionary) {
  std::vector<int> keys;
  for (const auto& entry : dictionary) keys.push_back(entry.first);
  return keys;
}

struct BrelmDictionaryTest : testing::Test {
  // Declared before the dictionary, whose callbacks write to it, so that it is made first and
  // destroyed last.
  std::vector<std::string> calls;
  Dictionary dictionary{[this](int key, const std::string& value) { calls.push_back(concat("+", key, value)); },
                        [this](int key, const std::string& value) { calls.push_back(concat("-", key, value)); }};
};

TEST_F(BrelmDictionaryTest, KeepsTwoOrders) {
  for (const int key : {3, 1, 2}) dictionary.Add(key, "x");
  // Replaces the value in place: neither callback runs, and the key keeps its position.
  dictionary.Add(1, "y");
  EXPECT_THAT(ownOrder(dictionary), ElementsAre(3, 1, 2));
  dictionary.Remove(3);
  dictionary.Remove(7);
  dictionary.Add(4, "a");
  EXPECT_THAT(dictionary.Keys(), ElementsAre(1, 2, 4));
  EXPECT_THAT(ownOrder(dictionary), ElementsAre(4, 1, 2)) << "4 took the place of 3";
  dictionary.Add(5, "x");
  dictionary.SortByValue([](const std::string& a, const std::string& b) { return a.compare(b); });
  // Sorted by a, x, x, y. Keys 2 and 5 have equal values and stay in the order they had; the
  // dictionary's own order does not change.
  EXPECT_THAT(dictionary.Keys(), ElementsAre(4, 2, 5, 1));
  EXPECT_THAT(ownOrder(dictionary), ElementsAre(4, 1, 2, 5));
  dictionary.RemoveAt(0);
  EXPECT_THAT(calls, ElementsAre("+3x", "+1x", "+2x", "-3x", "+4a", "+5x", "-4a"));
  calls.clear();
  dictionary.Clear();
  // Clear removes in the order of Keys, not in its own.
  EXPECT_THAT(calls, ElementsAre("-2x", "-5x", "-1y"));
  EXPECT_THROW(dictionary.RemoveAt(0), IndexOutOfRange);
}

TEST_F(BrelmDictionaryTest, AnswersForKeysThatAreNotThere) {
  dictionary.Add(0, "zero");
  dictionary.Add(8, "eight");
  std::string value = "old";
  // The same answer as for the first key, so only ContainsKey tells whether a key is there.
  EXPECT_EQ(dictionary.GetKeyIndex(99), 0);
  EXPECT_EQ(dictionary.GetKey(99), 0);
  EXPECT_FALSE(dictionary.TryGetValueAt(0, value)) << "key 0 counts as none";
  EXPECT_TRUE(dictionary.TryGetValueAt(1, value));
  EXPECT_EQ(value, "eight");
  EXPECT_FALSE(dictionary.TryGetValue(99, value));
  // A miss overwrites what the caller had.
  EXPECT_EQ(value, "");
  EXPECT_THROW(dictionary[99], KeyMissing);
  dictionary.SetItem(99, "without a position");
  // SetItem fills the map but not the key list: Count sees the entry, ContainsKey does not.
  EXPECT_EQ(dictionary.Count(), 3);
  EXPECT_FALSE(dictionary.ContainsKey(99));
}

TEST_F(BrelmDictionaryTest, CopiesItsOrder) {
  for (const int key : {2, 1}) dictionary.Add(key, concat(key));
  std::unique_ptr<Dictionary> copy;
  dictionary.CopyTo(copy);
  EXPECT_THAT(copy->Keys(), ElementsAre(2, 1));
  const Dictionary shared(copy->Dict());
  EXPECT_THAT(shared.Keys(), ElementsAre(2, 1));
  EXPECT_EQ(shared.GetValue(1), "1");
}

TEST(Serialization, RebuildsTheMapFromItsLists) {
  Serialization<int, std::string> lists(nullptr);
  lists.keys = {1, 2, 3};
  lists.values = {"a", "b"};
  lists.OnAfterDeserialize();
  // Key 3 has no value and is dropped. The keys are then cleared, so that what comes back can only
  // be from the map.
  lists.keys.clear();
  lists.OnBeforeSerialize();
  EXPECT_THAT(lists.keys, ElementsAre(1, 2));
  EXPECT_EQ(lists.ToDictionary()->At(2), "b");
  lists.keys = {1, 1};
  EXPECT_THROW(lists.OnAfterDeserialize(), InvalidArgument);
}

}  // namespace
