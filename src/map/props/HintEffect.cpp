#include "map/props/HintEffect.h"

#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void loadHintEffect(const Delegate<void(const Ptr<InstanceObject>&)>& loaded, bool fallBack) {
  constexpr char kName[] = "fx_pati_tishi";
  const InitializeInstanceCallback arrive = [loaded](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    loaded(instance);
  };
  const auto loadPlain = [=](const std::string&, const Ptr<Object>&) {
    if (fallBack) ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, kName, arrive);
  };
  const std::string plain = ResourceMgr::GetRessTypePathWithoutSuffix(RessType::RT_SkillItem, kName);
  ResourceMgr::CreateInstanceAsync(
      QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::PlayerQuality, plain, true), arrive, nullptr,
      loadPlain);
}

void placeHintEffect(const InstanceObject& effect, const Ptr<Transform>& parent, const Vector3& position) {
  if (!effect.m_GameObject) return;
  const Ptr<Transform> node = effect.m_GameObject->transform();
  node->setParent(parent);
  node->setPosition(position);
  node->setLocalScale(Vector3::one);
}

}  // namespace brelm
