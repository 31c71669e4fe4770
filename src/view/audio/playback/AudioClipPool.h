#pragma once
#include "view/audio/playback/AudioPlayItem.h"
#include "view/audio/playback/AudioTemplateMgr.h"

namespace brelm {

struct AudioManagers;

/// A clip that an item waits for, and how it is to begin.
struct AudioClipLoadParam {
  enum class Start {
    /// Where the item was told to stand, after its delay.
    Placed,
    /// Fading in to the volume that the player has chosen.
    AtSetting,
    /// Fading from one volume to another.
    Between,
  };

  Ptr<AudioPlayItem> playItem;
  Start start = Start::Placed;
  float fade = 0, from = 0, to = 0;
  /// It is stored when it has ended, and the completion runs.
  bool isWatched = false;
  Delegate<void()> cb = nullptr;
  // The item's at the time of asking.
  std::string key = {};
  uint32_t request = 0;
};

/// Keeps the clips that were loaded, and lends out copies of them and the items that play them. A sound that has been
/// played before needs no new ones.
class AudioClipPool {
 public:
  using Preloaded = Delegate<void(const std::string&)>;

  AudioClipPool(AudioManagers& audio, const Ptr<Transform>& root) : m_audio(audio), m_rootNode(root) {}

  // ---- Clips
  /// The play helper gets a copy, or none: at once if the clip is there. One load serves all who wait, in their order.
  void FetchClip(AudioClipLoadParam param);
  void StoreClip(const std::string& key, const Ptr<AudioClip>& clip);
  /// Loads at once if need be; 0 when that fails.
  float GetClipLength(const std::string& key);
  /// Sees to so many spare copies. Calls back in any case.
  void PreLoadAudioClip(const std::string& key, int num, const Preloaded& callBack, bool isSync);
  /// Answers all who wait as if their load had failed.
  void FailWaiting();

  // ---- Items
  Ptr<AudioPlayItem> FectchPlayItem(bool allways, const AudioTemplateChoice& choice);
  /// Ends what the item played and gives it another name; the delay is in milliseconds. Tells whether the mixer has the
  /// name's group.
  bool AttachAudioPlayItem(AudioPlayItem& item, const std::string& key, bool isLoop, float delayTime = 0,
                           const Vector3& pos = Vector3::zero, float volume = 1);
  /// Stops the item and takes back its clip, and the item itself unless somebody keeps it.
  void StoreAction(const Ptr<AudioPlayItem>& item);
  void PreWarmAudioPlayItem(int ensureCnt);
  int PooledItems() const { return m_playItemPool.count(); }

  /// Lets go of all clips and of the items that nobody keeps.
  void UnLoadSource();

 private:
  struct Clips {
    /// Never played itself.
    Ptr<AudioClip> source;
    List<Ptr<AudioClip>> spare;
  };
  struct PreloadAudioClipParam {
    int num;
    Preloaded callBack;
  };
  struct Waiting {
    List<AudioClipLoadParam> plays;
    List<PreloadAudioClipParam> preloads;
  };

  /// Nullptr until the clip has been loaded.
  Clips* Find(const std::string& key);
  Clips* Record(const std::string& key, const Ptr<AudioClip>& source);
  Clips* LoadNow(const std::string& key);
  void BeginLoad(const std::string& key);
  void Answer(const std::string& key, const Ptr<AudioClip>& loaded);
  Ptr<AudioClip> TakeCopy(const std::string& key);
  void Complete(const std::string& key, const PreloadAudioClipParam& preload);
  void TakeClipFrom(AudioPlayItem& item);

  AudioManagers& m_audio;
  Ptr<Transform> m_rootNode;
  OrderedMap<std::string, Clips> m_clips;
  OrderedMap<std::string, Waiting> m_loading;
  List<Ptr<AudioPlayItem>> m_playItemPool;
};

}  // namespace brelm
