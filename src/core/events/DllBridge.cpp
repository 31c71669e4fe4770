#include "core/events/DllBridge.h"

namespace brelm {
namespace {

struct Hooks {
  DllBridge::TextCallback text;
  DllBridge::AudioCallback audio;
  DllBridge::SkipCallback skip;
  DllBridge::LabelCallback label;
};

template <class Callback>
void put(Callback Hooks::* hook, const Callback& callback) {
  if (callback) processState<Hooks>().*hook = callback;
}

}  // namespace

void DllBridge::InjectionTextCallback(const TextCallback& callback) { put(&Hooks::text, callback); }
void DllBridge::InjectionAudioCallback(const AudioCallback& callback) { put(&Hooks::audio, callback); }
void DllBridge::InjectionSkipCallback(const SkipCallback& callback) { put(&Hooks::skip, callback); }
void DllBridge::InjectorGetTextForLabel(const LabelCallback& callback) { put(&Hooks::label, callback); }

const DllBridge::TextCallback& DllBridge::TextPlayableCallback() { return processState<Hooks>().text; }
const DllBridge::AudioCallback& DllBridge::AudioPlayableCallback() { return processState<Hooks>().audio; }
const DllBridge::SkipCallback& DllBridge::SkipPlayableCallback() { return processState<Hooks>().skip; }
const DllBridge::LabelCallback& DllBridge::GetTextForLabel() { return processState<Hooks>().label; }

}  // namespace brelm
