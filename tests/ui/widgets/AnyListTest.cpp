/*
 * Drives several kinds of list through random fillings, jumps and drags, and asks after each round
 * whether the entries at rest are the ones the view should show. A Kind brings the Lua that hides
 * the differences between the lists behind `fill` and `jump`. AnyList sends those calls and the
 * touches, and keeps `count` and `isHeld` so that it only picks steps that are possible. seen()
 * turns colliders into stretches of the view, which missingInList() judges. The generator has its
 * default seed, so the same number of rounds gives the same steps again.
 */
#include <random>

#include "engine/physics/BoxCollider.h"
#include "ui/ListSight.h"
#include "ui/widgets/WidgetStage.h"

namespace brelm {
namespace {

/// A list in a view of 300 by 300, which scripts set up, `fill(count, reset)` and `jump(index)`.
struct Kind {
  const char *name, *component, *cell;
  bool isVertical;
  const char* setUp;
  /// Paragraphs that fit into the view stay where they are put.
  ListRest rest = ListRest::Inside;
};

constexpr char kRow[] = "{BoxCollider: {size: [300, 60, 0]}}", kColumn[] = "{BoxCollider: {size: [60, 300, 0]}}";

// An even count takes the single call, an odd one an empty refresh with the items added
// afterwards, so both ways of filling get mixed on one list. Jumps alternate between two calls in
// the same manner. Both count items from one, hence index + 1.
constexpr char kGrid[] = R"(
  list:Init(node('Cell').object, nil, nil, nil, direction)
  function fill(count, reset)
    if count % 2 == 0 then return list:RefreshScroll(count, reset, -1, false, false) end
    list:RefreshScroll(reset, true)
    list:AddScrollItem('Cell', count, false, 0)
  end
  function jump(index)
    if index % 2 == 0 then list:ScrollCameraImmediately('Cell', index + 1, false) else list:MoveTo('Cell', index + 1, false) end
  end)";
// Lengths are 40, 60 and 80 in turn, set on the collider while an item is filled. `entries`
// remembers the count, because a jump is a new refresh that has to name it again.
constexpr char kChat[] = R"(
  list:Init(direction)
  list:AddItem(node('Cell').object, function(item, index)
    local length = 40 + 20 * (index % 3)
    item.object:component('BoxCollider').size = classes.Vector3(direction == 0 and length or 300, direction == 1 and length or 300, 0)
  end)
  list:SetGetItemNameCallback(function() return 'Cell' end)
  function fill(count, reset) entries = count list:RefreshScroll(count, reset, 0) end
  function jump(index) list:RefreshScroll(entries, true, index) end)";
// A jump goes to the sum of the lengths before the index, kept within the content. With 9 entries
// `all` is 540, so jump(8) asks for 240 instead of 460. With 3 entries `all` is 180, and the outer
// max turns -120 into 0.
constexpr char kStories[] = R"(
  local function length(index) return 40 + 20 * (index % 3) end
  list:Init(direction)
  list:AddItemPrefab(node('Cell').object, function(item, index) item.object:component('UiWidget').height = length(index) end, nil)
  function fill(count, reset)
    entries = count
    if reset then list:RefreshAll() else list:VerticalRefreshAllMoveTo(true, 0) end
    list:AddScrollItem('Cell', count, 0)
  end
  function jump(index)
    local before, all = 0, 0
    for i = 0, entries - 1 do
      if i < index then before = before + length(i) end
      all = all + length(i)
    end
    list:VerticalRefreshAllMoveTo(false, math.max(math.min(before, all - 300), 0))
  end)";

constexpr Kind kKinds[] = {
    {"grid", "BrelmScrollView", kRow, true, kGrid},
    {"sideways grid", "BrelmScrollView", kColumn, false, kGrid},
    {"chat", "BrelmNewChatScrollView", kRow, true, kChat},
    {"sideways chat", "BrelmNewChatScrollView", kColumn, false, kChat},
    {"stories", "VariableScrollView",
     "{UiWidget: {width: 300, height: 60, resizesCollider: true}}, {BoxCollider: {size: [300, 60, 0]}}", true, kStories,
     ListRest::Loose},
};

