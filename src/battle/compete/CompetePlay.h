#pragma once
#include "battle/compete/ClashGrowth.h"
#include "core/events/EventArg.h"
#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"

namespace engine {
class Animator;
}

namespace brelm {

class BaseSceneActor;
class InstanceObject;
class MonsterData;
class SceneActor;

/// The clash: a short tug-of-war between the hero and one monster, outside lockstep battles. Both step up to each
/// other and push; the player taps, the monster's value grows by itself, and who is ahead in the end wins.
class CompetePlay : public TCoreSystem<CompetePlay>, public IUpdateable {
 public:
  /// From the constants; the actors' states and the camera read some of them. Seconds, units and degrees.
  struct Tuning : ClashGrowth::Tuning {
    VInt m_checkDistance, m_checkAngle;
    VInt m_playerInterval, m_monsterInterval;
    VInt m_hideAcotrRadius;
    VInt m_actorAngularSpeed, m_actorLinearSpeed;
    int m_maxWinValue = 0, m_checkWinnerValue = 0, m_addValuePerClick = 0;
    VInt m_minEndTime, m_maxEndTime, m_monsterAddValueInterval;
    /// How long after the end each side stays in its state, and the loser cannot be hurt.
    VInt m_winnerInputTime, m_loserInputTime, m_loserDamageTime;
    VInt m_cameraAngularSpeed, m_cameraLinearSpeed, m_cameraHighViewLinearSpeed;
    VInt m_cameraFollowRadius, m_cameraDecreasedHeight;
    int m_audioID = 0, m_winnerBuffID = 0, m_loserBuffID = 0;
  };
  /// Filled by `Init`.
  static Tuning& Shared() { return processState<Tuning>(); }

  void Init() override;
  void Release() override;
  void Update() override;
  /// Forgets the clash and all cool-downs.
  void Clear();

  /// The first monster nearby that takes the challenge, or none; none while a clash runs. Both cool down from then on.
  SceneActor* SelectCompeteActor(SceneActor* hero);
  bool CheckCanEnterCompete(SceneActor* hero, SceneActor* monster);
  /// It is weak enough to be drawn in whatever it does.
  static bool CheckForceTrigger(SceneActor* monster, const MonsterData& monsterData);

  /// Both must be in the state of the clash already.
  void StartCompete(SceneActor* player, SceneActor* monster);
  /// The hero's opening animation is over: the push begins.
  void StartBattle();
  /// One tap.
  void AddPlayerValue();
  /// Ends a running clash without a winner. Who is leaving the clash's state just now is not told.
  void ForceEndCompete(const SceneActor* leaving = nullptr);

  /// A clash is running.
  bool m_state() const { return m_clash.isRunning; }
  int m_playerValue() const { return m_values.player; }
  int m_monsterValue() const { return m_values.monster; }

 private:
  enum class Result { MonsterWins = -1, Draw = 0, PlayerWins = 1 };
  struct Clash {
    bool isRunning = false;
    VInt m_startTime;
    LifePtr<SceneActor> m_player, m_monster;
    /// What each of the two still has to walk.
    VInt m_moveDis;
    VInt3 m_playerMoveDir;
    ClashGrowth growth;
    bool m_hasSetCameraAngle = false, m_startBattle = false;
    VInt m_curTurnStayTime;
    bool m_balancePlayerForward = false;
  };
  /// They stay to be read after the end.
  struct Values {
    VInt PlayerShare() const;

    int player = 0, monster = 0;
    VInt m_monsterRealValue, m_playerValueRatio;
  };

  void HandleEndCreateScene(EventArg, EventArg) { Clear(); }
  bool IsCoolingDown(const SceneActor& actor) const;
  void SetActorMoveDis();
  void HideRadiusActor(bool hide);
  void InitFxNode();
  void ReleaseFxNode();
  void ChangeBattleForward(bool playerForward);
  void UpdateActorPosAndRotate(VInt deltaTime);
  void UpdateCompeteValue(VInt deltaTime);
  void SetCameraAngle();
  bool CheckCompeteEnd() const;
  Result ActorEndAction();
  void EndCompete(Result result);

  Clash m_clash;
  Values m_values;
  /// Until when each actor, by serial id, may not clash.
  OrderedMap<int64_t, VInt> m_competeCDDic;
  List<LifePtr<BaseSceneActor>> m_hideActorList;
  Ptr<InstanceObject> m_fxNodeInstance, m_fxInstance;
  Ptr<Animator> m_fxNodeAni;
};

}  // namespace brelm
