/*
 * Shows tips over actors, such as a task to take or a building to collect from, and the mark of
 * the selected NPC. What is known is kept apart from what is shown: tips are remembered by NPC or
 * serial id, and their objects exist only for actors in view, so a tip can return when its actor
 * does. Scripts announce changes through NoteTask and NoteBuilding, and AddOrUpdateHeadTip picks
 * one tip and loads its object. PlaceTips then moves and scales the objects. The selection has a
 * single object that is reused and hangs on the NPC's model while it shows.
 */
#include "ui/hud/HeadTips.h"

#include <algorithm>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/MoveState.h"
#include "core/settings/ConstantsData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/ScenePropComponent.h"
#include "resources/ResourceMgr.h"
#include "schema/tables/npcs.h"
#include "ui/BaseUITools.h"
#include "ui/hud/HeadObjectSys.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {
namespace {

constexpr int kSelectionDistanceConstant = 2003405;
constexpr float kSelectionCheckSeconds = 1, kTipLift = 0.05f;
/// NPCs of this type cannot be selected.
constexpr int kUnselectableNpcType = 2;

/// The children of the tip's object that have this in their names show it; all have the empty text.
const char* childNameOf(HeadTipEnum tip) {
  using enum HeadTipEnum;
  constexpr std::pair<HeadTipEnum, const char*> kChildren[] = {
      {TaskAccepted, "taskAccepted"},
      {TaskFinished, "taskFinished"},
      {Branch_TaskAccepted, "branchtaskAccepted"},
      {Branch_TaskFinished, "branchtaskFinished"},
      {CardStation, "station"},
      {BuildingCollect, "buildingCollect"},
      {BuildingCanUp, "buildingCanUp"},
      {NpcClick, "npcClick"},
  };
  for (const auto& [kind, name] : kChildren) {
    if (kind == tip) return name;
  }
  return "";
}

/// The scripts number the states of a building.
HeadTipEnum tipOfBuildingState(int state) {
  if (state == 2 || state == 5) return HeadTipEnum::BuildingCollect;
  return state == 3 ? HeadTipEnum::BuildingCanUp : HeadTipEnum::None;
}

// None, TaskMax and BuildingMax only bound the groups and are no tips themselves, so a new kind
// has to be put between the right two.
bool isTaskTip(HeadTipEnum tip) { return tip > HeadTipEnum::None && tip < HeadTipEnum::TaskMax; }
bool isBuildingTip(HeadTipEnum tip) { return tip > HeadTipEnum::TaskMax && tip < HeadTipEnum::BuildingMax; }

// Null for an actor who is no NPC, by which callers tell the two kinds apart.
const ResNPC* npcRowOf(const SceneActor* actor) {
  const auto* npc = dynamic_cast<const NPCActor*>(actor);
  return npc ? npc->resNpc.get() : nullptr;
}

// Null while the scene has no props; the functions that take an actor then do nothing.
SceneActor* npcOfScene(int npcId) {
  const Ptr<ScenePropComponent>& props = CacheLuaVariable::Shared().m_propComponent;
  return props ? props->GetSceneTableData(npcId) : nullptr;
}

}  // namespace

// ---- One object

void HeadTips::HeadTipField::SetObjState(bool isShow) const { BrelmTools::SetActive(m_headTipGo, isShow); }

bool HeadTips::HeadTipField::Load() {
  if (m_headTipGo) return true;
  m_headTipGo = ResourceMgr::GetInstantiateAsset(RessType::RT_MapElement, "HeadTipItem", RessStorgeType::RST_Never,
                                                 HeadObjectSys::Instance()->m_nameEliteRoot());
  // Inactive ones are gathered too, since the tips are children of one object and another of them
  // may be switched on later without a new load.
  if (m_headTipGo) m_particles = m_headTipGo->componentsInChildren<ParticleSystem>(/*inactiveToo=*/true);
  return m_headTipGo != nullptr;
}

// Call it only after Load has succeeded, as the object is used without a check.
void HeadTips::HeadTipField::Show(HeadTipEnum tip, bool isOnActor) const {
  SetObjState(true);
  BaseUIViewComponent::ShowChild(m_headTipGo->transform(), childNameOf(tip), true);
  BaseUITools::SetPosition(m_headTipGo->transform(), m_actor, kNoShowTime, kNoShowTime, HeadIconType::Tip3D, 0,
                           isOnActor);
}

// ---- What the scripts announce

void HeadTips::NoteTask(int npcId, HeadTipEnum tip) {
  // An id of 0 is what an event without a number gives.
  if (npcId == 0 || tip == HeadTipEnum::None) return;
  const bool isCommitted = tip == HeadTipEnum::TaskCommited || tip == HeadTipEnum::Branch_TaskCommited;
  // A tip announced twice is listed once, and the second time its object is not touched.
  if (!isCommitted && !m_NpcHeadTipDic[npcId].contains(tip)) {
    m_NpcHeadTipDic[npcId].add(tip);
    AddOrUpdateHeadTip(npcId);
  }
  RemoveNpcHeadTip(npcId);
}

