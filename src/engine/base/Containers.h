#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <unordered_set>
#include <utility>
#include <vector>

namespace engine {

[[noreturn]] void throwIndexOutOfRange(int64_t index, size_t size);
[[noreturn]] void throwKeyMissing();

/// Sorts so that equal elements keep their order, and survives a comparison that contradicts itself (it then leaves
/// some order, but reads nothing outside the range, which std::stable_sort does not promise).
template <class Iterator, class Less>
void stableSort(Iterator first, Iterator last, Less less) {
  const auto count = last - first;
  if (count <= 16) {
    for (Iterator next = first; next != last; ++next)
      std::rotate(std::upper_bound(first, next, *next, less), next, next + 1);
    return;
  }
  const Iterator middle = first + count / 2;
  stableSort(first, middle, less);
  stableSort(middle, last, less);
  if (!less(*middle, *(middle - 1))) return;
  std::inplace_merge(first, middle, last, less);
}

/// A growable list whose index is checked: a foreign one throws IndexOutOfRange.
template <class T>
class List : public std::vector<T> {
  using Base = std::vector<T>;

 public:
  using Base::Base;
  List() = default;
  List(std::initializer_list<T> values) : Base(values) {}
  explicit List(Base values) : Base(std::move(values)) {}

  int count() const noexcept { return static_cast<int>(this->size()); }

  decltype(auto) operator[](int64_t index) { return Base::operator[](check(index)); }
  decltype(auto) operator[](int64_t index) const { return Base::operator[](check(index)); }

  void add(T value) { this->push_back(std::move(value)); }
  void addRange(const Base& values) { Base::insert(this->end(), values.begin(), values.end()); }
  void insertAt(int64_t index, T value) {
    if (index != count()) check(index);
    Base::insert(this->begin() + index, std::move(value));
  }
  void removeAt(int64_t index) { this->erase(this->begin() + check(index)); }
  /// Removes the first element equal to the value; tells whether there was one.
  bool remove(const T& value) {
    const int index = indexOf(value);
    if (index >= 0) this->erase(this->begin() + index);
    return index >= 0;
  }
  template <class Test>
  int removeIf(Test test) {
    return static_cast<int>(std::erase_if(static_cast<Base&>(*this), test));
  }
  /// -1 when no element is equal to the value.
  int indexOf(const T& value) const {
    const auto found =
        std::find_if(this->begin(), this->end(), [&](const T& one) { return std::equal_to<T>()(one, value); });
    return found == this->end() ? -1 : static_cast<int>(found - this->begin());
  }
  bool contains(const T& value) const { return indexOf(value) >= 0; }

  template <class Less = std::less<T>>
  void sort(Less less = Less()) {
    stableSort(this->begin(), this->end(), less);
  }

 private:
  size_t check(int64_t index) const {
    if (static_cast<uint64_t>(index) >= this->size()) [[unlikely]]
      throwIndexOutOfRange(index, this->size());
    return static_cast<size_t>(index);
  }
};

/// Common ground of OrderedMap and OrderedSet: entries in the order in which they came, found by hash.
///
/// It may change while it is walked: entries removed meanwhile are skipped, new ones are reached. References to
/// values stay good until their entry is removed and no walk is under way.
template <class Key, class Entry, class KeyOf, class Hash, class Equal>
class OrderedTable {
  struct Node {
    template <class... A>
    explicit Node(A&&... args) : entry(std::forward<A>(args)...) {}
    Entry entry;
    Node* previous = nullptr;
    Node* next = nullptr;
    bool removed = false;
  };
  struct NodeHash {
    using is_transparent = void;
    size_t operator()(const Node* node) const { return Hash()(KeyOf()(node->entry)); }
    size_t operator()(const Key& key) const { return Hash()(key); }
  };
  struct NodeEqual {
    using is_transparent = void;
    bool operator()(const Node* a, const Node* b) const { return a == b; }
    bool operator()(const Key& key, const Node* node) const { return Equal()(key, KeyOf()(node->entry)); }
    bool operator()(const Node* node, const Key& key) const { return Equal()(key, KeyOf()(node->entry)); }
  };

 public:
  template <class Value>
  class Walk {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = Value*;
    using reference = Value&;

    Walk() = default;
    Walk(const OrderedTable* table, Node* node) : table_(table), node_(node) { ++table_->walks_; }
    Walk(const Walk& other) : table_(other.table_), node_(other.node_) {
      if (table_) ++table_->walks_;
    }
    Walk& operator=(Walk other) noexcept {
      std::swap(table_, other.table_);
      std::swap(node_, other.node_);
      return *this;
    }
    ~Walk() {
      if (table_) table_->endWalk();
    }

    reference operator*() const { return node_->entry; }
    pointer operator->() const { return &node_->entry; }
    Walk& operator++() {
      node_ = skipRemoved(node_->next);
      return *this;
    }
    Walk operator++(int) {
      Walk before = *this;
      ++*this;
      return before;
    }
    /// A walk stands at the end until something is added: asking again then goes on.
    friend bool operator==(const Walk& a, const Walk& b) { return a.node_ == b.node_; }

   private:
    friend class OrderedTable;
    const OrderedTable* table_ = nullptr;
    Node* node_ = nullptr;
  };
  using iterator = Walk<Entry>;
  using const_iterator = Walk<const Entry>;

  OrderedTable() = default;
  OrderedTable(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) {
      if (!contains(KeyOf()(entry))) append(entry);
    }
  }
  OrderedTable(const OrderedTable& other) {
    for (const Entry& entry : other) append(entry);
  }
  OrderedTable(OrderedTable&& other) noexcept { take(other); }
  OrderedTable& operator=(OrderedTable other) noexcept {
    take(other);
    return *this;
  }
  ~OrderedTable() {
    for (Node* node = first_; node;) delete std::exchange(node, node->next);
  }

