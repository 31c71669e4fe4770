/*
 * Sets the volume of the battle noise by the number of enemies near the hero. Init reads the
 * limits and levels from the constants; AtmospherePlayHandler then counts, picks a level and lets
 * PlayBattleNoisy fade from the last target to the new one.
 */
#include "view/audio/playback/AudioAtmosphereMgr.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/states/GameState.h"
#include "core/time/GameTime.h"
#include "engine/base/Log.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/EnumAudioID.h"
#include "tables/TableLoader.h"
#include "ui/hud/MinimapPointHelper.h"
#include "view/audio/playback/AudioManagers.h"

namespace brelm {

namespace {

constexpr int kNoiseSeconds = 2000310, kNoiseRadiusThousandths = 2000316, kNoiseFadeMilliseconds = 2000317;
constexpr int kNoiseVolumes = 2000318, kNoiseThresholds = 2000319;

List<int> numbersOfConstant(int id) {
  List<int> numbers;
  const std::string text = ConstantsData::GetStringSymbol(id);
  if (text.empty()) return numbers;
  for (const std::string& entry : splitText(text, ",")) {
    // The element is added before parsing, so a bad entry keeps its place and later volumes still
    // line up with their thresholds.
    if (!parseNumber(entry, numbers.emplace_back()))
      Log::error(concat("constant ", id, ": \"", entry, "\" is no whole number"));
  }
  return numbers;
}

}  // namespace

void AudioAtmosphereMgr::Init() {
  _noiseTime = ConstantsData::GetValue(kNoiseSeconds);
  _playVoiceDis = ConstantsData::GetValue(kNoiseRadiusThousandths) / 1000;
  _playVoiceFadeTime = static_cast<float>(ConstantsData::GetIntValue(kNoiseFadeMilliseconds)) / 1000;
  _atmosphereVolumeLevel = numbersOfConstant(kNoiseVolumes);
  _atmosphereActLevel = numbersOfConstant(kNoiseThresholds);
  for (const int threshold : _atmosphereActLevel) {
    // A threshold of 0 must not become the minimum: no count is below 0, so the noise would never
    // fade out.
    if (threshold > 0) _atmosphereActMin = std::min(_atmosphereActMin, threshold);
  }
}

// Counts as a noise just made, so the first one comes no sooner than _noiseTime after loading.
void AudioAtmosphereMgr::LoadingLeave() { _lastNoiseTime = GameTime::Shared().m_gameTime; }

void AudioAtmosphereMgr::AtmospherePlayHandler() {
  if (GameState::GetLevelStateType() == ELevelStateType::Level_Complete ||
      CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) {
    return;
  }
  const int count = GetNearEnemyCount();
  const double now = GameTime::Shared().m_gameTime;
  if (count < _atmosphereActMin) {
    // The fade-out does not wait for the interval, and clearing the flag makes it happen once.
    if (std::exchange(_isAtmosphere, false)) PlayBattleNoisy(0);
  } else if (now - _lastNoiseTime > _noiseTime) {
    _lastNoiseTime = now;
    _isAtmosphere = true;
    PlayBattleNoisy(GetVolumeCoeByActCount(count));
  }
}

int AudioAtmosphereMgr::GetNearEnemyCount() const {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->moveComponent || hero->attributeComponent->IsNav()) return 0;
  const Vector3 place = hero->GetPosition();
  return MinimapPointHelper::GetNearEnemyCount(place.x, place.y, place.z, _playVoiceDis);
}

float AudioAtmosphereMgr::GetVolumeCoeByActCount(int count) const {
  // With thresholds 5, 10, 20 and volumes 30, 60, 100, a count of 12 stops at 20 and takes the
  // level before it, 60. A count of exactly 10 still gives 30, and 25 runs past the end and gives
  // 100.
  const auto firstNotBelow =
      std::ranges::find_if(_atmosphereActLevel, [&](int threshold) { return threshold >= count; });
  const int level = std::max(static_cast<int>(firstNotBelow - _atmosphereActLevel.begin()) - 1, 0);
  return level < _atmosphereVolumeLevel.count() ? static_cast<float>(_atmosphereVolumeLevel[level]) : 0;
}

void AudioAtmosphereMgr::PlayBattleNoisy(float percent) {
  const auto row = TableLoader::Instance()->GetEntry<ResSoundSpecialList>(static_cast<int>(EnumAudioID::Battlenoisy));
  if (!row) return;
  // A group volume of 0.8 and 60 percent give a target of 0.48, which is also where the next fade
  // starts.
  const float target = m_audio.m_configMgr.Volume(GroupType::Voice) * percent / 100;
  const float start = std::exchange(_preVolume, target);
  m_audio.m_constantItemMgr.PlayAtmosphere(row->soundPath, _playVoiceFadeTime, start, target);
}

}  // namespace brelm
