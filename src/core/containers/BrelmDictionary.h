#pragma once
#include "core/containers/SlotMap.h"

namespace brelm {

/// A small map whose entries are also reached by position, in the order in which their keys came or were sorted.
/// Positions are searched one by one: it is made for a few dozen entries.
template <class TKey, class TValue>
class BrelmDictionary {
 public:
  using Entries = SlotMap<TKey, TValue>;
  using CallBack = Delegate<void(const TKey&, const TValue&)>;

  /// `addCB` hears of each new key, `removeCB` of each entry that has gone; either may be none.
  explicit BrelmDictionary(CallBack addCB = nullptr, CallBack removeCB = nullptr)
      : m_addCB(std::move(addCB)), m_removeCB(std::move(removeCB)) {}
  /// Works on the given map itself, not on a copy.
  explicit BrelmDictionary(const Ptr<Entries>& dictionary) : m_dict(dictionary) {
    for (const auto& entry : *m_dict) m_keys.add(entry.first);
  }

  BrelmDictionary(const BrelmDictionary&) = delete;
  BrelmDictionary& operator=(const BrelmDictionary&) = delete;

  int Count() const { return m_dict->Count(); }
  /// Throws KeyMissing.
  TValue& operator[](const TKey& key) const { return m_dict->At(key); }
  /// For keys that are there already: a new one would get no position. New keys come with `Add`.
  void SetItem(const TKey& key, TValue value) { m_dict->Set(key, std::move(value)); }

  /// A key that is there keeps its position and gets the new value.
  void Add(const TKey& key, TValue value) {
    if (ContainsKey(key)) return SetItem(key, std::move(value));
    m_dict->Add(key, value);
    m_keys.add(key);
    if (m_addCB) m_addCB(key, value);
  }
  void Add(Entries& dictionary) {
    List<TKey> keys;
    for (const auto& entry : dictionary) keys.add(entry.first);
    for (const TKey& key : keys) Add(key, dictionary.At(key));
  }

  void Remove(const TKey& key) {
    const int index = m_keys.indexOf(key);
    if (index >= 0) RemoveAt(index);
  }
  /// Throws IndexOutOfRange.
  void RemoveAt(int index) {
    const TKey key = m_keys[index];
    const TValue value = m_dict->At(key);
    m_dict->Remove(key);
    m_keys.removeAt(index);
    if (m_removeCB) m_removeCB(key, value);
  }
  void Clear() {
    if (m_removeCB) {
      for (int i = 0; i < m_keys.count(); ++i) m_removeCB(m_keys[i], m_dict->At(m_keys[i]));
    }
    m_dict->Clear();
    m_keys.clear();
  }

  bool ContainsKey(const TKey& key) const { return m_keys.contains(key); }
  bool ContainsValue(const TValue& value) const {
    for (const auto& entry : *m_dict) {
      if (std::equal_to<TValue>()(entry.second, value)) return true;
    }
    return false;
  }

  /// The key type's default outside the positions there are.
  TKey GetKey(int index) const { return index >= 0 && index < m_keys.count() ? m_keys[index] : TKey(); }
  TValue& GetValue(int index) const { return m_dict->At(GetKey(index)); }
  /// 0 also for a key that is not there.
  int GetKeyIndex(const TKey& key) const { return std::max(m_keys.indexOf(key), 0); }

  /// The value becomes the type's default when the key is not there.
  bool TryGetValue(const TKey& key, TValue& value) const {
    const bool isFound = ContainsKey(key);
    value = isFound ? m_dict->At(key) : TValue();
    return isFound;
  }
  /// The same by position. The default key (0 or none) counts as not there.
  bool TryGetValueAt(int index, TValue& value) const {
    const TKey key = GetKey(index);
    const bool isFound = !std::equal_to<TKey>()(key, TKey());
    value = isFound ? m_dict->At(key) : TValue();
    return isFound;
  }

  /// Empties the other dictionary and fills it in this one's order; the callbacks of the other one hear of it.
  void CopyTo(BrelmDictionary& toDict) const {
    toDict.Clear();
    for (const TKey& key : m_keys) toDict.Add(key, m_dict->At(key));
  }
  /// The same into a new dictionary when there is none yet.
  void CopyTo(std::unique_ptr<BrelmDictionary>& toDict) const {
    if (!toDict) toDict = std::make_unique<BrelmDictionary>();
    CopyTo(*toDict);
  }

  /// Sorts the positions by their values: `cmp(a, b)` is below 0 when a comes first. Equal values keep their order.
  template <class Compare>
  void SortByValue(Compare cmp) {
    m_keys.sort([&](const TKey& a, const TKey& b) { return cmp(m_dict->At(a), m_dict->At(b)) < 0; });
  }

  /// The entries in the map's own order, not in that of the positions; `begin` and `end` walk in the same order.
  List<std::pair<TKey, TValue>> ToList() const {
    List<std::pair<TKey, TValue>> list;
    for (const auto& entry : *m_dict) list.add(entry);
    return list;
  }
  auto begin() const { return m_dict->begin(); }
  auto end() const { return m_dict->end(); }

  const Ptr<Entries>& Dict() const { return m_dict; }
  const List<TKey>& Keys() const { return m_keys; }

 private:
  CallBack m_addCB, m_removeCB;
  Ptr<Entries> m_dict = make<Entries>();
  List<TKey> m_keys;
};

}  // namespace brelm
