#pragma once
#include "Ground.h"
#include "actors/ActorType.h"
#include "actors/CampType.h"
#include "engine/math/Vector3.h"
#include "schema/enums/PvpCamp.h"

namespace brelm_resource {
struct ResDropItem;
struct ResNPC;
}  // namespace brelm_resource

namespace brelm {

class CreatureData;
class SceneActor;
class SceneTableData;
struct CardUFightTitleItem;
enum class ActorMachineType;
enum class PointType;

/// An extra part of a model's appearance, named by the scripts.
struct CreateCardModelHotFixParam {
  int id = 0;
  std::string resPath;
  /// The node of the model that carries it.
  std::string placeNode;
  std::string otherParams;
};

/// What an actor is made from. It keeps the record for life, and its place stands here while it has no display side.
struct CreateActorParam : Object {
  int64_t m_SerialID = 0;
  /// The model: a monster id, or that of a collection.
  uint32_t m_PrefabID = 0;
  ActorControllerType m_controllerType = ActorControllerType::NPC_CONTROLLER;
  ActorMachineType m_machineType{};
  PointType m_pointType{};
  /// The rotation in degrees.
  Vector3 m_position, m_rotation, m_scale = Vector3::one;
  /// Monster data for all but collections, which have none.
  Ptr<CreatureData> m_creatureData;
  /// A monster that is not shown is registered, but in no list of its type and in no view list.
  bool m_isShow = true;
  bool m_isRobot = false;
  List<CreateCardModelHotFixParam> m_otherParamsCsharpData;
};

struct CreateCardParam : CreateActorParam {
  /// Lets the scripts turn a card's free parameter text into combos, a super weapon and parts of its appearance.
  void CreateHotFixCreateModelParam(const std::string& param);

  // ---- Whose it is
  int64_t m_rid = 0;
  /// The local player's; an ally's.
  bool m_isTeamCard = false, m_isTeamMate = false;
  /// A prop of the map.
  bool m_isStationCard = false, m_isStatues = false;
  CampType m_campType = CampType::RedCamp;
  PvpCamp m_pvpCamp = PvpCamp::None;

  // ---- What it is; -1 stands for none
  int m_cardID = 0, m_c1skillID = 0;
  uint32_t m_roleID = 0;
  int m_suitID = -1, m_mountID = -1;
  List<int> m_mountGenes;
  int m_weaponBasicID = 0, m_weaponLevel = 0, m_weaponSkin = 0, m_superWeapon = 0;
  List<int> m_tacticsCombos1, m_equipmentCombosl;
  /// Loads its model at once, even where models stream in.
  bool m_IsCreateModelAtFirst = false;
  bool m_defaultStand = false;

  // ---- Over its head
  std::string m_name, m_guildName, m_guildBadge;
  int m_LV = 0, m_guildId = 0, m_positionID = 0, m_titleID = -1, m_emoji = 0, m_inviteRid = 0;
  Ptr<CardUFightTitleItem> m_ufightTitle;
  bool m_isNeedHpBar = true;
};

/// Also for drops.
struct CreateMonsterParam : CreateActorParam {
  int64_t m_uid = 0;
  CampType m_campType = CampType::RedCamp;
  /// Its model may come late and be dropped again.
  bool m_AsyncLoading = false;
  bool m_isSupportNetWork = false, m_IsAuthorizedActor = true;
  bool m_isIgnoreDamage = false, m_isIngoreHard = false;
  /// Who produced it.
  LifePtr<SceneActor> m_parent;

  /// Of townsfolk.
  Ptr<brelm_resource::ResNPC> m_npc;
  Ptr<SceneTableData> m_sceneData;
  Vector3 m_boxSize;
  bool m_willChat = false, m_isEnterChatMonster = false;
  List<int> m_chatTriggerTypes;

  /// Of drops.
  List<Ptr<brelm_resource::ResDropItem>> m_dropItem;
  int m_dropFromID = 0;
};

/// The two monster types that become effect actors.
enum class EffectActorType { None = 0, Stone = 33, Wind = 34 };

struct CreateEffectParam : CreateActorParam {
  EffectActorType m_effectType = EffectActorType::None;
};

enum class CollectionType { None, GuidePosition, GuildeBossBuff, Battle3V3, WorldBossBox };

struct CreateCollectionParam : CreateActorParam {
  std::string m_name;
  bool m_AsyncLoading = false, m_isPvp = false;
  CollectionType m_collectionType = CollectionType::None;
};

}  // namespace brelm
