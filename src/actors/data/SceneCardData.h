#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

struct ActivityViewNotify;
struct BuffItem;
struct CardUFightTitleItem;
struct FightAttr;
struct RoleInfoSimpleItem;
enum class PointType;

/// A player who is seen in a shared scene.
struct SceneObjectData : Object {
  /// The role.
  int64_t m_ID = 0;
  std::string m_name, m_model;
  int m_LV = 0, m_country = 0;
  Vector3 m_pos;
};

/// The same with the card that the player shows.
struct SceneCardData : SceneObjectData {
  /// What is shown for a player whose card the tables don't know.
  static constexpr int kDefaultMonsterID = 101;

  SceneCardData() = default;
  SceneCardData(const ActivityViewNotify& viewEnterNotify, const RoleInfoSimpleItem& simpleInfo);

  /// 0 for a weapon without a row.
  int m_weaponSet() const;

  // ---- The card
  int m_id = 0, m_monsterID = 0, m_roleID = 0;
  int m_level = 0, m_adv = 0, m_star = 0, m_suitID = 0;
  int m_weapon = 0, m_weaponBasic = 0, m_weaponLevel = 0, m_weaponSkin = 0, m_superWeapon = 0;
  int m_mountID = 0;
  List<int> m_rideMountGenes, m_passiveSkills;
  List<Ptr<FightAttr>> m_attrs, m_overallAttrs;
  List<Ptr<BuffItem>> m_birthBuffs;
  std::string m_otherParams;

  // ---- How it stands there
  Vector3 m_rotation;
  PointType m_pointType{};
  int m_camp = 0;
  bool m_IsCreateModelAtFirst = false, m_defaulStand = false;

  // ---- Over its head
  std::string m_guildName, m_guildBadge;
  int m_guildID = 0, m_positionID = 0, m_titleID = 0, m_emoji = 0;
  Ptr<CardUFightTitleItem> m_ufightTitle;
  bool m_needHpBar = true;
};

}  // namespace brelm
