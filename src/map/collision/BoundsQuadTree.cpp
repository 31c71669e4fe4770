#include "map/collision/BoundsQuadTree.h"

#include "actors/BaseSceneActor.h"

namespace brelm {

namespace {

// Apart, so that a node does not split and merge at every step of one actor.
constexpr int NUM_OBJECTS_ALLOWED = 8, kMergeBelow = 5;
constexpr int kMostGrowths = 21;
constexpr VInt kFarthestCenter = VInt::Raw(99'999'999);

/// The centre of a child: (-, -), (+, -), (-, +), (+, +).
VInt2 childCenter(const VInt2& center, int child, VInt offset) {
  return center + VInt2(child & 1 ? offset : -offset, child & 2 ? offset : -offset);
}

}  // namespace

struct BoundsQuadTree::Entry {
  VRect Bounds;
  int64_t serialID;
  LifePtr<BaseSceneActor> Obj;
};

struct BoundsQuadTree::Node {
  void SetValues(VInt baseLength, const VInt2& center, VInt margin) {
    BaseLength = baseLength;
    Center = center;
    const VInt half = (baseLength >> 1) + margin;
    bounds = VRect(center, VInt2(half, half));
  }

  int BestFitChild(const VInt2& point) const { return (point.x > Center.x ? 1 : 0) + (point.y > Center.y ? 2 : 0); }

  /// The child that takes the whole rectangle, or nullptr.
  Node* ChildFor(const VRect& rect) const {
    Node* child = children[BestFitChild(rect.center())].get();
    return child->bounds.Encapsulates(rect) ? child : nullptr;
  }

  bool HasAnyObjects() const {
    return !objects.empty() ||
           (hasChildren && std::ranges::any_of(children, [](auto& child) { return child->HasAnyObjects(); }));
  }

  bool ShouldMerge() const {
    int count = objects.count();
    for (int i = 0; hasChildren && i < 4; ++i) {
      if (children[i]->hasChildren) return false;
      count += children[i]->objects.count();
    }
    return count < kMergeBelow;
  }

  auto Find(int64_t serialID) { return std::ranges::find(objects, serialID, &Entry::serialID); }

  template <class Take>
  void ForOverlapping(const VRect& rect, const Take& take) const {
    if (!bounds.Overlaps(rect)) return;
    for (const Entry& entry : objects) {
      if (entry.Bounds.Overlaps(rect) && entry.Obj) take(entry);
    }
    for (int i = 0; hasChildren && i < 4; ++i) children[i]->ForOverlapping(rect, take);
  }

