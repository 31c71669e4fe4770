#include "battle/triggers/kinds/staging/InterfaceTriggers.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/TaskGuideEvent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

namespace {

/// What a card carries, and where.
struct ProtectParam {
  LifePtr<CardActor> m_parentActor;
  std::string m_boneName;
  Vector3 m_pos, m_angle;

  void operator()(const Ptr<InstanceObject>& prop) const {
    if (!m_parentActor || !m_parentActor->viewComponent) return GameActorMgrHelper::DestroyInstance(prop);
    ActorDisplayComponent& display = *m_parentActor->viewComponent;
    const Ptr<Transform>& place = prop->m_GameObject->transform();
    if (m_boneName.empty()) {
      place->setParent(display.ActorTransform());
      return place->setLocalPosition(Vector3::up * display.m_mainModelComponent->height.scalar());
    }
    display.SetParent(place, m_boneName, false);
    if (m_pos != Vector3::zero) place->setLocalPosition(m_pos);
    place->setLocalEulerAngles(m_angle);
  }
};

template <class T>
Ptr<ScriptTable> luaArray(const std::vector<T>& values) {
  const Ptr<ScriptTable> array = CLuaSys::Instance()->NewLuaTable();
  for (size_t i = 0; i < values.size(); ++i) array->set(i + 1, values[i]);
  return array;
}

}  // namespace

bool HideOrShowPlayUITrigger::Execute() {
  Staging::HidePlayUI(Number(0) == 0);
  if (Number(0) != 0) EventSys::AddEventNow(EEventType::UI_Msg_PlayUIHide, box(true));
  return false;
}

bool SceneActiveTrigger::Execute() {
  if (Flag(1)) EventSys::AddEventNow(EEventType::ShowUIMaskTransit, box(true));
  if (Number(2) >= 1) EventSys::AddEventNow(EEventType::SetMainUIActive, box(Number(2) == 2));
  const Ptr<SceneObject> tagged = SceneObject::findByTag(Text(0));
  if (!tagged || Text(1).empty()) return false;

  List<std::string> reported;
  if (tagged->name() == Text(1)) {
    tagged->setActive(Flag(0));
    reported = {Text(1), Text(0)};
  } else {
    reported = {Text(0)};
    for (const std::string& name : splitText(Text(1), ",")) {
      reported.add(name);
      const Ptr<Transform> child = BrelmUITools::GetTrans(tagged->transform(), name);
      if (!child) continue;
      child->object()->setActive(Flag(0));
      Staging::RefreshBlock(child->object(), tagged);
    }
  }
  EventSys::AddEvent(EEventType::SetSceneObjectActive, box(Flag(0)), toValue(reported).object());
  return false;
}

bool ShowActorsViewTrigger::Execute() {
  SceneActor* centre = ActorBehaviorTools::GetActorByMonsterID(Number(0));
  if (!centre || !centre->behaviorComponent || !centre->behaviorComponent->AIAgent()) return false;
  List<SceneActor*> around = Fight::Actors().GetAllActors();
  around.removeIf([&](SceneActor* actor) {
    return ActorBehaviorTools::GetDisToTarget(actor, centre) >= VInt(Number(1)) * Constants::VALUE_RATIO_VINT;
  });
  Fight::Actors().ShowSpecifiedActors(around, Number(2) * 0.001f);
  return false;
}

bool ActorMeshTrigger::Execute() {
  const bool isWhole = Flag(0) && Flag(1);
  for (SceneActor* actor : Staging::MonsterOrHeroes(Number(2), Owner().m_hidden)) {
    actor->SetIsShield(!Flag(0));
    Fight::SetInputEnabled(actor, Flag(1));
    if (!isWhole && actor->GetSceneActorType() == ActorType::Player) Owner().m_hidden.add(actor);
  }
  return false;
}

bool MonsterWarningTrigger::Execute() {
  Staging::SetWindow(Staging::kBossWindow, Flag(0), Number(1));
  return false;
}

bool ShowProtectFriendTrigger::Execute() {
  Ptr<ScriptTable> panel;
  if (Flag(0)) {
    const List<int> steps = Fight::ParseList(Text(0));
    const auto faces = splitText(Text(1), ",");
    if (steps.size() != faces.size()) {
      Log::error("生命值数组 和 emoji数组 长度不一致");
      return false;
    }
    panel = CLuaSys::Instance()->NewLuaTable();
    panel->set("monsterId", Number(1));
    panel->set("redLineHp", Number(2));
    panel->set("hpArr", luaArray(steps));
    panel->set("emojiArr", luaArray(faces));
  }
  EventSys::AddEvent(EEventType::UI_Msg_ShowProtectFriendView, box(Flag(0)), panel);
  return true;
}

bool PlayerShowTaskGuideTrigger::Execute() {
  const SharedLogic::ForTheView onlySeen;
  const List<CardActor*> cards = BattleTeamMgr::Instance()->GetAllCards();
  // Into a shared battle the server brings them when it likes.
  if (cards.empty() && !Fight::IsLockStep())
    Log::error(concat("[触发器]玩家脚下指引箭头触发器配置错误:这个触发器必须在场景加载完后触发 id:", m_config->ID));
  for (CardActor* card : cards)
    card->HandleTaskGuide(Flag(0), Flag(1), TaskGuideEvent::TaskGuideType::NavPositionIDList, Vector3::zero, 0,
                          Text(0));
  return false;
}

bool ClearMapGlitterTrigger::Execute() {
  for (const int marker : m_config->numParam) EventSys::AddEvent(EEventType::MiniMapGlitter, box(marker), box(false));
  return true;
}

bool BaoFengProgressTrigger::Execute() {
  if (!m_config->strParam.empty()) RegisterBaoFengProgress();
  return true;
}

void BaoFengProgressTrigger::RegisterBaoFengProgress() {
  const SharedLogic::ForTheView onlySeen;
  if (!BrelmWindowMgr::Instance()->CheckWindowOpen("PlayUIWindow"))
    return Owner().After(1, weakly(this, &BaoFengProgressTrigger::RegisterBaoFengProgress));
  EventSys::AddEvent(EEventType::AddBaoFengProgressShow, toValue(m_config->strParam).object());
}

bool PrepareBeginScenarioTrigger::Execute() {
  constexpr int kWithoutInput = 4, kAvoidHits = 5;
  if (Number(0) == kWithoutInput) EventSys::AddEvent(EEventType::EnableControllerInput, box(false));
  if (!Flag(0) || Number(1) != kAvoidHits || Text(0).empty()) return false;
  const SharedLogic::ForTheView onlySeen;
  const auto vector = [this](int text) { return Fight::ParseVector(Text(text)).value_or(Vector3::zero); };
  for (CardActor* card : BattleTeamMgr::Instance()->GetFightCards())
    Staging::Load(*this, ResourcePathConst::ENEMY_MONSTER_PATH + Text(0),
                  ProtectParam{card, Text(1), vector(2), vector(3)});
  return false;
}

}  // namespace brelm
