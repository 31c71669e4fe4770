#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"

namespace brelm_resource {
struct ResUICommonDisorderTab;
}

namespace brelm {

class BrelmCommonDisorderComponent;
class UIEventData;

/// Buttons that stand where the window's designer has put them, each flying in by its own way. The table
/// ResUICommonDisorderTab says which there are; a row that the layout does not know gets none. They are made of the
/// node "item", or of the one that the row names.
class BrelmCommonDisorderTab : public Component, public EndsEvenUnwoken {
 public:
  using DisorderInitCallBack =
      Delegate<void(const Ptr<Transform>& button, int tabID, int tabType, const std::string& tabName)>;
  /// Only for rows with a `param_0`, which the data carries.
  using DisorderSelectCallBack = Delegate<void(const Ptr<Transform>& button, int tabID, const Ptr<UIEventData>& data)>;

  /// Makes the buttons under the node of that name, which has the layout. Each call makes them once more.
  void Init(const std::string& windowName, const std::string& panelName, const DisorderInitCallBack& initCb,
            const DisorderSelectCallBack& selectCb);
  void PlayTween();
  /// The buttons stay, but answer no more.
  void Reset();

  void onDestroy() override;

 private:
  void AddPrefab(const brelm_resource::ResUICommonDisorderTab& row, const Ptr<Transform>& prefab,
                 const BrelmCommonDisorderComponent& layout);
  void Select(const Ptr<SceneObject>& gb, bool selected, const Ptr<UIEventData>& data);

  Ptr<Transform> m_panelTrans;
  DisorderInitCallBack m_initCb;
  DisorderSelectCallBack m_selectCb;
  OrderedMap<Ptr<Transform>, int> m_indexDic;
};

}  // namespace brelm
