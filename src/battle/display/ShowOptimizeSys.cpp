/*
 * Sets the display limits for a quality level and, in the main city, thins out the crowd of
 * players once per interval. Update checks state, map and time; DoShowOptimize ranks the players
 * who are on the screen and force-hides those past the limit.
 */
#include "battle/display/ShowOptimizeSys.h"
#include "battle/Fight.h"
#include "core/states/GameStateMgr.h"
#include "core/systems/PriorityComparer.h"
#include "engine/scene/Clock.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void ShowOptimizeSys::Release() {
  Enable = true;
  m_lastPlayerShowOptimizeTime = 0;
}

void ShowOptimizeSys::UpdateQualitySet(QualityLevel level) {
  constexpr std::pair<Limits, float> kByQuality[] = {{{10, 60}, 0.6f}, {{20, 80}, 0.8f}, {{30, 120}, 1}};
  // A level beyond the three rows changes nothing, so the last limits stay.
  if (const auto index = static_cast<size_t>(level); index < std::size(kByQuality))
    std::tie(Shared(), SightRadiusScale) = kByQuality[index];
}

void ShowOptimizeSys::Update() {
  if (!Enable) return;
  const EGameStateType state = GameStateMgr::Instance()->GetCurStateType();
  if ((state != EGameStateType::MainCityState && state != EGameStateType::GameState) || !isOnMap(MapKind::MAINCITY))
    return;
  if (Clock::time() - m_lastPlayerShowOptimizeTime <= PlayerShowOptimizeInterval) return;
  m_lastPlayerShowOptimizeTime = Clock::time();
  DoShowOptimize();
}

void ShowOptimizeSys::DoShowOptimize() {
  List<ShowPriorityRecord> players;
  for (SceneActor* one : Fight::Actors().GetFriendsByCampType(CampType::GreenCamp)) {
    if (one->GetSceneActorType() != ActorType::Player) continue;
    if (const auto record = CalcShowPriority(one)) players.add(*record);
  }
  players.sort([](const auto& a, const auto& b) { return PriorityComparer::Compare(a, b) < 0; });
  // With a limit of 10, places 0 to 9 are shown and the rest hidden; passing false to the former
  // lifts an earlier hiding.
  for (int i = 0; i < players.count(); ++i) players[i].actor->SetAcotrForceHide(i >= Shared().MaxShowPlayerNum);
}

// The hero gets 0 and everybody else at least 1, so nobody standing right on top of him can tie
// with him.
std::optional<ShowPriorityRecord> ShowOptimizeSys::CalcShowPriority(SceneActor* actor) {
  if (!actor->viewComponent || !actor->IsInSight() || !actor->m_isInView()) return {};
  // The upper end keeps the number within an int.
  return ShowPriorityRecord{actor,
                            actor->m_isHero() ? 0 : static_cast<int>(std::clamp(actor->m_DistHeroSq, 1.f, 1e9f))};
}

}  // namespace brelm
