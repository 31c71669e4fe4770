#pragma once
#include "Ground.h"

namespace engine {
class SpringManager;
class SceneObject;
}  // namespace engine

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
  /// None of them swings yet.
  void Init(const List<Ptr<SpringManager>>& managers);
  void Clear();
  void SetInSightStatus(bool isInSight);
  /// Takes the managers in the tree, inactive ones included, and switches them off.
  void Init(const Ptr<SceneObject>& root);
  void ForceStopUpdate(bool stop);
  /// Exactly these parts swing.
  void SetEnable(ESpringManagerType parts, bool smooth);

  ESpringManagerType m_enableState = ESpringManagerType::None;
  int m_enableSpringNum = 0;
};

}  // namespace brelm
