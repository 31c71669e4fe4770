#include "battle/triggers/conditions/EventConditions.h"
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/ScenarioCalls.h"
#include "lua/calls/TeamPveCalls.h"
#include "schema/map/map_file.h"
#include "ui/BrelmUITools.h"

namespace brelm {

namespace {

/// Empty entries match anything, and so do those that the event does not have.
bool CheckStrList(const List<std::string>& given, const List<std::string>& wanted) {
  for (int i = 0; i < std::min(given.count(), wanted.count()); ++i) {
    if (!wanted[i].empty() && wanted[i] != given[i]) return false;
  }
  return true;
}

/// The scripts count it by their own client's clock.
int secondsOfFight() { return Fight::IsLockStep() ? Fight::Time().scalari() : CSCallLua::ScenarioSys_GetFubenTime(); }

}  // namespace

bool CheckParamIsZeroOrEqualsCondition::Holds(const Question& q) {
  if (q.Number(1) == 0) {
    return q.EventOrHistory(q.trigger.reqMapItem() ? Fight::State() : nullptr, [&](EventArg collider, EventArg) {
      return argNumber(collider) && (q.Number(0) == 0 || argNumber(collider) == q.Number(0));
    });
  }
  return q.EventOrHistory(Fight::State(), [&](EventArg collider, EventArg actor) {
    return argNumber(collider) == q.Number(1) && argNumber(actor) &&
           Fight::IsMonster(Fight::Actors().GetActorByID(*argNumber(actor)), q.Number(0));
  });
}

bool CheckNumEventArgs2Condition::Holds(const Question& q) {
  const auto wanted = splitText(q.Text(0), ";");
  if (wanted.size() != 2) return true;
  const auto& point = q.trigger.reqMapItem();
  return q.EventOrHistory(point ? point->GetState() : nullptr, [&](EventArg pass, EventArg batch) {
    return argNumber(pass) == Fight::Parse<int>(wanted[0]).value_or(0) &&
           argNumber(batch) == Fight::Parse<int>(wanted[1]).value_or(0);
  });
}

bool CheckNameCondition::Holds(const Question& q) {
  return q.EventOrHistory(Fight::State(), [&](EventArg name, EventArg number) {
    if (const auto names = argList<std::string>(name)) return CheckStrList(*names, q.config.StrParam);
    const std::string* text = argText(name);
    return text && *text == q.Text(0) && (!argNumber(number) || q.Number(0) == 0 || argNumber(number) == q.Number(0));
  });
}

bool IntEqualCondition::Holds(const Question& q) {
  const int compared = q.Number(2);
  if (compared < 0 || compared > 2) return false;
  return (compared < 1 || argNumber(q.param1) == q.Number(0)) && (compared < 2 || argNumber(q.param2) == q.Number(1));
}

bool CheckParam1IntCondition::Holds(const Question& q) {
  return q.EventOrHistory(Fight::State(), [&](EventArg number, EventArg) { return argNumber(number) == q.Number(0); });
}

bool CheckClearMonsterByIDCondition::Holds(const Question& q) {
  const auto cleared = argNumber(q.param1);
  return cleared ? *cleared == q.Number(0) : Fight::CountAlive(q.Number(0)) == 0;
}

bool CheckSceneMarkTrigger::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  return std::ranges::all_of(
      q.config.NumParam, [](int id) { return id == 0 || CFightInfoSys::Instance()->CheckSceneMarkTriggerByID(id); });
}

bool CheckSceneObjectStateCondition::Holds(const Question& q) {
  const bool wantsActive = q.Number(0) == 1;
  List<std::string> names(splitText(q.Text(1), ","));
  if (q.param1 && q.param2) {
    names.insertAt(0, std::string(q.Text(0)));
    return argFlag(q.param1) == wantsActive && argList<std::string>(q.param2) == names;
  }
  const Ptr<SceneObject> tagged = SceneObject::findByTag(q.Text(0));
  if (!tagged) return false;
  if (tagged->name() == q.Text(1)) return tagged->activeSelf() == wantsActive;
  return std::ranges::all_of(names, [&](const std::string& name) {
    const Ptr<Transform> child = BrelmUITools::GetTrans(tagged->transform(), name);
    return !child || child->object()->activeSelf() == wantsActive;
  });
}

bool TeamPVESLBatchCondition::Holds(const Question& q) {
  return CSCallLua::TeamPVEFightView_GetCurBatch() - 1 == q.Number(0);
}

bool TeamPVESLOwnScoreCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  const SharedLogic::ForTheView onlyShown;
  if (CSCallLua::TeamPVEFightView_GetCurOwnScore() < q.Number(0)) return false;
  CSCallLua::TeamPVEFightView_SetCurBoxID(q.Number(0));
  return true;
}

bool TeamPVESLScoreCondition::Holds(const Question& q) {
  using namespace CSCallLua;
  constexpr int kLastLayer = 8;
  if (!TeamPVEFightView_GetCanBeginNextPass()) return false;
  if (TeamPVEFightView_GetCurLayerCount() != kLastLayer && TeamPVEFightView_GetCurScore() < q.Number(0)) return false;
  TeamPVEFightView_SetCanTriggerNextState(false);
  return true;
}

bool CheckTimeCondition::Holds(const Question& q) {
  if (const auto left = argNumber(q.param1)) IsTimeOver = *left < 1;
  return IsTimeOver;
}

bool CheckBossDoorActiveCondition::Holds(const Question& q) {
  if (const std::string* ids = argText(q.param1)) m_bossIds = *ids;
  if (!m_bossIds || !Fight::AreSameIDs(q.Text(0), *m_bossIds)) return false;
  if (const int64_t rid = argNumber(q.param2).value_or(0))
    EventSys::AddEventNow(EEventType::BossDoorActiveRid, q.param1, box(rid));
  return true;
}

bool CheckColliderInTimeCondition::Holds(const Question& q) {
  const float limit = q.Number(0) * 0.001f;
  const bool mustBeLate = q.Number(3) == 1;
  const std::pair arrival(q.Number(1), q.Number(2));
  if (q.HasEvent()) {
    const auto actor = argNumber(q.param2);
    if (!actor || argNumber(q.param1) != q.Number(1)) return false;
    if (q.Number(2) != (BattleTeamMgr::Instance()->CheckIsMainCard(*actor) ? 0 : 1)) return false;
    if (!colliderTimes.contains(arrival)) return ((colliderTimes[arrival] = secondsOfFight()) < limit) != mustBeLate;
  }
  return colliderTimes.contains(arrival) && (colliderTimes[arrival] <= limit) != mustBeLate;
}

}  // namespace brelm
