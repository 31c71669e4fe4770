#pragma once
#include <set>
#include <string>

#include "Ground.h"
#include "engine/base/Delegate.h"

namespace brelm {

/// Which voices each actor is speaking.
class PlayerVoices : public Object {
 public:
  /// Tells whether it is new.
  bool Add(int64_t uid, const std::string& voice) { return !voice.empty() && m_speaking.emplace(uid, voice).second; }
  void Remove(int64_t uid, const std::string& voice) { m_speaking.erase({uid, voice}); }

  /// The completion for the sound of a voice that was added. The entry goes before `cb` runs, or when the last copy of
  /// the completion is dropped: however a sound ends, the actor can speak again.
  Delegate<void()> UntilEnd(int64_t uid, const std::string& voice, const Delegate<void()>& cb) {
    return [entry = make<Entry>(this, uid, voice), cb] {
      entry->End();
      if (cb) cb();
    };
  }

 private:
  struct Entry : Object {
    Entry(PlayerVoices* voices, int64_t uid, std::string voice) : voices(voices), uid(uid), voice(std::move(voice)) {}
    ~Entry() override { End(); }
    void End() {
      if (voices) std::exchange(voices, nullptr)->Remove(uid, voice);
    }

    Ptr<PlayerVoices> voices;
    int64_t uid;
    std::string voice;
  };

  std::set<std::pair<int64_t, std::string>> m_speaking;
};

}  // namespace brelm
