#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SceneActor;

// What a client wants to happen, on its way to `LockStepNetMsgLogic::SendClientAction`.

struct LockStepData {
  virtual ~LockStepData() = default;
  /// Whom the action is about; what kind of id it is depends on the action.
  int64_t m_mid = 0;
};

struct LockStepMonsterData : LockStepData {};

/// Three shapes: a report (facing, position, moving or not), a turn (facing, position, not moving), and a stop.
struct LockStepMoveDirData : LockStepData {
  LockStepMoveDirData(const Vector3& direction, const Vector3& position, bool isMove)
      : m_vecMoveDir(direction), m_offset(position), m_isMove(isMove) {}
  /// No direction, no position, and yet "moving": so the others know it.
  static LockStepMoveDirData Stop() { return {Vector3::zero, Vector3::zero, true}; }

  Vector3 m_vecMoveDir, m_offset;
  bool m_isMove;
};

struct LockStepSkillData : LockStepData {
  std::string m_strSkillKey;
  /// Unique ids of targets.
  List<int64_t> m_data;
};

struct LockStepRollUpData : LockStepData {
  Vector3 m_VecMoveDir;
};

/// `m_mid` is the unique id of a monster, or the role id of the player whose card has died.
struct LockStepMonsterDeadData : LockStepMonsterData {
  /// -1 for nobody.
  int64_t m_killerUid = 0;
  int m_cardID = 0;
};

struct LockStepPlayerRevive : LockStepData {
  LockStepPlayerRevive(int index, int64_t maxHP, const Vector3& position, const Vector3& forward)
      : m_nIndex(index), m_lgMaxHP(maxHP), m_vecPosition(position), m_vecForword(forward) {}

  /// The card's place in the line-up.
  int m_nIndex;
  int64_t m_lgMaxHP;
  Vector3 m_vecPosition, m_vecForword;
};

struct LockStepSwitchCardData : LockStepData {
  LockStepSwitchCardData(int cardIndex, std::string skillKey)
      : m_nCardIndex(cardIndex), m_strSkillKey(std::move(skillKey)) {}

  int m_nCardIndex;
  std::string m_strSkillKey;
};

struct LockStepFrameHashCodeData : LockStepData {
  LockStepFrameHashCodeData(int frame, int64_t hashCode) : m_frame(frame), m_hashCode(hashCode) {}

  int m_frame;
  int64_t m_hashCode;
};

struct LockStepBlockData : LockStepData {
  LockStepBlockData(const Vector3& direction, bool isEnter, const Vector3& offset = Vector3::zero)
      : m_isEnter(isEnter), m_vecMoveDir(direction), m_offset(offset) {}

  bool m_isEnter;
  Vector3 m_vecMoveDir, m_offset;
};

struct LockStepAntiData : LockStepData {
  explicit LockStepAntiData(bool isAntiSkill) : m_isAntiSkill(isAntiSkill) {}

  bool m_isAntiSkill;
};

struct LockStepMoveCameraData : LockStepData {
  explicit LockStepMoveCameraData(std::string name) : m_cameraAnimaName(std::move(name)) {}

  std::string m_cameraAnimaName;
};

struct LockStepTriggerData : LockStepData {
  LockStepTriggerData(int reqItemID, int64_t curID, int triggerType, std::string param)
      : m_nReqItemID(reqItemID), m_lgCurID(curID), m_nTriggerType(triggerType), m_sParam(std::move(param)) {}

  int m_nReqItemID;
  /// The actor that has set it off.
  int64_t m_lgCurID;
  /// A character.
  int m_nTriggerType;
  std::string m_sParam;
};

/// Despite its name a small change to one card, which must come at the same frame everywhere.
struct LockStepMonsterGenerateData : LockStepMonsterData {
  enum Operation { FULL_SPEED_RUN = 1, BUFF_AREA_REACHED = 2 };

  static LockStepMonsterGenerateData FullSpeedRun(int64_t rid, int cardID);
  /// The area condition of one of the card's buffs has come true.
  static LockStepMonsterGenerateData BuffAreaReached(int64_t rid, int cardID, int buffID);

  /// The card's player; `m_mid` is its card id.
  int64_t m_redUid = 0;
  /// The operation.
  int m_redMonsterId = 0;
  /// Its arguments.
  int m_redLv = 0;
  int64_t m_blueUid = 0;
};

/// A trap or a drop acts on its targets; all go by their unique ids.
struct MonsterTrapData : LockStepData {
  MonsterTrapData(List<int64_t> targetIDs, int64_t trapID, bool isDestory);
  /// The trap gives them the buff, or takes it.
  MonsterTrapData(SceneActor* trap, const List<SceneActor*>& targets, int buffID, bool isAddBuff);
  /// The drop is used up, by the target or by nobody.
  MonsterTrapData(SceneActor* trap, SceneActor* target);

  List<int64_t> m_ListTargetID;
  int64_t m_lgTrapID = 0;
  bool m_isDestory = false;
  int m_nBuffID = 0;
  bool m_isAddBuff = false;
};

struct LockStepBossRoomFrameData : LockStepData {
  LockStepBossRoomFrameData(int64_t opPlayer, int64_t targetPlayer) : opPlayer(opPlayer), targetPlayer(targetPlayer) {}

  /// The target is a box where one is picked up.
  int64_t opPlayer, targetPlayer;
};

}  // namespace brelm
