#pragma once
#include <deque>
#include <optional>
#include <unordered_map>

#include "Ground.h"

namespace brelm {

/// A hash map with an order that rules have come to rely on: it is walked slot by slot, and a new entry takes the slot
/// that was vacated last, or the first one never used.
template <class TKey, class TValue>
class SlotMap : public Object {
 public:
  using Entry = std::pair<const TKey, TValue>;

  /// Throws InvalidArgument when the key is there already.
  void Add(const TKey& key, TValue value) {
    if (m_places.count(key)) throw InvalidArgument("The map has this key already");
    size_t place = m_slots.size();
    if (m_vacant.empty()) {
      m_slots.emplace_back();
    } else {
      place = m_vacant.back();
      m_vacant.pop_back();
    }
    m_slots[place].emplace(key, std::move(value));
    m_places.emplace(key, place);
  }
  /// Adds the key or replaces its value.
  void Set(const TKey& key, TValue value) {
    if (TValue* present = Get(key)) {
      *present = std::move(value);
    } else {
      Add(key, std::move(value));
    }
  }
  /// The value of the key, or nullptr.
  TValue* Get(const TKey& key) {
    const auto found = m_places.find(key);
    return found == m_places.end() ? nullptr : &m_slots[found->second]->second;
  }
  const TValue* Get(const TKey& key) const { return const_cast<SlotMap*>(this)->Get(key); }
  /// Throws KeyMissing.
  TValue& At(const TKey& key) {
    if (TValue* present = Get(key)) return *present;
    throwKeyMissing();
  }
  bool Remove(const TKey& key) {
    const auto found = m_places.find(key);
    if (found == m_places.end()) return false;
    const size_t place = found->second;
    m_places.erase(found);
    m_slots[place].reset();
    m_vacant.push_back(place);
    return true;
  }
  void Clear() {
    m_places.clear();
    m_slots.clear();
    m_vacant.clear();
  }
  int Count() const { return static_cast<int>(m_places.size()); }

  /// Walks the entries by slot; entries may come and go meanwhile.
  class Walk {
   public:
    Walk(SlotMap* map, size_t place) : m_map(map), m_place(place) { SkipVacant(); }
    Entry& operator*() const { return *m_map->m_slots[m_place]; }
    Entry* operator->() const { return &**this; }
    Walk& operator++() {
      ++m_place;
      SkipVacant();
      return *this;
    }
    /// A walk ends behind the last slot that there is by then.
    friend bool operator==(const Walk& a, const Walk& b) { return a.IsAtEnd() ? b.IsAtEnd() : a.m_place == b.m_place; }

   private:
    bool IsAtEnd() const { return m_place >= m_map->m_slots.size(); }
    void SkipVacant() {
      while (!IsAtEnd() && !m_map->m_slots[m_place]) ++m_place;
    }
    SlotMap* m_map;
    size_t m_place;
  };
  Walk begin() { return {this, 0}; }
  Walk end() { return {this, SIZE_MAX}; }

 private:
  std::deque<std::optional<Entry>> m_slots;
  std::vector<size_t> m_vacant;
  std::unordered_map<TKey, size_t, std::hash<TKey>, std::equal_to<TKey>> m_places;
};

}  // namespace brelm
