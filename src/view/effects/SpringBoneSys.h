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

/// The swinging hair, cloth and limbs of one model, switched on and off by their kinds.
class SpringBoneSys : public Object {
 public:
  /// Takes the first manager of each kind and switches it off; further ones are left as they are.
  void Init(const List<Ptr<SpringManager>>& managers);
  /// With all that are in the tree, inactive ones included.
  void Init(const Ptr<SceneObject>& root);
  void Clear();

  bool IsEnable(ESpringManagerType type) const;
  /// Exactly these parts swing; with `smooth` they begin stiff.
  void SetEnable(ESpringManagerType mask, bool smooth);
  /// Only a manager of exactly that kind.
  void EnableSingle(ESpringManagerType type, bool enable);
  void SetInSightStatus(bool visible);
  void ForceStopUpdate(bool stop);

  ESpringManagerType m_enableState = ESpringManagerType::None;
  int m_enableSpringNum = 0;

 private:
  OrderedMap<int, Ptr<SpringManager>> m_managerDic;
};

}  // namespace brelm
