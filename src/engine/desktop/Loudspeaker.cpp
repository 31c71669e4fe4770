#include "engine/desktop/Loudspeaker.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include "engine/media/AudioClip.h"
#include "engine/media/AudioListener.h"
#include "engine/media/AudioSource.h"
#include "engine/render/Active.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

constexpr int kRate = 44100, kChannels = 64, kBytesOfASample = 4;
/// How long a sound that is stopped takes to be silent: cut off in the middle of a wave it would click.
constexpr int kFadingSamples = kRate / 100;

float loudnessAt(const AudioSettings& sound, float distance) {
  distance = std::clamp(distance, sound.minDistance, std::max(sound.minDistance, sound.maxDistance));
  if (distance <= sound.minDistance) return 1;
  switch (sound.rollOff) {
    case AudioSettings::RollOff::Linear:
      return (sound.maxDistance - distance) / (sound.maxDistance - sound.minDistance);
    case AudioSettings::RollOff::Custom:
      return sound.rollOffCurve.evaluate(distance / sound.maxDistance);
    default:
      return sound.minDistance / distance;
  }
}

void setLoudness(int channel, const AudioSource& source, const Ptr<AudioListener>& ear) {
  float volume = source.mute ? 0 : source.volume, pan = source.stereoPan;
  if (ear && source.spatialBlend > 0) {
    const Vector3 way = source.transform()->position() - ear->transform()->position();
    const float distance = way.length();
    volume *= lerp(1.f, loudnessAt(source, distance), source.spatialBlend);
    // What is near is all around the ear. It would jump from side to side as it passes by.
    constexpr float kNear = 1;
    const Vector3 side = way / std::max({distance, source.minDistance, kNear});
    pan = lerp(pan, Vector3::dot(side, ear->transform()->right()) / 2, source.spatialBlend);
  }
  const auto side = [](float share) { return static_cast<uint8_t>(clamp01(share) * 255); };
  Mix_Volume(channel, static_cast<int>(clamp01(volume) * MIX_MAX_VOLUME));
  Mix_SetPanning(channel, side(1 - pan), side(1 + pan));
}

/// Called by the device on its own thread, for each piece of what the channel plays.
void fade(int, void* piece, int bytes, void* samplesLeft) {
  auto& left = *static_cast<std::atomic<int>*>(samplesLeft);
  auto* sound = static_cast<int16_t*>(piece);
  int now = left;
  for (int i = 0; i < bytes / kBytesOfASample; ++i, now = std::max(now - 1, 0)) {
    for (int side = 0; side < 2; ++side, ++sound) *sound = static_cast<int16_t>(*sound * now / kFadingSamples);
  }
  left = now;
}

}  // namespace

Loudspeaker::Loudspeaker() {
  constexpr int kSamplesAtATime = 1024, kNoOtherFormat = 0;
  isOpen_ = Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, kSamplesAtATime, nullptr, kNoOtherFormat) == 0;
  if (isOpen_) Mix_AllocateChannels(kChannels);
}

Loudspeaker::~Loudspeaker() {
  if (!isOpen_) return;
  Mix_HaltChannel(-1);
  voices_.clear();
  endings_.clear();
  decoded_.clear();
  Mix_CloseAudio();
}

void Loudspeaker::follow() {
  if (!isOpen_) return;
  for (auto& [source, voice] : voices_) {
    if (source && agrees(voice, *source)) {
      voice.time = source->time();
      continue;
    }
    leave(voice, hasEnded(voice, source));
    voices_.remove(source);
  }
  endings_.remove_if([](const Ending& ending) {
    if (ending.left == 0) Mix_HaltChannel(ending.voice.channel);
    return !Mix_Playing(ending.voice.channel);
  });
  for (const auto& [clip, samples] : decoded_) {
    if (!clip || clip.raw()->referenceCount() == 1) decoded_.remove(clip);
  }
  for (const Ptr<AudioSource>& source : Active<AudioSource>::all()) {
    if (source && source->isPlaying() && !voices_.contains(source)) start(source);
  }
  if (voices_.empty()) return;
  const auto& ears = Active<AudioListener>::all();
  const Ptr<AudioListener> ear = ears.empty() ? nullptr : *ears.begin();
  for (const auto& [source, voice] : voices_) setLoudness(voice.channel, *source, ear);
}

bool Loudspeaker::agrees(const Voice& voice, const AudioSource& source) {
  const bool hasBegunAnew = !voice.loops && source.time() < voice.time;
  // A loop that was taken up in its middle has only played its rest.
  const bool needsItsNextRound = voice.loops && !Mix_Playing(voice.channel);
  return source.isPlaying() && source.clip() == voice.clip && source.loop == voice.loops && !hasBegunAnew &&
         !needsItsNextRound;
}

bool Loudspeaker::hasEnded(const Voice& voice, const Ptr<AudioSource>& source) {
  if (!source || !voice.clip || voice.loops || source->clip() != voice.clip) return false;
  return voice.time + Clock::unscaledDelta() * source->pitch >= voice.clip->length();
}

void Loudspeaker::leave(Voice voice, bool playsOut) {
  if (!Mix_Playing(voice.channel)) return;
  constexpr int kNever = -1;
  Ending& ending = endings_.emplace_back(std::move(voice), playsOut ? kNever : kFadingSamples);
  if (!playsOut) Mix_RegisterEffect(ending.voice.channel, &fade, nullptr, &ending.left);
}

bool Loudspeaker::isTaken(int channel) const {
  return std::ranges::any_of(voices_, [&](const auto& entry) { return entry.second.channel == channel; }) ||
         std::ranges::any_of(endings_, [&](const Ending& ending) { return ending.voice.channel == channel; });
}

void Loudspeaker::start(const Ptr<AudioSource>& source) {
  // Less than this is the lateness of a frame, and no place that was asked for.
  constexpr float kBeginning = 0.15f;
  Voice voice{.channel = 0,
              .clip = source->clip(),
              .whole = samplesOf(source->clip()),
              .time = source->time(),
              .loops = source->loop};
  while (isTaken(voice.channel)) ++voice.channel;
  if (!voice.whole || voice.channel == kChannels) return;
  if (voice.time > kBeginning) {
    const uint32_t played = std::min(static_cast<uint32_t>(voice.time * kRate) * kBytesOfASample, voice.whole->alen);
    voice.rest = Samples(Mix_QuickLoad_RAW(voice.whole->abuf + played, voice.whole->alen - played), &Mix_FreeChunk);
  }
  Mix_Volume(voice.channel, 0);
  Mix_PlayChannel(voice.channel, (voice.rest ? voice.rest : voice.whole).get(), voice.loops && !voice.rest ? -1 : 0);
  voices_[source] = std::move(voice);
}

Loudspeaker::Samples Loudspeaker::samplesOf(const Ptr<AudioClip>& clip) {
  if (const Samples* known = decoded_.get(clip)) return *known;
  const std::string_view file = clip ? clip->soundFile() : "";
  Mix_Chunk* samples =
      file.empty() ? nullptr : Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
  return decoded_[clip] = samples ? Samples(samples, &Mix_FreeChunk) : nullptr;
}

}  // namespace engine
