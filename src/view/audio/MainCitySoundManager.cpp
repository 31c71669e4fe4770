/*
 * Builds one sound item for each fitting table row of the current map, then compares the hero's
 * distance with each source's range in every frame and pauses or plays it. HidePlayingSound marks
 * the items it silences, and ResumeHideSound plays only the marked ones. Between the two calls
 * Update does nothing, or it would start the hidden sounds again.
 */
#include "view/audio/MainCitySoundManager.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/SoundSetType.h"
#include "schema/tables/audio.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioSys.h"
#include "view/audio/playback/AudioPlayItem.h"

namespace brelm {

bool MainCitySoundManager::MainCitySoundItem::OutOfPlayerFix(const Vector3& heroPosition) const {
  const Vector3 way = audioPlayItem->m_trans->position() - heroPosition;
  // Height does not count: a hero 3 away in x and 4 in z is 5 away, still within a maxDistance of
  // 5.
  return std::hypot(way.x, way.z) > audioPlayItem->m_source->maxDistance;
}

void MainCitySoundManager::MainCitySoundItem::PauseAudioItem() const {
  if (!audioPlayItem->IsSounding()) return;
  audioPlayItem->m_source->pause();
  audioPlayItem->m_isPause = audioPlayItem->m_isPauseAsked = true;
}

void MainCitySoundManager::MainCitySoundItem::PlayAudioItem() const {
  if (!audioPlayItem->m_source || audioPlayItem->m_source->isPlaying()) return;
  audioPlayItem->m_source->play();
  audioPlayItem->m_isPause = audioPlayItem->m_isPauseAsked = false;
}

void MainCitySoundManager::InitSound() {
  // The old items go first, even if the audio system is not ready, so a second call cannot double
  // the sounds.
  ReleaseSounds();
  const Ptr<AudioSys>& audio = AudioSys::Instance();
  if (!audio || !audio->Managers()) return;
  const Ptr<TableLoader> tables = TableLoader::Instance();
  for (const auto& row : tables->GetTable<ResSceneSoundEffectList>()) {
    const auto& place = row->setParameter;
    if (row->usingScene != CacheLuaVariable::Shared().m_currentMapId ||
        row->setType != static_cast<int>(SoundSetType::Scene_Point) || place.count() < 3) {
      continue;
    }
    const Ptr<SoundSpecialItem> sound = tables->GetEntry<ResSoundSpecialList>(row->soundID);
    if (!sound) continue;
    m_sounds.add({audio->InitScenSoundItem()});
    audio->PlayScenSoundItem(m_sounds.back().audioPlayItem,
                             {static_cast<float>(place[0]), static_cast<float>(place[1]), static_cast<float>(place[2])},
                             sound);
  }
}

void MainCitySoundManager::ReleaseSounds() {
  // The list is emptied before the items are handed back, so no released item can be reached
  // through m_sounds.
  for (const MainCitySoundItem& sound : std::exchange(m_sounds, {})) {
    if (const auto& audio = AudioSys::InstanceIfExists()) audio->RecycleSoundItem(sound.audioPlayItem);
  }
}

void MainCitySoundManager::HidePlayingSound() {
  m_isHideState = true;
  for (MainCitySoundItem& sound : m_sounds) {
    // An item paused for its distance gets no mark, so it stays silent on resuming until Update
    // finds the hero near enough.
    if (sound.audioPlayItem->m_isPause) continue;
    sound.PauseAudioItem();
    sound.m_isHide = true;
  }
}

void MainCitySoundManager::ResumeHideSound() {
  m_isHideState = false;
  for (MainCitySoundItem& sound : m_sounds) {
    if (std::exchange(sound.m_isHide, false)) sound.PlayAudioItem();
  }
}

void MainCitySoundManager::Update() {
  if (m_sounds.empty() || m_isHideState) return;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  // Without a hero to measure from, or while IsNav holds, each sound stays as it is.
  if (!hero || !hero->moveComponent || hero->attributeComponent->IsNav()) return;
  for (const MainCitySoundItem& sound : m_sounds) {
    if (sound.audioPlayItem->m_trans)
      sound.OutOfPlayerFix(hero->GetPosition()) ? sound.PauseAudioItem() : sound.PlayAudioItem();
  }
}

}  // namespace brelm
