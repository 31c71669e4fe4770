/*
 * Chooses sounds by chance, by weight or by the ground, and starts the sound lists of controls
 * through AudioSys. Random and ground voices share one convention: a text that is a number is
 * taken as a table row and replaced in place by a sound. ActorMoveVoice leads through
 * HitBeatDownVoice to ByMaskLayerAudio, which joins the pack with the ground material of the map.
 */
#include "view/audio/AudioButtonExpand.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/start/GameRoot.h"
#include "core/text/StringTool.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/physics/PhysicsQuery.h"
#include "lua/CacheLuaVariable.h"
#include "schema/tables/audio.h"
#include "schema/tables/maps.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioSys.h"
#include "view/audio/PlayAudio.h"

namespace brelm {

namespace {

// Takes the entry by value because the coroutine goes on after OnClick has returned. DelayTime is
// in milliseconds: 250 becomes 0.25 seconds.
Routine playAfterDelay(PlayAudio::AudioPlayItem entry) {
  co_yield seconds(entry.DelayTime * 0.001);
  AudioSys::Instance()->PlayUIAudio(entry.AudioName);
}

}  // namespace

// ---- Controls

void AudioButtonExpand::OnClick(const PlayAudio& control) {
  for (const PlayAudio::AudioPlayItem& entry : control.Audios) {
    entry.DelayTime == 0 ? AudioSys::Instance()->PlayUIAudio(entry.AudioName)
                         : GameRoot::StartMonoCoroutine(playAfterDelay(entry));
  }
}

void AudioButtonExpand::OnPress(const PlayAudio& control) {
  if (!control.Audios.empty()) AudioSys::Instance()->PlaySoundInterrupt(control.Audios[0].AudioName, Vector3::zero);
}

// ---- Random voices

void AudioButtonExpand::GetPlayAudioRandom(std::string& name, float& volume, int groupId) {
  const auto row = groupId == -1 ? nullptr : TableLoader::Instance()->GetEntry<ResVoiceRandomList>(groupId);
  if (!row) return;
  const SharedLogic::ForTheView onlyHeard;
  const int percent = Random::range(row->VRminVolume, row->VRmaxVolume);
  const int index = GetRandomGroup(row->VRsoundWeight);
  name.clear();
  // Happens when the row has more weights than sounds; the name stays empty and the volume as it
  // came.
  if (index >= row->VRsound.count()) {
    Log::plain(concat("随机容器大小为：", row->VRsound.count(), "下标为：  ", index));
  } else if (index >= 0) {
    name = row->VRsound[index];
    volume = static_cast<float>(percent) / 100;
  }
}

void AudioButtonExpand::GetRandomVoice(std::string& name) {
  float volume = 1;
  if (int row = 0; StringTool::IsNumString(name, row)) GetPlayAudioRandom(name, volume, row);
}

int AudioButtonExpand::GetRandomGroup(const List<int>& weights) {
  const SharedLogic::ForTheView onlyHeard;
  // With weights 30 and 50 a draw of 45 leaves 15, then -35, and gives index 1; a draw of 90
  // leaves 10 and gives -1.
  int64_t rest = Random::range(0, 100);
  for (int i = 0; i < weights.count(); ++i) {
    if ((rest -= weights[i]) < 0) return i;
  }
  // The one draw that hits the sum of the weights gives the first.
  return rest == 0 ? 0 : -1;
}

// ---- Voices by the ground

void AudioButtonExpand::ActorMoveVoice(std::string& sound) {
  constexpr int kWaterPack = 2000314;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (hero && WalkWaterLayerDistance(hero->GetPosition(), LayerConstants::Water())) {
    sound = HitBeatDownVoice(truncateTo<int>(ConstantsData::GetValue(kWaterPack)));
  } else if (int pack = 0; StringTool::IsNumString(sound, pack)) {
    sound = HitBeatDownVoice(pack);
  }
}

std::string AudioButtonExpand::HitBeatDownVoice(int packId) {
  return ByMaskLayerAudio(packId, CacheLuaVariable::Shared().m_currentMapId);
}

std::string AudioButtonExpand::ByMaskLayerAudio(int packId, int mapId) {
  // A missing pack gives ground -1, which fails the first test below, so the pack is read only
  // when it exists.
  const auto pack = TableLoader::Instance()->GetEntry<ResVoicePackList>(packId);
  const int ground = pack ? GetLevelConfigDefault(mapId) : -1;
  return ground >= 0 && ground < pack->voiceForNum.count() ? std::string(pack->voiceForNum[ground]) : "";
}

// The row of the map's type wins; otherwise the map's own row supplies the number as text. A map
// in neither table gives 0, which selects the first sound of a pack.
int AudioButtonExpand::GetLevelConfigDefault(int mapId) {
  const Ptr<TableLoader> tables = TableLoader::Instance();
  if (const auto type = tables->GetEntry<ResMapTypeList>(mapId)) return type->defaultMaterialID;
  int material = 0;
  if (const auto row = tables->GetEntry<ResMapList>(mapId)) parseNumber(row->defaultMaterialID, material);
  return material;
}

bool AudioButtonExpand::WalkWaterLayerDistance(const Vector3& position, int layer) {
  // A shift by a negative count is undefined, so such a layer counts as not hit. Layer 4 would
  // give the mask 16.
  if (layer < 0) return false;
  const PhysicsHit hit = PhysicsQuery::ray({position, Vector3::down}, 1, {.layers = 1u << layer});
  return hit.collider && hit.distance < 1;
}

}  // namespace brelm
