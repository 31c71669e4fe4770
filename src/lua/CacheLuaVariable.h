#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

class SceneBaseMonsterComponent;

/// What the scripts last told about the current map, kept so that nobody asks them every frame.
struct CacheLuaVariable {
  static CacheLuaVariable& Current() { return processState<CacheLuaVariable>(); }

  /// Asks the scripts for all of it; before the creation of a scene ends.
  static void PreEndCreateSceneInit();
  /// The number of a kind of maps; -1 when the scripts do not know the name.
  static int GetEnPworldMapType(const std::string& mapTypeName);

  /// The current battle runs frame by frame with the battle server.
  bool m_isLockStepServer = false;
  /// The part of the scene that brings its monsters, if it has one.
  Ptr<SceneBaseMonsterComponent> m_monsterComponent;
};

}  // namespace brelm
