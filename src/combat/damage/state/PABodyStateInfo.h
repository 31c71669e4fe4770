#pragma once
#include "math/VInt.h"

namespace brelm {

class SceneActor;

enum class PABodyChangeState { Normal = 0, ReadyToCollapse = 1, Collapse = 2 };
enum class WeaknessState { None = 0, Wait = 1, Open = 2, End = 3, Broken = 4 };

/// How an actor's super armour stands, for the interface.
class PABodyStateInfo : public Object {
 public:
  PABodyChangeState m_state = PABodyChangeState::Normal;
  int m_curIndex = 0;
  VInt m_valuePercent;
  WeaknessState m_weaknessState = WeaknessState::None;
  VInt m_weaknessTime;
  LifePtr<SceneActor> m_selectActor;
};

}  // namespace brelm
