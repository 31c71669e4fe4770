#include "ui/hud/items/EnemyEliteHeadNameItems.h"

#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "core/settings/Constants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/text/UiLabel.h"
#include "lua/CacheLuaVariable.h"
#include "ui/BrelmUITools.h"

namespace brelm {

void NewEnemyEliteHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  NewEliteHeadNameItem::OnCreate(type, parent);
  m_collapseTrans = BrelmUITools::GetTrans(m_name, "CollapseIcon");
  m_taskIcon = AddExtra("TopNameLeftIconItem");
}

void NewEnemyEliteHeadNameItem::Init(SceneActor& actor) {
  NewEliteHeadNameItem::Init(actor);
  const MonsterData& data = *m_monsterData;
  m_needXP = data.m_maxPABodyValue() != VInt::zero && !data.m_isCardCombo;
  BrelmUITools::SetLabel(NameLabel(), actor.m_isPlayer() ? actor.name : data.m_name);
  BrelmTools::SetActive(BrelmUITools::GetTrans(m_name, "Main"),
                        CacheLuaVariable::Shared().m_isPeakednessPVP && data.m_isCardCombo);
  BrelmTools::SetActive(m_xpTrans, m_needXP);
  // One without armour would keep it from the actor before him, who may well have died in his collapse.
  BrelmTools::SetActive(m_collapseTrans, false);
  ShowMark(actor);
  BrelmTools::SetActive(m_taskIcon, false);
  m_task.reset();
}

void NewEnemyEliteHeadNameItem::ShowMark(const SceneActor& actor) const {
  const bool isCard = dynamic_cast<const CardActor*>(&actor);
  const int quality = isCard ? 0 : m_monsterData->m_quality;
  const Node marks = BrelmUITools::GetTrans(m_hp, "HpRoot");
  BrelmTools::SetActive(BrelmUITools::GetTrans(marks, "markPlayer"), isCard);
  BrelmTools::SetActive(BrelmUITools::GetTrans(marks, "markBoss"), quality == Constants::BOSS_MIN_QUALITY);
  BrelmTools::SetActive(BrelmUITools::GetTrans(marks, "markElite"),
                        quality >= Constants::ELITE_MIN_QULITY && quality < Constants::BOSS_MIN_QUALITY);
}

void NewEnemyEliteHeadNameItem::Update() {
  if (!m_actor || !m_isShowingName || !m_isShowingHP || !m_needXP || !m_actor->PABodyComponent) return;
  BrelmTools::SetActive(m_collapseTrans, m_actor->PABodyComponent->isInCollapse);
  UpdateArmourBar();
}

void NewEnemyEliteHeadNameItem::ShowName(bool show) {
  BrelmUITools::Show(m_taskIcon, show && m_task);
  NewEliteHeadNameItem::ShowName(show);
}

void NewEnemyEliteHeadNameItem::SetTaskIconState(int type, int num) {
  const std::pair task(type, num);
  if (std::exchange(m_task, task) == task) return;
  BrelmTools::SetActive(m_taskIcon, true);
  // It was parked when the name came without a task.
  BrelmUITools::Show(m_taskIcon, m_isShowingName);
  const Node icons = BrelmUITools::GetTrans(m_taskIcon, "LeftIcon");
  const Node icon1 = BrelmUITools::GetTrans(icons, "icon1"), icon2 = BrelmUITools::GetTrans(icons, "icon2");
  BrelmTools::SetActive(icon1, type == 2);
  BrelmTools::SetActive(icon2, type == 1);
  const Node number = BrelmUITools::GetTrans(type == 1 ? icon2 : icon1, "num");
  BrelmTools::SetActive(number, num > 0);
  if (num > 0) BrelmUITools::SetLabel(number, concat(num));
}

void NewEnemyPVPHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  NewEnemyEliteHeadNameItem::OnCreate(type, parent);
  m_pvpTitleTrans = AddExtra("PVPTItleItem");
}

void NewEnemyPVPHeadNameItem::Init(SceneActor& actor) {
  NewEnemyEliteHeadNameItem::Init(actor);
  ShowPvpTitle(m_pvpTitleTrans);
}

}  // namespace brelm
