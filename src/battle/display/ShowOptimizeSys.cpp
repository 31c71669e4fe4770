#include "battle/display/ShowOptimizeSys.h"
#include "battle/Fight.h"
#include "core/states/GameStateMgr.h"
#include "engine/scene/Clock.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void ShowOptimizeSys::Release() {
  Enable = true;
  m_lastPlayerShowOptimizeTime = 0;
}

void ShowOptimizeSys::UpdateQualitySet(QualityLevel level) {
  constexpr std::pair<Limits, float> kByQuality[] = {{{10, 60}, 0.6f}, {{20, 80}, 0.8f}, {{30, 120}, 1}};
  if (const auto index = static_cast<size_t>(level); index < std::size(kByQuality))
    std::tie(Shared(), SightRadiusScale) = kByQuality[index];
}

void ShowOptimizeSys::Update() {
  if (!Enable) return;
  const EGameStateType state = GameStateMgr::Instance()->GetCurStateType();
  if ((state != EGameStateType::MainCityState && state != EGameStateType::GameState) || !Fight::IsOn(MapKind::MAINCITY))
    return;
  if (Clock::time() - m_lastPlayerShowOptimizeTime <= PlayerShowOptimizeInterval) return;
  m_lastPlayerShowOptimizeTime = Clock::time();
  DoShowOptimize();
}

void ShowOptimizeSys::DoShowOptimize() {
  List<SceneActor*> players = Fight::Actors().GetFriendsByCampType(CampType::GreenCamp);
  players.removeIf([](const SceneActor* one) {
    return one->GetSceneActorType() != ActorType::Player || !one->viewComponent || !one->IsInSight() ||
           !one->m_isInView();
  });
  const auto priority = [](const SceneActor* one) {
    return one->m_isHero() ? 0 : std::trunc(std::max(one->m_DistHeroSq, 1.f));
  };
  players.sort([&](const SceneActor* a, const SceneActor* b) { return priority(a) < priority(b); });
  for (int i = 0; i < players.count(); ++i) players[i]->SetAcotrForceHide(i >= Shared().MaxShowPlayerNum);
}

}  // namespace brelm
