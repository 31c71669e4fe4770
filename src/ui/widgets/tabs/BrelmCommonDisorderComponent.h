#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// The way of a tween and its seconds.
template <class T>
struct TweenWay {
  T from{}, to{};
  float duration = 0, delay = 0;
};
using TweenPositinData = TweenWay<Vector3>;
using TweenAlphaData = TweenWay<float>;

/// Where a button stands, how it comes in, and its template.
struct BrelmCommonDisorderData {
  Vector3 position;
  TweenPositinData tweenPosition;
  TweenAlphaData tweenAlpha;
  Ptr<SceneObject> prefab;
};

/// The name is that of the button: "<template>_<tab id>".
struct DisorderData {
  std::string rootName;
  BrelmCommonDisorderData disorderData;
};

/// The layout of freely placed tabs, kept on the node that they are made under.
class BrelmCommonDisorderComponent : public Component {
 public:
  List<DisorderData> disorderDataList;
  OrderedMap<std::string, BrelmCommonDisorderData> disorderDataDic;

  /// Enters the list into the map; what is there already stays.
  void SaveDisorderDataDic();
  /// Places the node, and sets the tweens that it has.
  static void SetChildRootData(const Ptr<Transform>& child, const BrelmCommonDisorderData& data);

  // ---- For the tools that make templates

  /// Makes the list from the children.
  void GetDisorderDataList();
  void AddPrefabsData() { GetDisorderDataList(); }
  /// Its template is looked for among the siblings of this object, and must be there.
  BrelmCommonDisorderData GetDisorderData(const Ptr<Transform>& child) const;
  /// Makes the children from the list.
  void NewChildRoot();
};

}  // namespace brelm
