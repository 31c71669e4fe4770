#include "ui/widgets/tabs/BrelmCommonDisorderComponent.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/tweens/TweenPosition.h"

namespace brelm {

namespace {

template <class Kind, class T>
void readWay(const Ptr<Transform>& node, TweenWay<T>& way) {
  if (const auto tween = node->object()->component<Kind>())
    way = {tween->from, tween->to, tween->duration, tween->delay};
}

template <class Kind, class T>
void writeWay(const Ptr<Transform>& node, const TweenWay<T>& way) {
  const auto tween = node->object()->component<Kind>();
  if (!tween) return;
  tween->from = way.from;
  tween->to = way.to;
  tween->duration = way.duration;
  tween->delay = way.delay;
}

}  // namespace

void BrelmCommonDisorderComponent::SaveDisorderDataDic() {
  for (const DisorderData& entry : disorderDataList) disorderDataDic.add(entry.rootName, entry.disorderData);
}

void BrelmCommonDisorderComponent::SetChildRootData(const Ptr<Transform>& child, const BrelmCommonDisorderData& data) {
  child->setLocalPosition(data.position);
  writeWay<TweenPosition>(child, data.tweenPosition);
  writeWay<TweenAlpha>(child, data.tweenAlpha);
}

void BrelmCommonDisorderComponent::GetDisorderDataList() {
  disorderDataList.clear();
  disorderDataDic.clear();
  for (const auto& child : transform()->children())
    disorderDataList.add({child->object()->name(), GetDisorderData(child)});
}

BrelmCommonDisorderData BrelmCommonDisorderComponent::GetDisorderData(const Ptr<Transform>& child) const {
  BrelmCommonDisorderData data;
  data.position = child->localPosition();
  readWay<TweenPosition>(child, data.tweenPosition);
  readWay<TweenAlpha>(child, data.tweenAlpha);
  const std::string& name = child->object()->name();
  data.prefab = transform()->parent()->find(name.substr(0, name.find('_')))->object();
  return data;
}

void BrelmCommonDisorderComponent::NewChildRoot() {
  for (const auto& [name, data] : disorderDataList) {
    Ptr<Transform> child = transform()->find(name);
    if (!child) {
      child = data.prefab->clone(transform())->transform();
      child->setLocalScale(Vector3::one);
      child->object()->setName(name);
      child->object()->setActive(true);
    }
    SetChildRootData(child, data);
  }
}

}  // namespace brelm
