#pragma once
#include <optional>

#include "battle/flow/GuildBossBuffItem.h"
#include "battle/flow/SceneStagedComponent.h"

namespace brelm {

/// A guild against one boss whose health and buffs the server owns: no hit of this client kills it.
class SceneGuildBossBattleComponent : public SceneStagedComponent {
 public:
  void Init() override;
  void Enter() override;
  void Leave() override;
  void UpdateLogic(const VInt& deltaTime) override;

  /// The same buff with the same start counts once.
  void AddBuffItem(int buffId, int startTime);
  /// A table of the scripts: {count = 1, list = {{id = 7, startTime = 100}}}.
  void AddBuffItems(const Ptr<Object>& table);
  /// The value waits for a boss that is not there yet.
  void UpdateBossHp(int bossId, int64_t hp);

  bool InScene = false;

 private:
  struct BossHealth {
    int m_bossId;
    int64_t m_bossHp;
  };

  void EnterLogic() override;
  void OnMonsterCreate(EventArg actor, EventArg);
  /// Tells whether there was such a boss.
  static bool ApplyHealth(const BossHealth& health);
  static void SetMonsterDead(SceneActor& boss);

  VInt m_currentTime;
  List<GuildBossBuffItem> m_allBuffList;
  std::optional<BossHealth> m_waitingHealth;
};

}  // namespace brelm
