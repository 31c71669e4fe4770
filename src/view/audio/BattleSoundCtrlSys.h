#pragma once
#include <deque>
#include <string>

#include "core/systems/TCoreSystem.h"
#include "engine/math/Rotation.h"

namespace brelm {

/// Stands between a crowd's cries and the audio system. Requests for one sound from one cell of a grid around the hero
/// become a single, louder play; those leave in a batch every tenth of a second, and begin five to a frame.
class BattleSoundCtrlSys : public TCoreSystem<BattleSoundCtrlSys>, public IUpdateable {
 public:
  static constexpr float ms_updateInterval = 0.1f;
  static constexpr int ms_playCntPerFrame = 5;

  /// False when the sound must not follow so soon on the caller's last one, played at that game time.
  bool Play(const std::string& clip, const Vector3& pos, float volume = 1, const Delegate<void()>& completion = nullptr,
            double lastPlayTime = 0);
  /// Seconds that must pass between two plays of one caller.
  static float GetSoundLimitTime(const std::string& clip);
  /// The cell of a place, in the camera's frame, and the middle of a cell.
  int GetPosKey(const Vector3& position) const;
  Vector3 KeyToPos(int key) const;
  /// Drops all that has not begun, with its completions.
  void Clear();

  void Init() override;
  void Update() override;
  void Release() override { Clear(); }

 private:
  struct BattleSoundInfo {
    int m_posKey, m_cnt;
    /// That of the first request.
    float m_volume;
    std::string m_soundName;
    Delegate<void()> m_finishCB;
  };
  struct BattleSoundPlayInfo {
    float m_volume;
    Vector3 m_pos;
    std::string m_soundName;
    Delegate<void()> m_finishCB;
  };

  void UpdatePositionData();
  void EnqueueSoundPlay();
  void OnPlaySound();

  float ms_grildSize = 0, ms_volumeBase = 0, ms_volumeAdd = 0;
  float m_curUpdateTime = 0;
  Vector3 m_currentHeroPos;
  Rotation m_currentCameraRotate;
  /// A batch has a few dozen entries at most, and keeps its memory.
  List<BattleSoundInfo> m_playCache;
  std::deque<BattleSoundPlayInfo> m_soundPlayQueue;
  OrderedMap<std::string, float> m_soundPlayTimeLimitDic;
};

}  // namespace brelm
