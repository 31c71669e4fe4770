#pragma once
#include "Ground.h"

namespace brelm {

/// What one card of one player has done in the battle. Health is in whole points, times in milliseconds, damage
/// coefficients in ten-thousandths.
struct CPlayerCardFightData {
  /// Names a card of any player; card ids stay below 10000.
  static constexpr int64_t kCardsPerPlayer = 10000;
  static constexpr int64_t PairKey(int64_t rid, int cardID) {
    return static_cast<int64_t>(static_cast<uint64_t>(rid) * kCardsPerPlayer + static_cast<uint64_t>(cardID));
  }

  /// All kills, and those of other players' cards.
  int m_killCount = 0, m_killCardCount = 0;
  int m_deathCount = 0, m_rageAdd = 0, m_blockSucCount = 0;
  /// Cards killed without dying or leaving the field.
  int m_maxMultiKill = 0, m_curMultiKill = 0;
  int m_damageAssistKill = 0, m_buffAssistKill = 0;
  int64_t m_damageCoef = 0, m_getDamageCoef = 0;
  int64_t m_healing = 0, m_trueDamage = 0, m_getTrueDamage = 0;
  int64_t m_fightTime = 0, m_inDamageTime = 0, m_effectiveSkillTime = 0;
  /// By the skill's begin id.
  OrderedMap<int, int> m_castSkillCount;
  /// Health taken from, and given to, the cards of players, by their pair keys.
  OrderedMap<int64_t, int64_t> m_attackPlayerDamage, m_playerHealValue1;
};

/// The same for all cards of a player.
struct CPlayerFightData {
  bool m_needSendDamageEvent = false;
  int m_totalKillCardCount = 0, m_totalKillCount = 0;
  int m_totalDamageAssistKillCount = 0, m_totalBuffAssistKillCount = 0;
  int m_totalDeathCount = 0, m_destroyBuildingCount = 0, m_collectCount = 0;
  int64_t m_totalDamageCoef = 0, m_totalGetDamageCoef = 0;
  int64_t m_totalHealing = 0, m_totalTrueDamage = 0, m_totalGetTrueDamage = 0;
  OrderedMap<int, CPlayerCardFightData> m_cardFightData;
  OrderedMap<int, int> m_destroyBuildingData;
};

/// How often a skill was cast.
struct SkillReportData : Object {
  int m_beginID = 0, m_count = 0;
};

}  // namespace brelm
