#pragma once
#include "view/audio/playback/AudioAtmosphereMgr.h"
#include "view/audio/playback/AudioClipPool.h"
#include "view/audio/playback/AudioConfigMgr.h"
#include "view/audio/playback/AudioConstantItemMgr.h"
#include "view/audio/playback/AudioGroupMgr.h"
#include "view/audio/playback/AudioPlayHelper.h"
#include "view/audio/playback/AudioSpecialPlayMgr.h"
#include "view/audio/playback/AudioTemplateMgr.h"
#include "view/audio/playback/SoundHold.h"

namespace brelm {

/// The managers of the audio system. They call each other in a ring, so they come and go together, and each reaches the
/// others through this. What answers late is bound to it `weakly`.
struct AudioManagers : Object {
  /// Sound items stand below the root.
  explicit AudioManagers(const Ptr<Transform>& root) : m_clipPool(*this, root) {}

  AudioConfigMgr m_configMgr;
  AudioTemplateMgr m_templateMgr{m_configMgr};
  AudioClipPool m_clipPool;
  AudioGroupMgr m_groupMgr{*this};
  AudioPlayHelper m_playHelper{*this};
  AudioConstantItemMgr m_constantItemMgr{*this};
  AudioSpecialPlayMgr m_specialMgr{*this};
  AudioAtmosphereMgr m_atmosphereMgr{*this};
  SoundHold m_hold{*this};
};

}  // namespace brelm
