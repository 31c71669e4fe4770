#include "battle/triggers/kinds/staging/MediaTriggers.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "core/states/GameState.h"
#include "core/time/TimeScaleSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Clock.h"
#include "ui/UITempDataPool.h"
#include "view/audio/AudioSys.h"

namespace brelm {

namespace {

void playMusic(const std::string& name) { AudioSys::Instance()->PlayMusic(name, false); }

void requestSlowMotion(VInt scale, TSTypeState state) {
  TimeScaleSys::Instance()->SetTimeScale(
      {.m_scaleType = TimeScaleType::SceneTrigger, .m_scale = scale, .m_tsTypeState = state});
}

}  // namespace

bool ScenePlotTrigger::Execute() {
  for (SceneActor* hero : Staging::Heroes()) {
    if (Number(0) != 0) hero->ClearAttack(true);
  }
  // Of two talks at once the first pauses the level, and the first to end lets it go on: what it goes back to is the
  // state before the pause. A shared battle does not wait for its slowest reader.
  if (!Fight::IsLockStep() && Fight::Level() != ELevelStateType::Level_Pause)
    Fight::SetLevel(ELevelStateType::Level_Pause);
  EventSys::AddEventNow(EEventType::GamePause, box(true));
  if (const SharedLogic::ForTheView onlySeen; const CardActor* card = BattleTeamMgr::Instance()->GetMainCard())
    UITempDataPool::InsetData(EnumUITempData::ETD_CardStateID, box(card->m_cardID));
  // First: a window may be done as soon as it opens.
  Listen(EEventType::NPC_TALK_FINISH, &ScenePlotTrigger::HandleFinishPlot);
  Staging::SetWindow("PlotUIWindow", true, Number(0));
  Owner().EndTalkForAll(Number(0));
  return false;
}

void ScenePlotTrigger::HandleFinishPlot(EventArg plot, EventArg) {
  const Box* id = argAs<Box>(plot);
  if (!id || Fight::Parse<int>(id->toText()) != Number(0)) return;
  // A shared battle has gone on long before, and the row may have been set off anew.
  const bool isBattleWaiting = !Fight::IsLockStep();
  if (isBattleWaiting) EndExecute();
  StopListening();
  EventSys::AddEventNow(EEventType::GamePause, box(false));
  if (isBattleWaiting && Fight::Level() == ELevelStateType::Level_Pause)
    Fight::SetLevel(GameState::GetLastLevelStateType());
  EventSys::AddEventNow(EEventType::SceneTrigger_FinishTalk, box(Number(0)));
}

void PlayFightBossAudio::Update(VInt deltaTime) {
  const SharedLogic::ForTheView onlyHeard;
  constexpr VInt kAwayForGood = 3;
  if (m_hasGone) return;
  const bool isHeard = Shared().boss == this;
  const List<SceneActor*>& bosses = Fight::Actors().GetActorsByMonsterID(Number(0));
  if (bosses.empty()) {
    m_hasGone = m_hasCome;
    if (isHeard) GiveBack();
    return;
  }
  m_hasCome = true;
  const SceneActor* hero = Fight::Hero();
  if (!hero) return;
  const float distanceSq = SceneActor::GetDisWithoutHeight(bosses[0]->GetViewPosition(), hero->GetViewPosition());
  if (std::sqrt(distanceSq) <= Number(1)) {
    m_timeAway = VInt::zero;
    TakeOver();
  } else if (isHeard && (m_timeAway += deltaTime) > kAwayForGood) {
    GiveBack();
  }
}

void PlayFightBossAudio::TakeOver() {
  State& heard = Shared();
  if (!heard.boss) heard.sceneMusic = AudioSys::Instance()->GetCurrentMusic();
  // Of two who are near the first is heard.
  if (!heard.boss || heard.boss->m_timeAway > VInt::zero) heard.boss = this;
  if (heard.boss == this) playMusic(Text(0));
}

void PlayFightBossAudio::GiveBack() {
  Shared().boss = nullptr;
  playMusic(Shared().sceneMusic);
}

void PlayFightBossAudio::PlaySceneMusic(const std::string& name) {
  if (!Shared().boss) return playMusic(name);
  Shared().sceneMusic = name;
}

void PlayFightBossAudio::Dispose() {
  if (Shared().boss == this) Shared() = {};
}

bool BulletTimeTrigger::Execute() {
  if (Fight::IsLockStep()) return false;
  m_startTime = Clock::realTime();
  requestSlowMotion(VInt(Number(1)) * Constants::VALUE_RATIO_VINT, TSTypeState::Start);
  return true;
}

void BulletTimeTrigger::Update(VInt) {
  if (!m_startTime || Clock::realTime() - *m_startTime > Number(0) * 0.001f) EndExecute();
}

void BulletTimeTrigger::EndExecute() {
  if (std::exchange(m_startTime, std::nullopt)) requestSlowMotion(VInt::One, TSTypeState::Revert);
  BaseSceneTrigger::EndExecute();
}

bool PlayAudioEffectTrigger::Execute() {
  if (!Text(0).empty()) AudioSys::Instance()->PlayUniqueEffect(Text(0), Flag(0));
  return false;
}

bool StopAudioEffectTrigger::Execute() {
  AudioSys::Instance()->StopUniqueEffect();
  return true;
}

bool PlayBgMusicTrigger::Execute() {
  m_config->strParam.empty() ? Log::error("musicName is null") : Log::plain("Play music:" + Text(0));
  PlayFightBossAudio::PlaySceneMusic(Text(0));
  return false;
}

bool PlayMovieTrigger::Execute() {
  constexpr int kMovieMode = 2;
  EventSys::AddEventNow(EEventType::PlayMovie, box(kMovieMode), box(Text(0)));
  EventSys::AddEventNow(EEventType::Pause_SceneFinishTimerCutdown);
  Owner().EndForAll(EEventType::SceneTrigger_MoviePlay_Finish, box(Text(0)));
  std::ranges::for_each(Staging::Heroes(), Fight::GoIdle);
  return false;
}

bool PlayVoiceTrigger::Execute() {
  const SharedLogic::ForTheView onlyHeard;
  if (!Text(0).empty())
    AudioSys::Instance()->PlayEffect(Text(0), Fight::Actors().GetControlActorViewPos(),
                                     static_cast<float>(Number(0, 1)));
  return true;
}

}  // namespace brelm
