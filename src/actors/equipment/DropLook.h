#pragma once
#include "Ground.h"

namespace engine {
class Texture;
class Transform;
}  // namespace engine

namespace brelm {

class BezierCurveAnimation;
class DropActor;
class InstanceObject;
class MonsterData;

/// The effects around one model of a drop: the wrapping in the colour of its quality, the flight to the ground, and
/// the effect with which it will fly to the hero.
class DropLook : public Object {
 public:
  explicit DropLook(DropActor* drop);
  ~DropLook() override;

  void Show(const MonsterData& data);
  /// The model is as it was, and what is still loading will not come.
  void Clear();

 private:
  struct Effect {
    uint32_t loaderId = 0;
    Ptr<InstanceObject> instance;
  };

  void Load(Effect& effect, const std::string& path, const Delegate<void(const Ptr<Transform>&)>& onHung);
  void ShowSoul(int itemID, int quality);
  void PutInSoulCard(const Ptr<Texture>& icon);
  void PutInWrapping(const Ptr<Transform>& effect);
  void AddBezierCurveAnimation();

  DropActor* const m_drop;
  Effect m_dropFx, m_flyFx;
  /// The model's own nodes, while they hang in the wrapping.
  List<Ptr<Transform>> m_wrappedNodes;
  Ptr<BezierCurveAnimation> m_bezierCurveAnim;
};

}  // namespace brelm