/// It is filled, emptied, dragged and sent elsewhere by chance, also in the middle of all that.
struct AnyList : WidgetStage, testing::Test {
  void begin(const Kind& kind) {
    isVertical = kind.isVertical;
    open(concat("  - {object: list, components: [{UiPanel: {clip: Soft, baseRegion: [0, 0, 300, 300], depth: 1}}, {",
                kind.component, ": {}}]}\n  - {object: Cell, active: false, components: [", kind.cell, "]}\n"));
    // `list` and `direction` are globals, since `fill` and `jump` are called from later scripts.
    // Each set-up begins with a line break, which keeps it apart from the 1 or 0 before it.
    script(concat("list, direction = part('list', '", kind.component, "'), ", isVertical ? 1 : 0, kind.setUp));
    count = 0;
  }

  void press(TouchPhase phase) {
    touch(phase, finger);
    isHeld = phase != TouchPhase::Ended;
  }

  /// Tells what it was.
  std::string step() {
    constexpr int kCounts[] = {0, 1, 3, 4, 9, 30, 41};
    const auto among = [&](int choices) { return static_cast<int>(chance() % choices); };
    const int what = among(5);
    // Two draws of five fill the list. A jump needs an entry, as among(0) would divide by zero,
    // and letting go needs a finger that is down. Draws that cannot be carried out become drags.
    if (what < 2) {
      count = kCounts[among(std::size(kCounts))];
      const std::string call = concat("fill(", count, ", ", among(2) == 0 ? "true" : "false", ")");
      script(call);
      return call;
    }
    if (what == 2 && count > 0) {
      const std::string call = concat("jump(", among(count), ")");
      script(call);
      return call;
    }
    if (isHeld && what == 3) {
      press(TouchPhase::Ended);
      return "let go";
    }
    if (!isHeld) finger = {}, press(TouchPhase::Began);
    // Each of the four moves is between -160 and 160, and may be 0. A positive way leads to later
    // entries in both directions, upwards in a column and to the left in a row. The finger stays
    // down, so the next step may fill or jump beneath it.
    const float way = static_cast<float>(among(9) - 4) * 40;
    for (int i = 0; i < 4; ++i) finger += isVertical ? Vector2(0, way) : Vector2(-way, 0), press(TouchPhase::Moved);
    return concat("drag by ", way * 4);
  }

  std::vector<SeenEntry> seen() const {
    std::vector<SeenEntry> all;
    for (const auto& box : node("list")->object()->componentsInChildren<BoxCollider>()) {
      const std::string& name = box->object()->name();
      const bool isParked = box->transform()->localScale().x < 1;
      if (!name.starts_with("Cell_") || isParked) continue;
      const Vector3 place = root->toLocalPoint(box->transform()->position());
      // Counts from the start of the view, which is 0, to its end at 300. A row 60 high at y = 120
      // has its middle at 30 and reaches from 0 to 60.
      const float middle = 150 + (isVertical ? -place.y : place.x), length = isVertical ? box->size.y : box->size.x;
      all.push_back({std::atoi(name.c_str() + 5), middle - length / 2, middle + length / 2});
    }
    return all;
  }

  std::minstd_rand chance;
  Vector2 finger;
  int count = 0;
  bool isVertical = true, isHeld = false;
};

TEST_F(AnyList, ShowsAtRestWhatItShould) {
  const int rounds = listRounds(12);
  for (const Kind& kind : kKinds) {
    begin(kind);
    std::string steps;
    for (int round = 0; round < rounds; ++round) {
      for (auto left = 1 + chance() % 4; left > 0; --left) steps += step() + "; ";
      if (isHeld) press(TouchPhase::Ended);
      stage.frames(25, 0.1);
      const std::string missing = missingInList(seen(), count, 300, kind.rest);
      EXPECT_EQ(missing, "") << "in a " << kind.name << " after " << steps;
      // Starts over with a new list, so that one that has gone wrong does not fail the following
      // rounds too.
      if (!missing.empty()) begin(kind), steps.clear();
      // Cuts behind a separator, so that the message begins with a whole step. There is always one
      // to find, as the text ends with it.
      if (steps.size() > 400) steps.erase(0, steps.find("; ", steps.size() - 400) + 2);
    }
  }
}

}  // namespace
}  // namespace brelm
