#pragma once
#include <optional>
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"

namespace engine {
class Light;
class Material;
}  // namespace engine

namespace brelm {

/// Three lights that fall on one model alone: a directional one, a second that is directional or a point, and a spot.
/// In every frame it writes them into the model's own materials; the engine's second and third light are switched off.
///
/// A material has one controller. One that loses a material to another, or finds one destroyed, begins anew with what
/// is below its own object.
class CharacterLightController : public Component {
 public:
  /// The second light is a point, or directional.
  enum class EnumLightGroupType { ELGT_DPS = 0, ELGT_DDS = 1 };
  /// In the editor: the path of the template that an object was made from, and the object that stands for it.
  using PrefabPath = Delegate<std::string(const Ptr<SceneObject>& go, Ptr<SceneObject>& prefab)>;
  static PrefabPath& m_getPrefabPathCb() { return Shared().getPrefabPath; }

  /// Again whenever the model below it has changed.
  void InitController();
  void SetTarget(const Ptr<SceneObject>& target);
  void ClearTarget() { m_MaterialInstances.reset(); }
  void ApplyLightParams();
  void InitLightType();

  void onStart() override { InitController(); }
  void onFrame() override { ApplyLightParams(); }
  void onDestroy() override;

  Ptr<Light> m_mainLight, m_secLight, m_thirdLight;
  /// The scale of the model for which the ranges of the lights were chosen.
  float M_DEFAULT_SCALE = 0.82f;
  /// The ranges grow with the model.
  bool m_needSuitScale = false;
  /// Only what the main light's mask names is lit.
  bool m_matchLayer = false;
  EnumLightGroupType m_currentType = EnumLightGroupType::ELGT_DPS;

 private:
  struct State {
    PrefabPath getPrefabPath;
    OrderedMap<Ptr<Material>, Ptr<CharacterLightController>> m_matLightDic;
  };
  static State& Shared();

  void TakeOver(const List<Ptr<Material>>& materials);
  void WriteLights();
  void WriteSecondLight(Material& material, float scale) const;
  void WriteThirdLight(Material& material, float scale) const;

  std::optional<List<Ptr<Material>>> m_MaterialInstances;
};

}  // namespace brelm
