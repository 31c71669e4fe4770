#pragma once
#include "Ground.h"

namespace brelm {

class CardActor;

/// Comes with `OnPlayerKillPlayer`.
struct PlayerKillInfo : Object {
  LifePtr<CardActor> m_killerActor, m_deadActor;
  /// The others who hit the dead card shortly before.
  List<LifePtr<CardActor>> m_damageAssistActor;
  /// The sources of the killer's buffs, once for each buff.
  List<LifePtr<CardActor>> m_buffAssistActor;
};

/// Comes with the events that tell of a killed monster.
struct PlayerKillMonsterInfo : Object {
  /// Also when it drives a vehicle.
  bool m_killerIsHero = false;
  int m_killerCardID = 0, m_casterCardID = 0;
  int m_killerWeapon = 0, m_killerMonsterID = 0;
  int m_killSkill = 0;
  // Of the dead monster.
  int m_quality = 0, m_ID = 0;
  std::string m_name;
};

}  // namespace brelm
