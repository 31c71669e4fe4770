#include "ui/hud/items/HeadNameItemBase.h"

#include <utility>

#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/text/UiLabel.h"
#include "lua/calls/PvpCalls.h"
#include "resources/ResourceMgr.h"
#include "schema/wire/shared_cards.h"
#include "ui/BrelmUITools.h"

namespace brelm {
namespace {

/// Widgets stand so many of their units nearer to the camera than the head, which would cut into them.
constexpr float kHeadItemAdvance = 30;

Ptr<Transform> headWidget(const char* assetName, const Ptr<Transform>& parent) {
  const auto widget =
      ResourceMgr::GetInstantiateAsset(RessType::RT_UIItem, assetName, RessStorgeType::RST_Always, parent);
  if (!widget) return nullptr;
  BrelmTools::SetParent(widget->transform(), parent);
  widget->setActive(true);
  return widget->transform();
}

}  // namespace

bool HeadNameItemBase::IsUnmarkedHero(const SceneActor& actor) {
  return actor.m_isHero() && !(actor.IsVehicle() && actor.driveComponent->m_vehicleType == VehicleType::HuZhanChe);
}

// ---- Life

void HeadNameItemBase::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  m_itemType = type;
  m_top = headWidget("NewHeadTopUIView", parent);
  m_rootTrans = BrelmUITools::GetTrans(m_top, "root");
  if (!m_rootTrans) return;
  m_rootTrans->setLocalScale(Vector3::one);
  m_name = AddPart(GetNameItemAssetName());
  m_hp = AddPart(GetHPItemAssetName());
}

HeadNameItemBase::Node HeadNameItemBase::AddPart(const char* assetName) {
  const Node part = assetName && m_rootTrans ? headWidget(assetName, m_rootTrans) : nullptr;
  if (!part) return nullptr;
  BrelmTools::SetLayerRecursive(part, m_top->object()->layer());
  m_parts.add(part);
  return part;
}

HeadNameItemBase::Node HeadNameItemBase::AddExtra(const char* assetName) {
  const Node extra = AddPart(assetName);
  BrelmTools::SetActive(extra, false);
  return extra;
}

void HeadNameItemBase::Init(SceneActor& actor) {
  m_actor = &actor;
  m_serialID = actor.m_SerialID;
  m_monsterData = actor.GetMonsterData();
  BrelmTools::SetLocalPosition(m_rootTrans, m_monsterData->m_hpbarOffset + Vector3::back * kHeadItemAdvance);
  BrelmTools::SetLocalPosition(m_hp, Vector3::zero);
  BrelmTools::SetLocalPosition(m_name, Vector3::zero);
  SetAlpha(1);
}

void HeadNameItemBase::OnRecycle() {
  m_actor = nullptr;
  m_monsterData = nullptr;
  SetAlpha(0);
  BrelmTools::SetPosition(m_top, Vector3::zero);
}

void HeadNameItemBase::Destroy() {
  m_actor = nullptr;
  m_isShowingName = m_isShowingHP = false;
  m_parts.add(m_top);
  for (const Node& widget : std::exchange(m_parts, {})) {
    if (widget) ResourceMgr::DestroyInstance(widget->object());
  }
  m_top = m_rootTrans = m_name = m_hp = nullptr;
}

void HeadNameItemBase::SetAlpha(float alpha) const {
  if (const Ptr<UiWidget> widget = m_top ? m_top->object()->component<UiWidget>() : nullptr) widget->setAlpha(alpha);
}

// ---- Showing

void HeadNameItemBase::ShowName(bool show) {
  m_isShowingName = show && NeedNameItem();
  if (m_isShowingName) UpdateName();
  BrelmTools::SetLocalPosition(m_name, m_isShowingName ? Vector3::zero : ms_outScreenPosition);
}

void HeadNameItemBase::ShowHP(bool show) {
  m_isShowingHP = show && NeedHPItem();
  if (m_isShowingHP) UpdateHp();
  BrelmTools::SetLocalPosition(m_hp, m_isShowingHP ? Vector3::zero : ms_outScreenPosition);
}

// ---- For the kinds

void HeadNameItemBase::Tint::Apply(const Ptr<UiWidget>& widget, const std::string& colour) {
  if (!widget || colour == applied) return;
  applied = colour;
  if (Color read; Color::parse(colour, read)) widget->setColor(read);
}

Ptr<UiLabel> HeadNameItemBase::NameLabel() const {
  const Node node = BrelmUITools::GetTrans(m_name, "name");
  return node ? BrelmTools::GetOrAddComponent<UiLabel>(node->object()) : nullptr;
}

void HeadNameItemBase::ShowPvpTitle(const Node& node) const {
  const auto* card = dynamic_cast<const CardActor*>(m_actor.get());
  const bool hasTitle = card && card->m_ufightTitle;
  BrelmTools::SetActive(node, hasTitle);
  if (node && hasTitle) CSCallLua::BattlePVPSys_SetUFightTitle(node, card->m_cardID, *card->m_ufightTitle);
}

float HeadNameItemBase::HealthRatio() const {
  const VInt most = m_monsterData->m_maxHP();
  return most > VInt::zero ? (m_monsterData->m_currentHPVint() / most).scalar() : 0;
}

}  // namespace brelm
