/*
 * Holds the steps that staging triggers share: telling the UI and the input what to do, choosing
 * the actors that are meant, and finding, placing and loading scene objects. Nothing is kept here
 * between calls. The lists of former actors belong to the callers, and MonsterOrHeroes passes them
 * on to WithFormer only when it falls back on the heroes. Load answers through a delegate, so what
 * a trigger does with an instance belongs in there and not after the call.
 */
#include "battle/triggers/kinds/staging/Staging.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/props/kinds/SceneBlock.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void Staging::HidePlayUI(bool isHidden) { EventSys::AddEventNow(EEventType::UI_Msg_HideOrShowPlayUI, box(isHidden)); }

void Staging::EnableInput(bool isEnabled) { EventSys::AddEventNow(EEventType::EnableControllerInput, box(isEnabled)); }

void Staging::SetWindow(const std::string& name, bool isOpen, int parameter) {
  BrelmWindowMgr::Instance()->SetWindowStatus(name, isOpen, 0, box(parameter), nullptr, false);
}

SceneActor* Staging::Viewer() {
  // It needs a name: an unnamed object would be gone at the end of this line, before the hero is
  // asked for.
  const SharedLogic::ForTheView onlySeen;
  return Fight::Hero();
}

void Staging::HangCameraRigUnder(const SceneActor* actor) {
  // Without an actor, or with one that has no model, the camera rig stays where it hangs.
  if (const Ptr<SceneObject> model = actor ? actor->gameObject() : nullptr)
    MoveCameraEvent::SetMoveCameraParent(model->transform());
}

bool Staging::IsAnyPlayerInCombineSkill() {
  return std::ranges::any_of(BattleTeamMgr::Instance()->GetAllPlayerMainCards(), Fight::IsInCombineSkill);
}

List<SceneActor*> Staging::Heroes() {
  // Outside lockstep a missing hero gives an empty list, not a list with a null in it.
  if (!Fight::IsLockStep()) return Fight::Hero() ? List<SceneActor*>{Fight::Hero()} : List<SceneActor*>();
  const List<CardActor*>& cards = BattleTeamMgr::Instance()->GetAllPlayerMainCards();
  return List<SceneActor*>(cards.begin(), cards.end());
}

Ptr<Transform> Staging::Part(const Ptr<SceneObject>& object, std::string_view name) {
  return object->name() == name ? object->transform() : BrelmUITools::GetTrans(object->transform(), name);
}

void Staging::Attach(const Ptr<SceneObject>& object, const Ptr<Transform>& parent) {
  Transform& place = *object->transform();
  place.setParent(parent, false);
  place.setLocalPosition(Vector3::zero);
  place.setLocalRotation(Rotation::identity);
  place.setLocalScale(Vector3::one);
}

void Staging::EnsureShaderController(const Ptr<Transform>& model) {
  if (const Ptr<Transform> mesh = BrelmUITools::GetTrans(model, "MeshRenderer"))
    BrelmTools::GetOrAddComponent<ShaderControllerDLL>(mesh->object());
}

void Staging::RefreshBlock(const Ptr<SceneObject>& object, const Ptr<SceneObject>& otherwise) {
  // The other object is touched only when this one has no block; otherwise nothing is added to it.
  const Ptr<SceneBlock> own = object->component<SceneBlock>();
  (own ? own : BrelmTools::GetOrAddComponent<SceneBlock>(otherwise))->RefreshColliderArea();
}

List<SceneActor*> Staging::WithFormer(List<SceneActor*> heroes, List<LifePtr<SceneActor>>& former) {
  // The exchange empties the caller's list before the loop, so a second call adds nobody. With
  // heroes A and B and former B and C the result is A, B, C; a former one whose pointer has gone
  // empty is left out.
  for (const LifePtr<SceneActor>& hero : std::exchange(former, {})) {
    if (hero && !heroes.contains(hero.get())) heroes.add(hero.get());
  }
  return heroes;
}

List<SceneActor*> Staging::MonsterOrHeroes(int monsterID, List<LifePtr<SceneActor>>& former) {
  const List<int>& serialIDs = Fight::Actors().GetSerialList(monsterID);
  if (monsterID == 0 || serialIDs.empty()) return WithFormer(Heroes(), former);
  // Only the first serial ID counts: of 12 and 15 it is 12. If no actor is found for it, the
  // result is empty; it does not fall back on the heroes, and `former` keeps its entries.
  SceneActor* monster = Fight::ActorByID(serialIDs[0]);
  return monster ? List<SceneActor*>{monster} : List<SceneActor*>();
}

void Staging::Load(BaseSceneTrigger& trigger, const std::string& path,
                   const Delegate<void(const Ptr<InstanceObject>&)>& use) {
  // Holds copies, because it may run after Load has returned, and asks the trigger only on arrival
  // whether its visit is over. Without an instance or its game object, `use` is not called.
  const InitializeInstanceCallback arrived = [use, asker = Ptr<BaseSceneTrigger>(&trigger)](
                                                 const Ptr<InstanceObject>& instance, EventArg) {
    if (instance && instance->m_GameObject)
      asker->IsVisitOver() ? GameActorMgrHelper::DestroyInstance(instance) : use(instance);
  };
  // The suffix is added only here; the quality variant below starts from the bare path. Both ways
  // end in the same callback.
  const auto loadPlain = [arrived, path](const std::string&, EventArg) {
    ResourceMgr::CreateInstanceAsync(path + ResourcePathConst::FILE_SUFFIX_PREFAB, arrived);
  };
  ResourceMgr::CreateInstanceAsync(
      QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType::PlayerQuality, path, true), arrived, nullptr,
      loadPlain);
}

}  // namespace brelm