  int count() const noexcept { return static_cast<int>(index_.size()); }
  size_t size() const noexcept { return index_.size(); }
  bool empty() const noexcept { return index_.empty(); }
  bool contains(const Key& key) const { return index_.find(key) != index_.end(); }

  iterator begin() { return {this, skipRemoved(first_)}; }
  iterator end() { return {this, nullptr}; }
  const_iterator begin() const { return {this, skipRemoved(first_)}; }
  const_iterator end() const { return {this, nullptr}; }
  iterator find(const Key& key) { return {this, nodeOf(key)}; }
  const_iterator find(const Key& key) const { return {this, nodeOf(key)}; }

  /// Tells whether there was such an entry.
  bool remove(const Key& key) {
    const auto found = index_.find(key);
    if (found == index_.end()) return false;
    Node* node = *found;
    index_.erase(found);
    discard(node);
    return true;
  }
  void clear() {
    index_.clear();
    for (Node* node = first_; node;) discard(std::exchange(node, node->next));
  }

 protected:
  Node* nodeOf(const Key& key) const {
    const auto found = index_.find(key);
    return found == index_.end() ? nullptr : *found;
  }
  template <class... A>
  Node* append(A&&... args) {
    auto node = std::make_unique<Node>(std::forward<A>(args)...);
    const auto [place, isNew] = index_.insert(node.get());
    (void)isNew;
    node->previous = last_;
    (last_ ? last_->next : first_) = node.get();
    return last_ = node.release();
  }

 private:
  static Node* skipRemoved(Node* node) {
    while (node && node->removed) node = node->next;
    return node;
  }
  void discard(Node* node) {
    if (walks_ > 0) {
      if (!std::exchange(node->removed, true)) ++removed_;
    } else {
      unlink(node);
    }
  }
  void unlink(Node* node) {
    (node->previous ? node->previous->next : first_) = node->next;
    (node->next ? node->next->previous : last_) = node->previous;
    delete node;
  }
  void endWalk() const {
    if (--walks_ > 0 || removed_ == 0) return;
    auto* self = const_cast<OrderedTable*>(this);
    self->removed_ = 0;
    for (Node* node = first_; node;) {
      Node* next = node->next;
      if (node->removed) self->unlink(node);
      node = next;
    }
  }
  void take(OrderedTable& other) noexcept {
    if (walks_ == 0 && other.walks_ == 0) return swap(other);
    // Whoever walks through one of the tables stands on a node of it: nodes stay, and entries move alone.
    clear();
    for (Node* node = other.first_; node; node = node->next) {
      if (!node->removed) append(std::move(node->entry));
    }
    other.clear();
  }
  void swap(OrderedTable& other) noexcept {
    index_.swap(other.index_);
    std::swap(first_, other.first_);
    std::swap(last_, other.last_);
    std::swap(removed_, other.removed_);
  }

  std::unordered_set<Node*, NodeHash, NodeEqual> index_;
  Node* first_ = nullptr;
  Node* last_ = nullptr;
  mutable int walks_ = 0;
  int removed_ = 0;
};

namespace detail {
struct FirstOf {
  template <class Pair>
  const auto& operator()(const Pair& pair) const {
    return pair.first;
  }
};
struct Itself {
  template <class T>
  const T& operator()(const T& value) const {
    return value;
  }
};
}  // namespace detail

/// A map that is walked in the order in which its keys came. A key removed and added again goes to the end.
template <class Key, class Value, class Hash = std::hash<Key>, class Equal = std::equal_to<Key>>
class OrderedMap : public OrderedTable<Key, std::pair<const Key, Value>, detail::FirstOf, Hash, Equal> {
  using Base = OrderedTable<Key, std::pair<const Key, Value>, detail::FirstOf, Hash, Equal>;

 public:
  using Base::Base;

  /// The value of the key, made new when there is none.
  Value& operator[](const Key& key) {
    auto* node = this->nodeOf(key);
    if (!node) node = this->append(std::piecewise_construct, std::forward_as_tuple(key), std::forward_as_tuple());
    return node->entry.second;
  }
  /// Throws KeyMissing.
  Value& at(const Key& key) {
    if (auto* node = this->nodeOf(key)) return node->entry.second;
    throwKeyMissing();
  }
  const Value& at(const Key& key) const { return const_cast<OrderedMap*>(this)->at(key); }
  /// The value of the key, or nullptr.
  Value* get(const Key& key) {
    auto* node = this->nodeOf(key);
    return node ? &node->entry.second : nullptr;
  }
  const Value* get(const Key& key) const { return const_cast<OrderedMap*>(this)->get(key); }
  /// The value of the key, or the other value.
  Value valueOr(const Key& key, Value other) const {
    const Value* found = get(key);
    return found ? *found : other;
  }
  /// Adds the key only when it is not there yet; tells whether it was added.
  bool add(const Key& key, Value value) {
    if (this->contains(key)) return false;
    this->append(key, std::move(value));
    return true;
  }
};

/// A set that is walked in the order in which its elements came.
template <class Key, class Hash = std::hash<Key>, class Equal = std::equal_to<Key>>
class OrderedSet : public OrderedTable<Key, const Key, detail::Itself, Hash, Equal> {
  using Base = OrderedTable<Key, const Key, detail::Itself, Hash, Equal>;

 public:
  using Base::Base;

  /// Tells whether the element is new.
  bool add(const Key& key) {
    if (this->contains(key)) return false;
    this->append(key);
    return true;
  }
};

}  // namespace engine
