// How CardCompeteTeamMgr takes a room from the fight through the boxes to its end.
#include "actors/kinds/CollectionActor.h"
#include "battle/Fight.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/battle_modes.h"
#include "schema/wire/battle.h"
#include "schema/wire/shared_items.h"

namespace brelm {

namespace {

/// What `OnBossRoomEnd` says has ended.
constexpr int kFightPhase = 1, kWholeGame = 2;

}  // namespace

void CardCompeteTeamMgr::OnBattleStart(EventArg, EventArg totalTime) {
  if (!isOnMap(MapKind::CARDCOMPETE) || !holds<VInt>(totalTime) || m_room.m_roomState != RoomState::None) return;
  m_room.m_battleTotalTime = unbox<VInt>(totalTime) - _pickBoxTime;
  ChangeRoomState(RoomState::Fight);
}

void CardCompeteTeamMgr::OnNpcDead(EventArg, EventArg) {
  if (BossTeam()) ChangeRoomState(RoomState::PickBox, true);
}

void CardCompeteTeamMgr::ChangeRoomState(RoomState state, bool bossDead) {
  if (static_cast<int>(state) != GetFightState() + 1) return;
  m_room.m_roomState = state;
  if (state == RoomState::PickBox) BattleOver(bossDead);
  if (state == RoomState::GameOver) GameOver();
}

void CardCompeteTeamMgr::BattleOver(bool bossDead) {
  m_room.m_battleTotalTime = _pickBoxTime;
  SetBossDead();
  LayOutBoxes();
  const CardCompeteTeam* owner = BossOwner();
  m_room.m_resultData = {bossDead, GetBossOwnerRid()};
  for (int i = 0; owner && i < owner->MemberCount(); ++i) m_room.m_resultData.add(owner->MemberList[i]->Rid);
  for (const auto& [rid, team] : m_room.ridTeamMap) team->SetTargetTeam(nullptr);
  EventSys::AddEvent(EEventType::OnBossRoomEnd, box(kFightPhase), box(owner ? owner->GetActorName() : std::string()));
  m_room._hasOperation = true;
}

void CardCompeteTeamMgr::SetBossDead() const {
  SceneActor* boss = BossTeam() ? static_cast<SceneActor*>(BossTeam()->Actor) : nullptr;
  if (!boss || !boss->GetCreatureData() || boss->StateType == ActorStateType::Dead) return;
  boss->GetCreatureData()->SetCurrentHP(0);
  Fight::ForceDeath(boss);
}

void CardCompeteTeamMgr::GameOver() const {
  List<Ptr<NumberPair>> picks;
  for (const auto& [rid, picked] : m_room.m_PickBoxRecord) picks.add(make<NumberPair>(rid, picked->idx));
  EventSys::AddEvent(EEventType::OnBossRoomEnd, box(kWholeGame), toValue(picks).object());
}

// ---- Boxes

void CardCompeteTeamMgr::ReFillBoxItemDic(const List<Ptr<AreaBoxItem>>& dataList) {
  m_room.m_ServerPushBoxDic.clear();
  for (const Ptr<AreaBoxItem>& pushed : dataList)
    m_room.m_ServerPushBoxDic[int64_t{pushed->id} * 1000 + pushed->idx] = pushed;
  if (m_room.m_roomState == RoomState::PickBox) LayOutBoxes();
}

void CardCompeteTeamMgr::LayOutBoxes() {
  for (const auto& [key, pushed] : OrderedMap(m_room.m_ServerPushBoxDic)) {
    if (m_room.laidOutBoxes.add(key)) CreateBossRoomBox(key, *pushed);
  }
}

void CardCompeteTeamMgr::CreateBossRoomBox(int64_t key, const AreaBoxItem& pushed) {
  constexpr float kGlowHeight = 0.2f;
  const auto row = Fight::Row<ResBossRoomTransList>(*make<BossRoomTransID>(pushed.idx, pushed.id));
  if (!row || row->pos.count() < 3) return;
  const Vector3 place = VInt3(VInt::Raw(row->pos[0]), VInt::Raw(row->pos[1]), VInt::Raw(row->pos[2])).vec3();
  Box lying{pushed.idx, Fight::Creator().CreateBattleFieldCollection(row->collectionID, static_cast<int>(key), place)};
  lying.effect = ResourceMgr::CreateInstance(RessType::RT_SkillItem, "Fx_monster_baoxiang");
  if (lying.effect && lying.effect->m_GameObject)
    lying.effect->m_GameObject->transform()->setPosition(place + Vector3::up * kGlowHeight);
  m_room.m_boxDic[key] = lying;
}

void CardCompeteTeamMgr::Box::RemoveEffect() const {
  if (effect) ResourceMgr::DestroyInstance(effect);
}

void CardCompeteTeamMgr::OnPlayerPickUpBoxAction(int64_t rid, int64_t boxID) {
  if (!m_room.m_boxDic.contains(boxID) || HasPickedBox(rid)) return;
  const Box taken = m_room.m_boxDic[boxID];
  m_room.m_boxDic.remove(boxID);
  Ptr<AreaBoxItem> content = m_room.m_ServerPushBoxDic.valueOr(boxID, nullptr);
  if (!content) {
    // A later push has dropped it: it is empty.
    content = make<AreaBoxItem>();
    content->idx = taken.idx;
  }
  m_room.m_PickBoxRecord[rid] = content;
  List<Ptr<NumberPair>> items;
  for (const auto& item : content->items) items.add(make<NumberPair>(item->id, item->num));
  EventSys::AddEventNow(EEventType::LockStepPickBox, box(rid), toValue(items).object());
  if (taken.actor) Fight::Creator().Destroy(taken.actor->m_SerialID, true);
  taken.RemoveEffect();
}

}  // namespace brelm
