#include "ui/hud/items/PlainHeadNameItems.h"

#include <algorithm>

#include "actors/data/MonsterData.h"
#include "core/settings/ConstantsData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/text/UiLabel.h"
#include "lua/CacheLuaVariable.h"
#include "ui/BrelmUITools.h"

namespace brelm {
namespace {

constexpr int kArenaBarWidthConstant = 2001352, kMinBarWidthConstant = 2008074, kMaxBarWidthConstant = 2008075;
constexpr int kBarFrameWidth = 4;
constexpr Vector3 kPlainBarPlace(0, -40, 0), kArenaNamePlace(0, -20, 0);

Ptr<Transform> standUp(const Ptr<Transform>& parent, const char* name, const Vector3& place) {
  const Ptr<Transform> node = BrelmUITools::GetTrans(parent, name);
  if (!node) return nullptr;
  node->object()->setActive(true);
  node->setLocalScale(Vector3::one);
  node->setLocalPosition(place);
  return node;
}

void setWidthBelow(const Ptr<Transform>& parent, const char* name, int width) {
  if (const auto widget = BrelmUITools::GetComponentInChild<UiWidget>(parent, name)) widget->setWidth(width);
}

}  // namespace

// ---- The bar

void BarHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  HeadNameItemBase::OnCreate(type, parent);
  m_hpRoot = standUp(m_hp, "HpRoot", kPlainBarPlace);
  m_lowerLayer = standUp(m_hp, "progresshp", Vector3::zero);
  m_upperLayer = standUp(m_hp, "progresshp2", Vector3::zero);
}

void BarHeadNameItem::LayOut(float width, bool isMultiHP) {
  const int whole = truncateTo<int>(width);
  m_isMultiHP = isMultiHP;
  BrelmTools::SetActive(m_hpRoot, true);
  BrelmTools::SetActive(m_lowerLayer, true);
  BrelmTools::SetActive(m_upperLayer, isMultiHP);
  setWidthBelow(m_lowerLayer, "hp", whole);
  setWidthBelow(m_upperLayer, "hp", whole);
  setWidthBelow(m_hpRoot, "gray_bg", whole);
  setWidthBelow(m_hpRoot, "black_bg", whole + kBarFrameWidth);
}

void BarHeadNameItem::SetValues(float lower, float upper) const {
  if (m_lowerLayer) BrelmUITools::SetSlider(m_lowerLayer->object()->component<UiProgressBar>(), lower);
  if (m_upperLayer) BrelmUITools::SetSlider(m_upperLayer->object()->component<UiProgressBar>(), upper);
}

void BarHeadNameItem::UpdateHp() {
  const float most = m_monsterData->m_maxHP().scalar();
  SetValues(most > 0 ? static_cast<float>(m_monsterData->m_currentHP()) / most : 0, 0);
}

// ---- Soldiers

NormalHeadNameItem::NormalHeadNameItem(int minValueConstant, int maxValueConstant)
    : m_HPBarMinValue(ConstantsData::GetValue(minValueConstant)),
      m_HPBarMaxValue(ConstantsData::GetValue(maxValueConstant) / 2) {}

void NormalHeadNameItem::Init(SceneActor& actor) {
  BarHeadNameItem::Init(actor);
  FitToMaximum();
}

void NormalHeadNameItem::FitToMaximum() {
  const auto narrow = static_cast<float>(ConstantsData::GetIntValue(kMinBarWidthConstant));
  const auto wide = static_cast<float>(ConstantsData::GetIntValue(kMaxBarWidthConstant));
  m_maxHP = m_monsterData->m_maxHP().scalar();
  if (m_maxHP <= m_HPBarMinValue) return LayOut(narrow, /*isMultiHP=*/false);
  if (m_maxHP > m_HPBarMaxValue) return LayOut(wide, /*isMultiHP=*/true);
  LayOut(lerp(narrow, wide, (m_maxHP - m_HPBarMinValue) / (m_HPBarMaxValue - m_HPBarMinValue)), /*isMultiHP=*/false);
}

void NormalHeadNameItem::UpdateHp() {
  if (m_isMultiHP && m_monsterData->m_maxHP().scalar() != m_maxHP) FitToMaximum();
  const float segment = std::max(m_HPBarMaxValue, m_maxHP / 2);
  if (!m_isMultiHP || segment <= 0) return BarHeadNameItem::UpdateHp();
  const float segments = static_cast<float>(m_monsterData->m_currentHP()) / segment;
  SetValues(clamp01(segments), clamp01(segments - 1));
}

void NewEnemyNormalHeadNameItem::ShowHP(bool show) {
  constexpr MonsterTypeEnum kThings[] = {MonsterTypeEnum::Item, MonsterTypeEnum::NoHard, MonsterTypeEnum::Drop};
  NormalHeadNameItem::ShowHP(show && m_monsterData && m_monsterData->m_hurtType &&
                             std::ranges::count(kThings, m_monsterData->m_type) == 0);
}

void NewFriendNormalHeadNameItem::ShowHP(bool show) {
  NormalHeadNameItem::ShowHP(show && m_monsterData && !CacheLuaVariable::GetMapTypeState(MapKind::WHEELWAR));
}

// ---- The arena

void ArenaHeadNameItem::Init(SceneActor& actor) {
  BarHeadNameItem::Init(actor);
  if (const Ptr<UiLabel> label = NameLabel()) {
    label->transform()->setLocalPosition(kArenaNamePlace);
    label->setText(m_monsterData->m_name);
  }
  LayOut(ConstantsData::GetValue(kArenaBarWidthConstant), /*isMultiHP=*/false);
}

void NewFriendArenalHeadNameItem::Init(SceneActor& actor) {
  for (const Node& child : m_hp ? m_hp->children() : List<Node>()) BrelmTools::SetActive(child, false);
  ArenaHeadNameItem::Init(actor);
}

}  // namespace brelm
