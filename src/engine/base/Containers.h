#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/OrderedLinks.h"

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

/// The elements of a list for a loop whose body may change that list: `for (const auto& actor : walk(actors))`.
///
/// The count is read once and the elements by index, so what is appended meanwhile waits for the next walk, and after
/// a removal the walk ends with the list. Each element is a copy: what it refers to is held while the body runs.
template <class T>
class ListWalk {
 public:
  struct End {};
  explicit ListWalk(const std::vector<T>& list) : list_(&list), count_(list.size()) {}
  ListWalk begin() const { return *this; }
  End end() const { return {}; }
  bool operator==(End) const { return index_ >= count_ || index_ >= list_->size(); }
  T operator*() const { return (*list_)[index_]; }
  void operator++() { ++index_; }

 private:
  const std::vector<T>* list_;
  size_t index_ = 0, count_;
};
template <class T>
ListWalk<T> walk(const std::vector<T>& list) {
  return ListWalk<T>(list);
}
/// It would be gone before the loop begins, and nobody can change it anyway.
template <class T>
void walk(std::vector<T>&& list) = delete;

/// Common ground of OrderedMap and OrderedSet: entries in the order in which they came, found by hash.
///
/// It may change while it is walked: entries removed meanwhile are skipped, new ones are reached. References to
/// values stay good until their entry is removed and no walk is under way.
template <class Key, class Entry, class KeyOf, class Hash, class Equal>
class OrderedTable : public OrderedLinks {
  struct Node final : Link {
    template <class... A>
    explicit Node(A&&... args) : entry(std::forward<A>(args)...) {}
    Entry entry;
  };

 public:
  template <class Value>
  class Walk : public Place {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = Value*;
    using reference = Value&;

    using Place::Place;
    reference operator*() const { return static_cast<Node*>(link_)->entry; }
    pointer operator->() const { return &**this; }
    Walk& operator++() { return advance(), *this; }
    Walk operator++(int) {
      Walk before = *this;
      advance();
      return before;
    }
  };
  using iterator = Walk<Entry>;
  using const_iterator = Walk<const Entry>;

  OrderedTable() = default;
  OrderedTable(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) {
      if (!contains(KeyOf()(entry))) append(entry);
    }
  }
  OrderedTable(const OrderedTable& other) : OrderedLinks() {
    for (const Entry& entry : other) append(entry);
  }
  OrderedTable(OrderedTable&& other) noexcept { take(other); }
  OrderedTable& operator=(OrderedTable other) noexcept {
    take(other);
    return *this;
  }

  bool contains(const Key& key) const { return nodeOf(key); }

  iterator begin() { return {this, first()}; }
  iterator end() { return {this, nullptr}; }
  const_iterator begin() const { return {this, first()}; }
  const_iterator end() const { return {this, nullptr}; }
  iterator find(const Key& key) { return {this, nodeOf(key)}; }
  const_iterator find(const Key& key) const { return {this, nodeOf(key)}; }

  /// Tells whether there was such an entry.
  bool remove(const Key& key) { return drop(nodeOf(key)); }

 protected:
  Node* nodeOf(const Key& key) const {
    const size_t hash = Hash()(key);
    for (Link* link = bucketOf(hash); link; link = link->sameBucket) {
      if (link->hash == hash && Equal()(key, KeyOf()(static_cast<Node*>(link)->entry))) return static_cast<Node*>(link);
    }
    return nullptr;
  }
  template <class... A>
  Node* append(A&&... args) {
    Node* node = new Node(std::forward<A>(args)...);
    adopt(node, Hash()(KeyOf()(node->entry)));
    return node;
  }

 private:
  void take(OrderedTable& other) noexcept {
    if (trySwap(other)) return;
    // Whoever walks through one of the tables stands on a node of it: nodes stay, and entries move alone.
    clear();
    for (Entry& entry : other) append(std::move(entry));
    other.clear();
  }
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
