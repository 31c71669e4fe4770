#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// The parts of a model that can swing, a bit for each.
enum class ESpringManagerType {
  None = 0,
  Head = 1,
  Body = 2,
  Arms = 4,
  Legs = 8,
  Ribbon = 16,
  Common = 32,
  Ribbon1 = 64,
  Ribbon2 = 128,
  Ribbon3 = 256,
  Ribbon4 = 512,
  Ribbon5 = 1024,
  AllRibbon = 2000,
};

/// An actor's swinging hair, cloth and limbs.
class SpringBoneSys : public Object {
 public:
  /// Takes the managers in the tree, inactive ones included, and switches them off.
  void Init(const Ptr<SceneObject>& root);
  void ForceStopUpdate(bool stop);
  /// Exactly these parts swing.
  void SetEnable(ESpringManagerType parts, bool smooth);

  ESpringManagerType m_enableState = ESpringManagerType::None;
};

}  // namespace brelm
