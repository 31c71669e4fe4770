#pragma once
#include "Ground.h"
#include "combat/skills/adjustments/AdjustRules.h"

namespace brelm {

/// Rows of adjustments that count together, and are written into their target by one policy.
template <class Row>
struct SkillAdjustGroup {
  /// A row as a card has it. One that concerns a skill for two reasons comes twice.
  struct Member {
    Ptr<Row> row;
    int stacks, formulaValue;
  };

  /// Each row that has something for this kind of item makes one, folds its further stacks into it, and writes it.
  template <class Item, class Target>
  void Apply(Target& target) const {
    OrderedMap<int, Item> items;
    for (const auto& [row, stacks, formulaValue] : members) {
      if (!Item::IsCfgValid(*row)) continue;
      const bool isFirst = items.add(row->ID, Item(*row, formulaValue));
      if (const int more = stacks - isFirst; more > 0) Fold(items.at(row->ID), Item(*row, formulaValue), more);
    }
    for (const auto& [id, item] : items) Write(item, target);
  }

  int ID;
  SkillAdjustPolicy Policy;
  SkillAdjustGroupPolicy GroupPolicy;
  int m_lastAdjustID, m_currentPriority = -1;
  List<Member> members = {};

 private:
  // An item has only the operations that make sense for it.
  template <class Item>
  void Fold(Item& item, const Item& stack, int n) const {
    using enum SkillAdjustGroupPolicy;
    if constexpr (requires { item.GroupAdd(stack, n); }) {
      if (GroupPolicy == Add) item.GroupAdd(stack, n);
    }
    if constexpr (requires { item.GroupMultiply(stack, n); }) {
      if (GroupPolicy == Mulitply) item.GroupMultiply(stack, n);
    }
    if constexpr (requires { item.GroupExtend(stack); }) {
      for (int i = 0; i < n && GroupPolicy == Extend; ++i) item.GroupExtend(stack);
    }
  }

  template <class Item, class Target>
  void Write(const Item& item, Target& target) const {
    using enum SkillAdjustPolicy;
    if constexpr (requires { item.Add(target); }) {
      if (Policy == Add) item.Add(target);
    }
    if constexpr (requires { item.Multiply(target); }) {
      if (Policy == Mulitply) item.Multiply(target);
    }
    if constexpr (requires { item.Replace(target); }) {
      if (Policy == Replace) item.Replace(target);
    }
    if constexpr (requires { item.Extend(target); }) {
      if (Policy == Extend) item.Extend(target);
    }
  }
};

template <class T>
void AppendAll(List<T>& list, const List<T>& more) {
  list.insert(list.end(), more.begin(), more.end());
}

}  // namespace brelm