  VRect bounds;
  List<Entry> objects;
  /// After a merge the children stay, empty, for the next split.
  bool hasChildren = false;
  std::array<std::unique_ptr<Node>, 4> children;
  /// Merges go up no farther than to a node that was the root once.
  Node* parent = nullptr;
  VInt2 Center;
  VInt BaseLength;
};

BoundsQuadTree::BoundsQuadTree(VInt initialWorldSize, const VInt2& initialWorldPos, VInt minNodeSize, VInt looseness)
    : initialSize(initialWorldSize),
      minSize(VInt::Min(minNodeSize, initialWorldSize)),
      looseness(looseness),
      initialCenter(initialWorldPos) {
  if (minSize <= 0) throw InvalidArgument("a quad tree needs a size");
  Clear();
}

BoundsQuadTree::~BoundsQuadTree() = default;

std::unique_ptr<BoundsQuadTree::Node> BoundsQuadTree::NewNode(VInt baseLength, const VInt2& center,
                                                              Node* parent) const {
  auto node = std::make_unique<Node>();
  node->SetValues(baseLength, center, looseness);
  node->parent = parent;
  return node;
}

void BoundsQuadTree::Clear() {
  rootNode = NewNode(initialSize, initialCenter, nullptr);
  obj2Node.clear();
  m_queryResultCache.clear();
}

VRect BoundsQuadTree::GetMaxBounds() const { return rootNode->bounds; }

// ---- Adding

void BoundsQuadTree::Add(BaseSceneActor* actor, const VRect& bounds) {
  Remove(actor);
  const VInt2 center = bounds.center();
  if (VInt::Abs(center.x) > kFarthestCenter || VInt::Abs(center.y) > kFarthestCenter) return;
  for (int attempt = 0; attempt < kMostGrowths; ++attempt) {
    if (rootNode->bounds.Encapsulates(bounds)) return SubAdd(*rootNode, {bounds, actor->m_SerialID, actor});
    Grow(center - rootNode->Center);
  }
}

void BoundsQuadTree::Grow(const VInt2& direction) {
  std::unique_ptr<Node> old = std::move(rootNode);
  const VInt length = old->BaseLength, half = length >> 1;
  rootNode = NewNode(length * 2, old->Center + VInt2(direction.x >= 0 ? half : -half, direction.y >= 0 ? half : -half),
                     nullptr);
  if (!old->HasAnyObjects()) return;
  Split(*rootNode);
  const int place = rootNode->BestFitChild(old->Center);
  rootNode->children[place] = std::move(old);
}

void BoundsQuadTree::Split(Node& node) {
  node.hasChildren = true;
  if (node.children[0]) return;
  for (int i = 0; i < 4; ++i)
    node.children[i] = NewNode(node.BaseLength >> 1, childCenter(node.Center, i, node.BaseLength >> 2), &node);
}

void BoundsQuadTree::SubAdd(Node& node, Entry entry) {
  if (!node.hasChildren && node.objects.count() >= NUM_OBJECTS_ALLOWED && node.BaseLength / 2 >= minSize) {
    Split(node);
    for (int i = node.objects.count() - 1; i >= 0; --i) {
      Node* child = node.ChildFor(node.objects[i].Bounds);
      if (!child) continue;
      SubAdd(*child, std::move(node.objects[i]));
      node.objects.removeAt(i);
    }
  }
  if (Node* child = node.hasChildren ? node.ChildFor(entry.Bounds) : nullptr) return SubAdd(*child, std::move(entry));
  obj2Node[entry.serialID] = &node;
  node.objects.add(std::move(entry));
}

void BoundsQuadTree::UpdateObj(BaseSceneActor* actor, const VRect& bound) {
  const auto known = obj2Node.find(actor->m_SerialID);
  if (known == obj2Node.end() || !known->second->bounds.Encapsulates(bound)) return Add(actor, bound);
  Entry& entry = *known->second->Find(actor->m_SerialID);
  entry.Bounds = bound;
  // A player who comes back has his old id.
  if (entry.Obj.get() != actor) entry.Obj = actor;
}

// ---- Removing

bool BoundsQuadTree::Remove(BaseSceneActor* actor) {
  const auto known = obj2Node.find(actor->m_SerialID);
  if (known == obj2Node.end()) return false;
  Node* node = known->second;
  obj2Node.erase(known);
  node->objects.erase(node->Find(actor->m_SerialID));
  for (; node; node = node->parent) {
    if (node->hasChildren && node->ShouldMerge()) Merge(*node);
  }
  Shrink();
  return true;
}

void BoundsQuadTree::Merge(Node& node) {
  node.hasChildren = false;
  for (const auto& child : node.children) {
    for (; !child->objects.empty(); child->objects.pop_back()) {
      obj2Node[child->objects.back().serialID] = &node;
      node.objects.add(std::move(child->objects.back()));
    }
  }
}

/// A root that has grown gives way to the one quarter that holds everybody.
void BoundsQuadTree::Shrink() {
  Node& root = *rootNode;
  if (root.BaseLength / 2 < initialSize) return;
  const VInt quarter = root.BaseLength >> 2, reach = quarter + looseness;
  std::optional<int> best;
  const auto isTheOne = [&](int child) { return std::exchange(best, child).value_or(child) == child; };
  for (const Entry& entry : root.objects) {
    const int child = root.BestFitChild(entry.Bounds.center());
    const VRect childBounds(childCenter(root.Center, child, quarter), VInt2(reach, reach));
    if (!isTheOne(child) || !childBounds.Encapsulates(entry.Bounds)) return;
  }
  for (int child = 0; root.hasChildren && child < 4; ++child) {
    if (root.children[child]->HasAnyObjects() && !isTheOne(child)) return;
  }
  if (!best) return;
  if (!root.children[0])
    return root.SetValues(root.BaseLength / 2, childCenter(root.Center, *best, quarter), looseness);

  std::unique_ptr<Node> heir = std::move(root.children[*best]);
  heir->parent = nullptr;
  for (Entry& entry : root.objects) SubAdd(*heir, std::move(entry));
  rootNode = std::move(heir);
}

// ---- Questions

const List<BaseSceneActor*>& BoundsQuadTree::QueryObjects(const VRect& rect) {
  m_queryResultCache.clear();
  rootNode->ForOverlapping(rect, [this](const Entry& entry) { m_queryResultCache.add(entry.Obj.get()); });
  return m_queryResultCache;
}

const List<BaseSceneActor*>& BoundsQuadTree::QueryObjects(const VInt3& pos, VInt radius) {
  return QueryObjects(VRect(pos.xz(), VInt2(radius, radius)));
}

bool BoundsQuadTree::IsColliding(const BaseSceneActor* actor, const VRect& rect) const {
  bool collides = false;
  rootNode->ForOverlapping(rect,
                           [&](const Entry& entry) { collides |= !actor || entry.serialID != actor->m_SerialID; });
  return collides;
}

}  // namespace brelm
