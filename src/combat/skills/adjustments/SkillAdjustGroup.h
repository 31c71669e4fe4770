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

  /// A row that has bad luck, or does not fit the group, is left out. Luck draws from the battle's generator.
  bool AddAdjust(const Ptr<Row>& row, int cnt, int formulaValue);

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
  bool Admits(const Row& row) const;

  // An item has only the operations that make sense for it.
  template <class Item>
  void Fold(Item& item, const Item& stack, int n) const {
    using enum SkillAdjustGroupPolicy;
    if constexpr (requires { item.GroupAddAdjust(stack, n); }) {
      if (GroupPolicy == Add) item.GroupAddAdjust(stack, n);
    }
    if constexpr (requires { item.GroupMultiplyAdjust(stack, n); }) {
      if (GroupPolicy == Mulitply) item.GroupMultiplyAdjust(stack, n);
    }
    if constexpr (requires { item.GroupExtendAdjust(stack); }) {
      for (int i = 0; i < n && GroupPolicy == Extend; ++i) item.GroupExtendAdjust(stack);
    }
  }

  template <class Item, class Target>
  void Write(const Item& item, Target& target) const {
    using enum SkillAdjustPolicy;
    if constexpr (requires { item.AddDamageAdjust(target); }) {
      if (Policy == Add) item.AddDamageAdjust(target);
    }
    if constexpr (requires { item.MultiplyDamageAdjust(target); }) {
      if (Policy == Mulitply) item.MultiplyDamageAdjust(target);
    }
    if constexpr (requires { item.ReplaceDamageAdjust(target); }) {
      if (Policy == Replace) item.ReplaceDamageAdjust(target);
    }
    if constexpr (requires { item.ExtendDamageAdjust(target); }) {
      if (Policy == Extend) item.ExtendDamageAdjust(target);
    }
  }
};

template <class T>
void AppendAll(List<T>& list, const List<T>& more) {
  list.insert(list.end(), more.begin(), more.end());
}

}  // namespace brelm