void HeadTips::NoteBuilding(int npcId, int state) {
  if (npcId == 0) return;
  List<HeadTipEnum>& tips = m_NpcHeadTipDic[npcId];
  RemoveNpcHeadTip(npcId);
  const HeadTipEnum tip = tipOfBuildingState(state);
  // An NPC has at most one building tip. State 2 lists BuildingCollect, state 3 then replaces it
  // in its place with BuildingCanUp, and state 1 erases it; his task tips stay listed throughout.
  const auto before = std::ranges::find_if(tips, isBuildingTip);
  if (tip != HeadTipEnum::None) {
    (before == tips.end() ? tips.emplace_back() : *before) = tip;
    AddOrUpdateHeadTip(npcId);
  } else if (before != tips.end()) {
    tips.erase(before);
    RemoveNameHeadTip(npcId);
  }
}

void HeadTips::ClearTaskTips() {
  for (auto& [npcId, tips] : m_NpcHeadTipDic) {
    if (tips.removeIf(isTaskTip) > 0) RemoveNameHeadTip(npcId);
  }
}

// ---- Which tip shows

HeadTipEnum HeadTips::GetHeadNPCTipEnum(int npcId) const {
  // The order of the enum is the order of urgency, lowest first. An NPC never noted gives None and
  // one with an emptied list gives Max; AddOrUpdateHeadTip shows neither.
  const List<HeadTipEnum>* tips = m_NpcHeadTipDic.get(npcId);
  if (!tips) return HeadTipEnum::None;
  HeadTipEnum mostUrgent = HeadTipEnum::Max;
  for (const HeadTipEnum tip : *tips) mostUrgent = std::min(mostUrgent, tip);
  return mostUrgent;
}

HeadTipEnum HeadTips::GetHeadActorTipEnum(int64_t serialID, HeadTipEnum tipEnum) {
  // Given a tip it remembers it, given None it only looks up, so one call serves both the first
  // showing and the return into view.
  if (tipEnum != HeadTipEnum::None) m_ActorHeadTipDic.add(serialID, tipEnum);
  return m_ActorHeadTipDic.valueOr(serialID, HeadTipEnum::None);
}

bool HeadTips::IsNpcIsHaveOtherHeadTip(int npcid) const {
  const List<HeadTipEnum>* tips = m_NpcHeadTipDic.get(npcid);
  return tips && !tips->empty();
}

// ---- Showing and removing

void HeadTips::AddOrUpdateHeadTip(int npcId) { AddOrUpdateHeadTip(npcOfScene(npcId), HeadTipEnum::None); }

void HeadTips::AddOrUpdateHeadTip(SceneActor* actor, HeadTipEnum headTip) {
  if (!actor) return;
  // A station noted out of sight is only remembered. When the actor appears, he is updated with
  // None and the tip is found again. Other tips given here are dropped.
  if (!actor->m_isInView()) {
    if (headTip == HeadTipEnum::CardStation) GetHeadActorTipEnum(actor->m_SerialID, headTip);
    return;
  }
  const ResNPC* npc = npcRowOf(actor);
  // For an NPC the tip passed in is ignored and his own list decides.
  const HeadTipEnum tip = npc ? GetHeadNPCTipEnum(npc->ID) : GetHeadActorTipEnum(actor->m_SerialID, headTip);
  if (tip == HeadTipEnum::None || tip == HeadTipEnum::Max) return;
  HeadTipField& field = m_headTipFieldDic[actor->m_SerialID];
  field.m_actor = actor;
  // If loading fails the entry stays without an object; PlaceTips passes over it and the next
  // update tries again.
  if (field.Load()) field.Show(tip, /*isOnActor=*/false);
}

void HeadTips::RemoveActorTipEnum(SceneActor* actor) {
  // Forgets the tip itself, while RemoveNameHeadTip alone takes away just the object and lets it
  // come back.
  if (actor && m_ActorHeadTipDic.remove(actor->m_SerialID)) RemoveNameHeadTip(actor);
}

void HeadTips::RemoveNameHeadTip(int npcId) { RemoveNameHeadTip(npcOfScene(npcId)); }

void HeadTips::RemoveNameHeadTip(SceneActor* actor) {
  const HeadTipField* field = actor ? m_headTipFieldDic.get(actor->m_SerialID) : nullptr;
  if (!field) return;
  // The object goes before the entry, since the field points into the map.
  ResourceMgr::DestroyInstance(field->m_headTipGo);
  m_headTipFieldDic.remove(actor->m_SerialID);
}

void HeadTips::SetHeadTipsState(SceneActor* actor, bool show) {
  if (const HeadTipField* field = actor ? m_headTipFieldDic.get(actor->m_SerialID) : nullptr) field->SetObjState(show);
}

void HeadTips::LoseSightOf(SceneActor* actor) {
  RemoveNameHeadTip(actor);
  // The mark hangs on his model, which is about to serve somebody else.
  if (actor && m_curSelectActor.m_actor == actor) HideSelection();
}

