#include "battle/compete/CardCompeteTeam.h"
#include "battle/Fight.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/statistics/CFightInfoSys.h"
#include "engine/base/SharedLogic.h"

namespace brelm {

namespace {

int nextTeamID() {
  struct Counter {
    int CurrentIndex = 1;
  };
  return processState<Counter>().CurrentIndex++;
}

}  // namespace

CardCompeteTeam::CardCompeteTeam(CardType type, int64_t rid, SceneActor* actor)
    : ID(nextTeamID()), CType(type), Rid(rid), Actor(actor) {}

bool CardCompeteTeam::IsLocal() const {
  const SharedLogic::ForTheView onlyTold;
  return CType == CardType::Card && Rid == Fight::LocalRid();
}

bool CardCompeteTeam::HasLocalCombiner() const {
  return std::ranges::any_of(MemberList, [](const CardCompeteTeam* member) { return member->IsLocal(); });
}

std::string CardCompeteTeam::GetActorName() const { return Actor ? Actor->name : ""; }

bool CardCompeteTeam::IsCombiner(int64_t rid) const {
  return std::ranges::find(MemberList, rid, &CardCompeteTeam::Rid) != MemberList.end();
}

void CardCompeteTeam::SetActorCamp(CampType camp) const {
  if (CType == CardType::Boss || !Actor || Actor->GetState() <= EnumActorState::EAS_HasDestory) return;
  Actor->SetAttrCompCamp(camp);
  EventSys::AddEvent(EEventType::ChangeActorTeam, static_cast<SceneActor*>(Actor));
}

SceneActor* CardCompeteTeam::Target() const {
  const CardCompeteTeam* target = _targetTeam ? _targetTeam : CardCompeteTeamMgr::Instance()->BossTeam();
  return target ? static_cast<SceneActor*>(target->Actor) : nullptr;
}

void CardCompeteTeam::Aim(CardCompeteTeam* target) {
  const CardCompeteTeam* former = std::exchange(_targetTeam, target);
  if (!IsLocal()) return;
  if (former) CFightInfoSys::Instance()->SetLockTarget(former->Actor, false);
  // His name turns red. The camp stays as it is: all clients go by it.
  for (const CardCompeteTeam* shown : {former, static_cast<const CardCompeteTeam*>(target)}) {
    if (shown && shown->Actor) EventSys::AddEvent(EEventType::ChangeActorTeam, static_cast<SceneActor*>(shown->Actor));
  }
}

void CardCompeteTeam::SetTargetTeam(CardCompeteTeam* target) {
  Aim(target);
  for (CardCompeteTeam* member : walk(MemberList)) member->Aim(target);
}

void CardCompeteTeam::AddCombiner(CardCompeteTeam* team) {
  if (!IsYourCombiner(team)) MemberList.add(team);
}

void CardCompeteTeam::CombineOther(CardCompeteTeam* team) {
  if (!team) return;
  Leader = team;
  team->AddCombiner(this);
  Aim(team->TargetTeam());
}

void CardCompeteTeam::CancelCombine() {
  if (!Leader) return;
  std::exchange(Leader, nullptr)->RemoveCombiner(this);
  Aim(nullptr);
}

void CardCompeteTeam::ClearAllMember() {
  for (CardCompeteTeam* member : List(MemberList)) member->CancelCombine();
}

void CardCompeteTeam::PlayerFail() {
  IsEliminated = true;
  ClearAllMember();
  SetTargetTeam(nullptr);
  CancelCombine();
}

}  // namespace brelm
