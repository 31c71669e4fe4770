#include "ui/hud/items/NewEliteHeadNameItem.h"

#include <utility>

#include "actors/SceneActor.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/BrelmUITools.h"
#include "ui/hud/HeadNameDepthMgr.h"

namespace brelm {
namespace {

constexpr int kFrontItemDepth = 100, kDepthPerItem = 10;
constexpr float kAsGoodAsFull = 0.999f;
constexpr Vector3 kEliteBarPlace(0, -20, 0);

}  // namespace

void NewEliteHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  HeadNameItemBase::OnCreate(type, parent);
  if (!m_top) return;
  m_rootPanel = BrelmTools::GetOrAddComponent<UiPanel>(m_top->object());
  m_rootPanel->keepsSoftEdgeFree = false;
  BrelmTools::SetLocalPosition(BrelmUITools::GetTrans(m_hp, "HpRoot"), kEliteBarPlace);
  m_hpProgressBar = BrelmUITools::GetComponentInChild<UiProgressBar>(m_hp, "progresshp");
  m_xpProgressBar = BrelmUITools::GetComponentInChild<UiProgressBar>(m_hp, "progressxp");
  m_xpTrans = BrelmUITools::GetTrans(m_hp, "progressxp");
  m_xpLowWarningTrans = BrelmUITools::GetTrans(m_xpTrans, "line");
  m_tweenAlpha = BrelmUITools::GetComponentInChild<TweenAlpha>(m_xpTrans, "line");
}

void NewEliteHeadNameItem::Init(SceneActor& actor) {
  HeadNameItemBase::Init(actor);
  BrelmTools::SetActive(m_top, true);
  if (m_headNameDepth && m_headNameDepth->m_actorSerialID == actor.m_SerialID) return;
  ReleaseDepth();
  m_headNameDepth = HeadNameDepthMgr::Instance()->CreateHeadNameDepthVo(actor.m_SerialID);
}

void NewEliteHeadNameItem::OnRecycle() {
  ReleaseDepth();
  BrelmTools::SetActive(m_top, false);
  HeadNameItemBase::OnRecycle();
}

void NewEliteHeadNameItem::Destroy() {
  ReleaseDepth();
  m_rootPanel = nullptr;
  HeadNameItemBase::Destroy();
}

void NewEliteHeadNameItem::ReleaseDepth() {
  const Ptr<HeadNameDepthVo> record = std::exchange(m_headNameDepth, nullptr);
  if (const auto& depths = HeadNameDepthMgr::InstanceIfExists()) depths->ReleaseHeadNameDepthVo(record);
}

void NewEliteHeadNameItem::UpdateHeadNameDepth(const Vector3& cameraPos) {
  if (!m_headNameDepth) return;
  m_headNameDepth->Update(cameraPos, m_actor->GetPosition());
  const int index = m_headNameDepth->m_sortIndex;
  SetDepth(index < 0 ? 0 : kFrontItemDepth - kDepthPerItem * index);
}

void NewEliteHeadNameItem::SetDepth(int depth) {
  if (m_name) SetWidgetDepth(m_name, depth);
  if (m_hp) SetWidgetDepth(m_hp, depth);
}

void NewEliteHeadNameItem::SetWidgetDepth(const Node&, int depth) {
  if (m_rootPanel) m_rootPanel->depth = depth;
}

void NewEliteHeadNameItem::UpdateHp() { BrelmUITools::SetSlider(m_hpProgressBar, HealthRatio()); }

void NewEliteHeadNameItem::UpdateArmourBar() const {
  const float armour = m_actor->PABodyValueRatio().scalar();
  const bool isBroken = m_actor->PABodyComponent->isInCollapse;
  BrelmUITools::SetSlider(m_xpProgressBar, armour);
  BrelmTools::SetActive(m_xpLowWarningTrans, isBroken);
  if (!isBroken || !m_tweenAlpha) return;
  if (armour > kAsGoodAsFull) return m_tweenAlpha->setEnabled(false);
  if (!m_tweenAlpha->enabled()) m_tweenAlpha->play();
}

}  // namespace brelm
