#pragma once
#include "records/Record.h"

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

/// The buffs that an actor refuses, by id, type or kind. Counted, so that each source lets go for itself.
class BuffImmunity {
 public:
  void AddImmuneBuffId(int id) { ++m_immuneBuffIdList[id]; }
  void AddImmuneBuffType(int type) { ++m_immuneBuffTypeList[type]; }
  void AddImmuneBuffKind(int kind) { ++m_immuneBuffKindList[kind]; }
  /// What was never added stays as it is.
  void RemoveImmuneBuffId(int id) { RemoveImmune(m_immuneBuffIdList, id); }
  void RemoveImmuneBuffType(int type) { RemoveImmune(m_immuneBuffTypeList, type); }
  void RemoveImmuneBuffKind(int kind) { RemoveImmune(m_immuneBuffKindList, kind); }

  bool CheckImmune(const ResBuff& row) const;

 protected:
  void ClearImmunity() { *this = {}; }

 private:
  using Counts = OrderedMap<int, int>;
  static void RemoveImmune(Counts& counts, int key);

  Counts m_immuneBuffIdList, m_immuneBuffTypeList, m_immuneBuffKindList;
};

}  // namespace brelm
