/*
 * Merges, batches and paces requests for sounds. Play adds what it accepts to m_playCache, by clip
 * and grid cell; Update refreshes the hero's position and the camera's rotation, moves a due batch
 * into m_soundPlayQueue and starts its entries through AudioSys. Cells are relative to the hero,
 * so a sound is placed by where he stands when the batch leaves, not when it was requested.
 */
#include "view/audio/BattleSoundCtrlSys.h"

#include <cmath>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "core/settings/ConstantsData.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "schema/tables/audio.h"
#include "view/audio/AudioSys.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

void BattleSoundCtrlSys::Init() {
  constexpr int kCellSize = 2000323, kBaseVolume = 2000324, kVolumeOfEachRequest = 2000325;
  SetExecuteOrder(SystemModuleType::Updateable, 200);
  ms_grildSize = ConstantsData::GetValue(kCellSize);
  ms_volumeBase = ConstantsData::GetValue(kBaseVolume);
  ms_volumeAdd = ConstantsData::GetValue(kVolumeOfEachRequest);
  // A restart may have brought other clips.
  m_soundPlayTimeLimitDic.clear();
}

bool BattleSoundCtrlSys::Play(const std::string& clip, const Vector3& pos, float volume,
                              const Delegate<void()>& completion, double lastPlayTime) {
  if (!m_soundPlayTimeLimitDic.contains(clip)) m_soundPlayTimeLimitDic.add(clip, GetSoundLimitTime(clip));
  const float limit = m_soundPlayTimeLimitDic.at(clip);
  // Only a group that can be interrupted has a limit, the clip's length: a clip of 1.5 s last
  // played at 10 is refused until 11.5.
  if (limit > 0 && Clock::time() < lastPlayTime + limit) return false;

  const int cell = GetPosKey(pos);
  const auto same = std::ranges::find_if(
      m_playCache, [&](const BattleSoundInfo& info) { return info.m_posKey == cell && info.m_soundName == clip; });
  BattleSoundInfo& info =
      same != m_playCache.end() ? *same : m_playCache.emplace_back(BattleSoundInfo{cell, 0, volume, clip, nullptr});
  ++info.m_cnt;
  if (completion) info.m_finishCB += completion;
  return true;
}

float BattleSoundCtrlSys::GetSoundLimitTime(const std::string& clip) {
  const Ptr<ResSoundControlItem> control = AudioSys::Instance()->GetAudioGroupConfig(clip);
  return control && control->canbeInterrupted != 0 ? AudioSys::Instance()->GetAudioLength(clip) : 0;
}

int BattleSoundCtrlSys::GetPosKey(const Vector3& position) const {
  // Without a usable cell size all requests share cell 0, which KeyToPos puts at the hero, and
  // nothing is divided by zero.
  if (ms_grildSize <= 0) return 0;
  // With cells of 10, an offset of x -14 and z 26 rounds to -1 and 3, the key 0xFFFF0003; KeyToPos
  // turns it back into -10 and 30.
  const Vector3 cell = m_currentCameraRotate.inverse() * (position - m_currentHeroPos) / ms_grildSize;
  const auto half = [](float place) { return static_cast<uint16_t>(truncateTo<int16_t>(std::nearbyint(place))); };
  return static_cast<int>(uint32_t{half(cell.x)} << 16 | half(cell.z));
}

Vector3 BattleSoundCtrlSys::KeyToPos(int key) const {
  const Vector3 cell(static_cast<float>(key >> 16), 0, static_cast<int16_t>(key));
  return m_currentHeroPos + m_currentCameraRotate * (cell * ms_grildSize);
}

void BattleSoundCtrlSys::Clear() {
  m_playCache.clear();
  m_soundPlayQueue.clear();
}

void BattleSoundCtrlSys::Update() {
  UpdatePositionData();
  EnqueueSoundPlay();
  OnPlaySound();
}

void BattleSoundCtrlSys::UpdatePositionData() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  m_currentHeroPos = hero ? hero->GetViewPosition() : Vector3::zero;
  if (const Ptr<Transform>& camera = FollowCamera::Shared().m_currentTrans)
    m_currentCameraRotate = Rotation::between(Vector3::forward, camera->forward());
}

void BattleSoundCtrlSys::EnqueueSoundPlay() {
  // The time runs on in silence, so the first cry after it does not wait.
  m_curUpdateTime += Clock::delta();
  if (m_curUpdateTime < ms_updateInterval || m_playCache.empty()) return;
  m_curUpdateTime = 0;
  for (BattleSoundInfo& info : m_playCache) {
    Vector3 place = KeyToPos(info.m_posKey);
    // The key holds no height, and a tilted camera would lift or sink the place when its rotation
    // is applied.
    place.y = m_currentHeroPos.y;
    // With a base of 0.5 and 0.1 for each request, three requests give 0.8 of the first one's
    // volume; the factor stops at 1.
    const float factor = std::min(ms_volumeBase + ms_volumeAdd * static_cast<float>(info.m_cnt), 1.f);
    m_soundPlayQueue.push_back({factor * info.m_volume, place, std::move(info.m_soundName), info.m_finishCB});
  }
  m_playCache.clear();
}

void BattleSoundCtrlSys::OnPlaySound() {
  // What is left waits for the next frames: twelve entries begin as 5, 5 and 2.
  for (int begun = 0; begun < ms_playCntPerFrame && !m_soundPlayQueue.empty(); ++begun) {
    const BattleSoundPlayInfo play = std::move(m_soundPlayQueue.front());
    m_soundPlayQueue.pop_front();
    AudioSys::Instance()->PlayEffect(play.m_soundName, play.m_pos, play.m_volume, play.m_finishCB);
  }
}

}  // namespace brelm