void HeadTips::PlaceTips(const Ptr<Transform>& camera) {
  FollowModel();
  for (auto& [serialID, field] : m_headTipFieldDic) {
    if (!field.m_actor || !field.m_actor->m_isInView() || !field.m_headTipGo) continue;
    // Switches the object in each frame while the actor is hidden and once more in the first frame
    // after. Otherwise its state is left alone, so that what SetHeadTipsState has set lasts.
    const bool wasHidden = std::exchange(field.isActorHidden, field.m_actor->IsForceHide());
    if (field.isActorHidden || wasHidden) field.SetObjState(!field.isActorHidden);
    const Ptr<Transform>& tip = field.m_headTipGo->transform();
    HeadObjectSys::SetCharacterNameLabel(camera, field.m_actor, tip, /*hideName=*/false, kTipLift);
    float depth = 0;
    const float weight = HeadObjectSys::Instance()->GetCameraDistanceWeight(camera, tip, depth);
    if (depth < 0) continue;
    // The scale goes to the particle systems and not to the tip's own node, which only carries the
    // position.
    for (const Ptr<ParticleSystem>& particles : field.m_particles)
      particles->transform()->setLocalScale(Vector3::one * weight);
  }
}

// ---- The selection

/// The mark hangs on his model, and he may have another one since, finer or coarser.
void HeadTips::FollowModel() {
  const HeadTipField& mark = m_curSelectActor;
  const Ptr<SceneObject> model = mark.m_actor ? mark.m_actor->GameObject() : nullptr;
  // A mark that is switched off is left alone, because Show would switch it on again.
  if (model && mark.m_headTipGo && mark.m_headTipGo->activeSelf() &&
      mark.m_headTipGo->transform()->parent() != model->transform())
    mark.Show(HeadTipEnum::NpcClick, /*isOnActor=*/true);
}

void HeadTips::CreateNpcHeadTip(SceneActor* npc, bool show) {
  const ResNPC* row = npcRowOf(npc);
  if (!row || row->npctype == kUnselectableNpcType) return;
  // Ends the current selection, whichever NPC is named.
  if (!show) return HideSelection();
  m_curSelectActor.m_actor = npc;
  m_curSelectActor.ID = row->ID;
  // One who already shows a tip is selected without the mark, so that the two do not cover each
  // other. He still counts as selected for ShowSelection and CheckSelection.
  if (IsNpcIsHaveOtherHeadTip(row->ID)) return m_curSelectActor.SetObjState(false);
  if (m_curSelectActor.Load()) m_curSelectActor.Show(HeadTipEnum::NpcClick, /*isOnActor=*/true);
}

void HeadTips::ShowSelection(bool isShown) const {
  if (m_curSelectActor.m_actor && !IsNpcIsHaveOtherHeadTip(m_curSelectActor.ID)) m_curSelectActor.SetObjState(isShown);
}

void HeadTips::HideSelection() {
  m_curSelectActor.m_actor = nullptr;
  m_curSelectActor.SetObjState(false);
  // The object is kept for the next selection. It must leave the model, which may go on to serve
  // another actor.
  if (const Ptr<SceneObject>& mark = m_curSelectActor.m_headTipGo)
    BrelmTools::SetParent(mark->transform(), HeadObjectSys::Instance()->m_nameEliteRoot());
}

void HeadTips::RemoveNpcHeadTip(int npcid) {
  // The mark gives way once its NPC has a tip of his own, so NoteTask calls this after it has
  // added one.
  if (IsNpcIsHaveOtherHeadTip(npcid) && m_curSelectActor.ID == npcid && m_curSelectActor.m_actor) HideSelection();
}

void HeadTips::ClearSelectActor() {
  // Resets the actor and the id along with the object, so nothing of the selection is left.
  if (const Ptr<SceneObject> mark = std::exchange(m_curSelectActor, {}).m_headTipGo) ResourceMgr::DestroyInstance(mark);
}

bool HeadTips::HeroIsNav() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const auto* moving = dynamic_cast<const MoveState*>(hero ? hero->ActiveState() : nullptr);
  return moving && moving->IsInNavigation();
}

void HeadTips::CheckSelection() {
  m_time += Clock::delta();
  // The time adds up over frames, so the selection is examined about once a second and may outlast
  // its limit by that much.
  if (m_time < kSelectionCheckSeconds) return;
  m_time = 0;
  const SceneActor* npc = m_curSelectActor.m_actor;
  if (!npc) return;
  // Outside cities the selection ends. Within one it stays while the hero is being led somewhere,
  // however far off he is, or while he is near. The limit is compared with a squared distance: 25
  // means nearer than 5 units.
  const bool stays = CacheLuaVariable::GetMapTypeState(MapKind::CITY) &&
                     (HeroIsNav() || npc->m_DistHeroSq < static_cast<float>(m_viewDisance));
  if (!stays) HideSelection();
}

// ---- Life

void HeadTips::InitTips() { m_viewDisance = ConstantsData::GetIntValue(kSelectionDistanceConstant) / 1000; }

void HeadTips::ReleaseTips() {
  // The mark may hang on a model, so it is destroyed by itself. The tips were loaded below the
  // elite root, which HeadObjectSys::Release gives up right after this, so here only their entries
  // go.
  ClearSelectActor();
  m_headTipFieldDic.clear();
}

}  // namespace brelm
