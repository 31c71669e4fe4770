#pragma once
#include "core/settings/IGameStart.h"
#include "engine/math/Color.h"
#include "math/VInt.h"

namespace brelm {

/// The named values of the program: fixed ones, ratios between table numbers and game values, and, in `Shared()`, the
/// switches and tuning values that somebody sets while the program runs.
struct Constants {
  static constexpr char NATIVE_IMPORT[] = "Morva2";
  /// The map name under which the map editor exports.
  static constexpr char EDIT_MAP_FILE[] = "mapEditorExport";
  static constexpr float gravity = 9.8f;
  static constexpr float DEFAULT_NAVMESH_AGENT_RADIUS = 0.7f;
  static constexpr float DEFAULT_NAV_STOPPING_DISTANCE = 1.1f;
  static constexpr VInt DEFAULT_NAV_STOPPING_DISTANCE_VINT = VInt::Raw(11000);
  static constexpr float DEFAULT_NAV_NPC_DISTANCE = 2.0f;
  static constexpr int DEFAULT_WEAPON = 10101;
  /// The lowest monster qualities of a boss and of an elite.
  static constexpr int BOSS_MIN_QUALITY = 5, ELITE_MIN_QULITY = 3;
  /// Collection objects of a PvP battle are numbered downwards from here.
  static constexpr int PVP_BEGIN_COLLECTION_UID = -20000000;
  /// The function id of the payment screen.
  static constexpr int m_payOpenFuncID = 3112;

  // Milliseconds to seconds, thousandths and ten-thousandths of the tables to units.
  static constexpr float TIME_RATIO = 0.001f, VALUE_RATIO = 0.001f, VALUE_RATIO2 = 0.0001f;
  static constexpr VInt TIME_RATIO_VINT = VInt::Raw(10), VALUE_RATIO_VINT = VInt::Raw(10);
  static constexpr VInt VALUE_RATIO2_VINT = VInt::Raw(1);

  static Constants& Shared() { return processState<Constants>(); }

  /// The start-up component. Throws NullReference while there has been none.
  static const IGameStart& GameStart_Instance();
  /// Takes an object that implements IGameStart.
  static void SetGameStart(const Ptr<Object>& start);
  static bool RELEASE() { return GameStart_Instance().IsRELEASE(); }

  /// Lockstep logging is switched on and the current battle is a lockstep battle.
  static bool ENABLE_LOCKSTEP_LOG();
  /// The switch alone, on any map.
  static bool _ENABLE_LOCKSTEP_LOG() { return Shared().m_lockStepLog; }
  static void SetENABLE_LOCKSTEP_LOG(bool on) { Shared().m_lockStepLog = on; }

  /// The memory of the device in megabytes, found out once. Throws IoError when an Android device does not tell.
  static int SYSTEM_MEMORY();

  /// Fills the hit-effect tuning below from the constants table.
  void InitConstant();

  // ---- Switches
  bool M_USE_ASSET_BUNDLE = false;
  bool ENABLE_STACK_INFO = false;
  /// In lockstep battles deaths of cards, elites and bosses wait for their frame.
  bool ENABLE_ASYNC_ACTOR_DEATH = true;
  /// Frames between two updates of an NPC, shown and not shown.
  int NPC_UPDATE_FRAME_INTERVAL = 5, UNSHOW_NPC_UPDATE_FRAME_INTERVAL = 10;

  // ---- From the pre-configuration of a test device
  bool m_pre_isShowGM = false;
  bool m_pre_showSkipExperienceFight = false;
  bool m_pre_EnableFileLog = false;
  std::string m_pre_QVAppId;

  // ---- Hit-effect tuning
  Color m_wpColor, m_bodyColor, m_hairColor, m_kuanbaoColor, m_combineSkillColor, m_hitColor;
  float m_wpScale = 0, m_bodyScale = 0, m_hairScale = 0, m_kuanbaoScale = 0, m_combineSkillScale = 0, m_hitScale = 0;
  float m_wpPower = 0, m_bodyPower = 0, m_hairPower = 0, m_kuanbaoPower = 0, m_combineSkillPower = 0, m_hitPower = 0;
  float m_hitEffectTime = 0, m_hitGlowScale = 0;
  Color m_normalHitLightColor, m_fatalHitLightColor, m_blockHitLightColor;
  float m_normalLightFadeTimeScale = 0, m_fatalLightFadeTimeScale = 0, m_blockLightFadeTimeScale = 0;
  float m_normalHitEffectTime = 0, m_fatalHitEffectTime = 0, m_blockHitEffectTime = 0;
  float m_normalHitLightStrenth = 0, m_fatalHitLightStrenth = 0, m_blockHitLightStrenth = 0;
  float m_hitEffectRefreshInterval = 0;
  float m_attackerHitLightStrenScale = 0, m_attackerHitLightMaxDist = 0;
  float m_hitLightAttenLimit = 0, m_hitLightRadius = 0;
  float m_hitShowHUDTime = 0, m_deadShowHUDTime = 0;
  float m_warningCircleHeight = 0;

 private:
  const IGameStart* m_gameStart = nullptr;
  Ptr<Object> m_gameStartOwner;
  bool m_lockStepLog = false;
  int m_systemMemory = -1;
};

}  // namespace brelm
