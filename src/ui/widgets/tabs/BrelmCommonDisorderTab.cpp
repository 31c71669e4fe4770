#include "ui/widgets/tabs/BrelmCommonDisorderTab.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/widgets/UiWidget.h"
#include "lua/calls/WindowCalls.h"
#include "schema/tables/interface.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "ui/events/WindowEventLister.h"
#include "ui/widgets/tabs/BrelmCommonDisorderComponent.h"

namespace brelm {

void BrelmCommonDisorderTab::Init(const std::string& windowName, const std::string& panelName,
                                  const DisorderInitCallBack& initCb, const DisorderSelectCallBack& selectCb) {
  const Ptr<Transform> defaultPrefab = BrelmUITools::GetTrans(transform(), "item");
  m_panelTrans = BrelmUITools::GetTrans(transform(), panelName);
  m_initCb = initCb;
  m_selectCb = selectCb;
  const auto layout = m_panelTrans->object()->component<BrelmCommonDisorderComponent>();
  if (!layout)
    return Log::error(
        "窗口上生成预制的节点没有添加BrelmCommonDisorderComponent组件，记得添加完组件后编辑一下子节点数据");
  layout->SaveDisorderDataDic();

  for (const auto& row : TableLoader::Instance()->GetTable<ResUICommonDisorderTabList>()) {
    const bool isOpen = row->OpenFunctionID == 0 || CSCallLua::CheckFunctionOpenById(row->OpenFunctionID);
    if (!isOpen || row->WindowName != windowName) continue;
    const auto prefab = row->PrefabName.empty() ? defaultPrefab : BrelmUITools::GetTrans(transform(), row->PrefabName);
    if (!prefab) {
      Log::error(concat("The tab ", row->ID, " of ", windowName, " lacks its template ", row->PrefabName));
      continue;
    }
    BrelmTools::SetActive(prefab, false);
    AddPrefab(*row, prefab, *layout);
  }
  BrelmTools::SetActive(defaultPrefab, false);
}

void BrelmCommonDisorderTab::AddPrefab(const ResUICommonDisorderTab& row, const Ptr<Transform>& prefab,
                                       const BrelmCommonDisorderComponent& layout) {
  const std::string name = concat(prefab->object()->name(), "_", row.TabID);
  const BrelmCommonDisorderData* data = layout.disorderDataDic.get(name);
  if (!data) return;

  const Ptr<SceneObject> button = prefab->object()->clone(m_panelTrans);
  button->setName(name);
  button->transform()->setLocalScale(Vector3::one);
  button->setActive(true);
  BrelmCommonDisorderComponent::SetChildRootData(button->transform(), *data);
  if (const auto widget = button->component<UiWidget>(); widget && button->component<TweenAlpha>())
    widget->setAlpha(data->tweenAlpha.from);
  if (m_initCb) m_initCb(button->transform(), row.TabID, row.TabUIType, row.TabName);

  m_indexDic[button->transform()] = row.TabID;
  if (const auto trigger = button->component<UIBrEventTigger>(); trigger && !row.param_0.empty()) {
    trigger->SetEventData(row.TabID, row.param_0);
    WindowEventLister::Instance()->RegisterOnSelect(button, weakly(this, &BrelmCommonDisorderTab::Select));
  }
}

void BrelmCommonDisorderTab::Select(const Ptr<SceneObject>& gb, bool selected, const Ptr<UIEventData>& data) {
  if (!selected || !gb || !m_selectCb) return;
  if (const int* tabID = m_indexDic.get(gb->transform())) m_selectCb(gb->transform(), *tabID, data);
}

void BrelmCommonDisorderTab::PlayTween() { BrelmUITools::PlayTweens(m_panelTrans, true, true, true); }

void BrelmCommonDisorderTab::Reset() {
  m_panelTrans = nullptr;
  m_initCb = nullptr;
  m_indexDic.clear();
}

void BrelmCommonDisorderTab::onDestroy() {
  Reset();
  m_selectCb = nullptr;
}

}  // namespace brelm
