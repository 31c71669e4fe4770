#pragma once
#include <optional>
#include <typeindex>

#include "Ground.h"

namespace engine {
class SceneObject;
class ScriptTable;
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResMapType;
}

namespace brelm {

class BaseSceneComponent;
class CCard;
class SceneActor;
class SceneCardData;
struct SCPackage;

/// What there is to know about the current map, mostly from the scripts, and what has to be done when maps change.
class MapTools {
 public:
  struct State {
    /// The camera that `InitCamera` had to make.
    Ptr<SceneObject> m_tempMainCameraGB;
    /// Of the arena battle that is being entered.
    List<Ptr<CCard>> enemyTeamCards;
  };
  static State& Shared() { return processState<State>(); }

  static constexpr char MAIN_CAMERA_ROOT[] = "MainCameraGB";

  // ---- Kinds of maps; false where the scripts cannot say

  static bool IsInMainCity() { return Is("GetIsInMainCity"); }
  static bool IsInCity() { return Is("GetIsCityOrInSafty"); }
  static bool IsInCityMap() { return Is("GetIsInCityMap"); }
  static bool isBattlePVP() { return Is("GetIsBattlePVP"); }
  static bool isBattlePVP3V3() { return Is("GetIsBattlePVP3V3"); }
  static bool isGuildBattleKing3V3() { return Is("IsGildBattleKing"); }
  static bool isBattlePVP1V1() { return Is("GetIsBattlePVP1V1"); }
  static bool isBattlePVP_PK1V1() { return Is("GetIsBattlePK1v1"); }
  static bool isGuildCityBattle() { return Is("IsGuildCityBattle"); }
  static bool isExperienceFight() { return Is("GetIsInExperienceFight"); }
  static bool isArena() { return Is("GetIsArena"); }
  static bool IsFreePractice() { return Is("GetIsFreePractice"); }
  static bool isChallenge() { return Is("GetIsChanllenge"); }
  static bool isBaiHua() { return Is("GetIsBaiHua"); }
  static bool isGreatsecret() { return Is("GetIsGreatsecret"); }
  static bool isTeamPVE_SL() { return Is("GetIsTeamPVE_SL"); }
  static bool isTeamPVEMijing() { return Is("IsTeamPVEMijing"); }
  static bool isSevenday() { return Is("IsSevenDay"); }
  static bool isFubenTeach() { return Is("IsFubenTeach"); }
  static bool isInMapEditor() { return Is("GetIsMapEditor"); }
  static bool isInMapEditorPlayMap() { return Is("GetIsMapEditorFight"); }
  static bool isSlinkMap() { return Is("IsSlinkMap"); }
  static bool isGuildBoss() { return Is("GetIsInGuildBoss"); }
  static bool isWorldBoss() { return Is("GetIsInWorldBoss"); }
  static bool isWheelWar() { return Is("IsWheelWar"); }
  static bool isWordBossBattleArea() { return Is("IsInWorldBossBattleArea"); }
  static bool isRogueLikeBattle() { return Is("IsInRogueLikeBattle"); }
  static bool isCardCompete() { return Is("IsCardCompete"); }
  static bool isStorm() { return Is("IsStorm"); }

  static bool IsInGBK3V3ReadyArea();
  static bool CheckIsUnknowMapType();
  static bool GetIsInSaftyArea();
  /// Here the server decides what happens.
  static bool isStateSync();

  // ---- Values; -1 where the scripts cannot say

  static int GetCurrentMapId();
  static int GetCurrentMapType();
  static int GetCurrentGamePlayID();
  /// A BranchPassType; 0 where the scripts cannot say.
  static int GetPassType();
  /// The row under the id of the current map.
  static Ptr<brelm_resource::ResMapType> GetResMapTypeCfg();
  // By the name of the scripts' function that knows.
  static int GetIntMapPropValueByFucName(const std::string& function);
  static bool GetBoolenMapPropValueByFucName(const std::string& function);

  /// The part of the map's battle that is a T, if it has one.
  template <class T>
  static Ptr<T> GetSceneComponentEntity() {
    return as<T>(GetSceneComponent(typeid(T)));
  }

  // ---- Entering

  static void GoToCurrMainCity();
  /// With `isAgain` the present map begins anew in place.
  static void PrepareEnterSingleDungeonMap(bool isAgain, const std::string& mapName);
  static void PrepareEnterSevenMap(bool isAgain, const std::string& mapName) {
    PrepareEnterSingleDungeonMap(isAgain, mapName);
  }
  static void PrepareEnterChanllengeMap(const std::string& mapName);
  static void EnterTeamPVEMijingMap(const std::string& mapName) { PrepareEnterChanllengeMap(mapName); }
  static void PrepareEnterArenaMap(const std::string& mapName);
  static void EventsWhenPrepareEnterMainCity(const std::string& mapName);
  static Ptr<CCard> GetEnemyCCardByID(int cardID);

  static void ResetFightInfo();
  /// Takes a FightType.
  static void SetFightType(int type);
  static void SetChallengeFightType(int type) { SetFightType(type); }
  static void SetMapEnableStreamLoading(bool enable);
  static void InitGameActorComponent();
  static void SendMapChangeEvents();

  // ---- Camera and scene

  /// Makes the main camera if the scene has none, and sets it up.
  static void InitCamera();
  static void InitSceneCamera();
  static void RemoveTempMainCameraGB();
  /// The camera stops drawing ground, buildings and doors.
  static void HideScene(bool isHide);
  static void InitShadowRenderComponent();
  /// What triggers have animated goes back to rest.
  static void ResetGate();
  static void SetParticleState(const Ptr<Transform>& trans, bool isShow);
  static void SetParticleSystemLoop(const Ptr<Transform>& trans, bool isLoop);
  static void ShowArrowToMonster(SceneActor* target);
  static void DestroyArrow();
  /// The hero's.
  static void ClearAllBuff();

  // ---- Leaving

  static void LeaveMap();
  /// Lets the scripts get ready.
  static void BeforeUnLoadScene();
  /// Tells scripts, observers and the map's data that the scene is left.
  static void LeaveScene();

  // ---- Other players in shared scenes

  /// From the scripts' table about a player; none for none.
  static Ptr<SceneCardData> GetSceneCardData(const Ptr<ScriptTable>& playerInfo);
  /// None without a table, and during a lockstep battle.
  static std::optional<List<SceneActor*>> CreatePlayerListByLua(const Ptr<ScriptTable>& players);
  static void DestroySceneWhenLeave(int64_t actorSeq);
  /// In the main city the hero takes the looks of the account's main card.
  static void UpdateMainPlayModel();
  static void InitPlayerInfoChangedNetWorkHandle();
  /// Another player has changed hero, mount or emoji: the server is asked for the details.
  static void OnPlayerInfoChange(const Ptr<SCPackage>& push);

 private:
  static bool Is(const std::string& predicate);
  static Ptr<BaseSceneComponent> GetSceneComponent(std::type_index type);
};

}  // namespace brelm
