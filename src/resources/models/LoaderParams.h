#pragma once
#include <cstdint>

namespace brelm {

// What travels with the loads of a model. Each knows the generation of the loader to which it belongs.

/// A model that has come and waits for its turn to be shown.
struct LoadModelCompleteParam {
  int64_t m_actorSerialID = 0;
  int m_loaderUniqueID = 0;
};

/// The load of an actor's other model, the low or the normal one.
struct LodLoaderParam {
  /// It is the low model that comes together with the first normal one.
  bool m_isLoadLowModelBeforeInst = false;
  bool m_isNormal = false;
  int m_loaderUniqueID = 0;
};

/// The load of a weapon or of what belongs to it.
struct WeaponLoaderParam {
  bool m_isUI = false;
  int m_loaderUniqueID = 0;
};

}  // namespace brelm
