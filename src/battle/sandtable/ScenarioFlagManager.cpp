/*
 * Stands flags and shields on cells under a FlagRoot found or made in OnEnter; until then, and
 * after OnExit, requests are ignored. A request is listed at once, and its model follows from an
 * idle pool or a load, both ending in the same callback, which places it and starts a flag's
 * clips. Leaving the map views puts the models into the pools, while OnClear destroys them. A flag
 * that unfurls with `isShowUnlock` set hands over to ScenarioManager, which then reveals the
 * waiting cells.
 */
#include "battle/sandtable/ScenarioFlagManager.h"

#include "actors/presentation/animation/AnimationContext.h"
#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioManager.h"
#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "schema/tables/maps.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

constexpr float kFlagHeight = -0.025f, kShieldHeight = 0.01f;
constexpr char kShieldEffect[] = "fx_guozhan_qizhao_01";

Vector3 cellInWorld(int x, int y) { return CreateHexgonMeshSys::Instance()->GridToWorldPosition(x, y); }

}  // namespace

// ---- One flag or shield

void ScenarioFlagManager::Item::SetAlpha(float alpha) const {
  // The material is set in Place, so an alpha that comes before the model has no effect.
  if (m_material) m_material->setColor({1, 1, 1, alpha});
}

// A locked flag stays at the closed clip. One already unlocked opens after 0.02 s without showing
// the closed clip first; one with `isShowUnlock` is seen closed for 0.3 s and then unfurls.
void ScenarioFlagManager::FlagItem::InitAnimation() {
  const auto animator = model.obj()->component<Animator>();
  if (!animator) return;
  m_animationText = make<AnimationContext>();
  m_animationText->SetAnimator(animator, nullptr, false, false, "");
  if (isShowUnlock || !isUnlock) m_animationText->PlayAnimator("shapanqizhi_close_idle");
  if (!isShowUnlock && !isUnlock) return;
  m_TimerID = TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [this](int) { Unfurl(); }),
                                                            isShowUnlock ? 0.3f : 0.02f);
}

void ScenarioFlagManager::FlagItem::Unfurl() {
  // The timer has fired, so its id is forgotten and Drop won't try to remove it.
  m_TimerID = 0;
  if (!model.obj()) return;
  if (!isShowUnlock) return void(m_animationText->PlayAnimator("shapanqizhi_open_idle"));
  // Copies the cell's coordinates instead of holding the flag, which may be dropped while the clip
  // plays.
  const auto reveal = [x = x, y = y] {
    EventSys::AddEvent(EEventType::Scenario_FlagAnim, box(ScenarioManager::kFlagOpened));
    ScenarioManager::Instance()->StartShowUnlockFX(x, y);
  };
  m_animationText->PlayAnimator("shapanqizhi_open_in", 1, {.callback = reveal, .callBackProcess = 0.7f});
}

Ptr<SceneObject> ScenarioFlagManager::FlagItem::Drop() {
  // Without this a flag already in a pool or destroyed could still be unfurled.
  if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveTimerEvt(std::exchange(m_TimerID, 0));
  m_animationText = nullptr;
  return model.Take();
}

bool ScenarioFlagManager::Place(Item& item, float height) const {
  // The table may be left while a model loads; OnExit clears the root, and the late model is let
  // go here.
  if (!m_flagRoot) return item.model.Release(), false;
  const Ptr<SceneObject>& model = item.model.obj();
  BrelmTools::SetParent(model->transform(), m_flagRoot,
                        m_flagRoot->toLocalPoint(cellInWorld(item.x, item.y)) + Vector3::up * height);
  model->transform()->setLocalEulerAngles({0, 180, 0});
  model->setActive(true);
  // As the material is shared, setting alpha to 1 also brings other items that use it back to
  // full, undoing an earlier fade.
  if (const auto skin = model->componentInChildren<SkinnedRenderer>(true)) item.m_material = skin->sharedMaterial();
  item.SetAlpha(1);
  return true;
}

// ---- A visit

void ScenarioFlagManager::OnEnter(const Ptr<Transform>& parent) {
  m_flagRoot = parent->find("FlagRoot");
  if (!m_flagRoot) m_flagRoot = SceneObject::create("FlagRoot", parent)->transform();
  m_CurAttackLevelFX = parent->find("CameraAndModelRoot_Prefab/FXRoot/MainLevel");
  // The state arrives as an object whose text is its number; text that is no number is ignored.
  EventSys::AddHandler(EEventType::Scenario_EnterState, weakly(this, [this](const Ptr<Object>& state, const auto&) {
                         if (int type = 0; parseNumber(toText(state), type))
                           ScenarioStateChange(static_cast<EScenarioStateType>(type));
                       }));
}

void ScenarioFlagManager::ScenarioStateChange(EScenarioStateType entered) {
  const bool isShown = entered == EScenarioStateType::MapView || entered == EScenarioStateType::MapDetail;
  BrelmTools::SetActive(m_flagRoot, isShown);
  // Going between MapView and MapDetail keeps what stands there.
  if (isShown) return;
  for (const auto& flag : std::exchange(m_flagItemList, {})) m_flagPools[flag->nCountry].Add(flag->Drop());
  for (const auto& shield : std::exchange(m_ShieldItemList, {})) m_shieldPools.Add(shield->model.Take());
  BrelmTools::SetActive(m_CurAttackLevelFX, false);
  // The flag that would have started the reveal may just have gone, so waiting cells get their
  // real state now.
  ScenarioManager::Instance()->SkipUnlockFX();
}

void ScenarioFlagManager::OnClear() {
  for (const auto& flag : std::exchange(m_flagItemList, {})) ResourceMgr::DestroyInstance(flag->Drop());
  for (const auto& shield : std::exchange(m_ShieldItemList, {})) shield->model.Release();
}

// Unlike a mere change of view, this empties the pools too.
void ScenarioFlagManager::OnExit() {
  EventSys::RemoveHander(this);
  OnClear();
  for (auto& [country, pool] : m_flagPools) pool.Release();
  m_shieldPools.Release();
  BrelmTools::SetActive(m_CurAttackLevelFX, false);
  m_flagRoot = m_CurAttackLevelFX = nullptr;
}

void ScenarioFlagManager::Update() {
  for (const auto& flag : walk(m_flagItemList)) {
    // Holds the context by its own pointer, since a callback run by the update could lead to Drop,
    // which clears the member.
    if (const auto animation = flag->m_animationText) animation->Update(Clock::delta());
  }
}

// ---- What the scripts ask for

void ScenarioFlagManager::ShowFlag(int x, int y, bool bUnlock, int country, bool bShowUnlock, bool showAttackFX) {
  if (!m_flagRoot) return;
  if (showAttackFX && m_CurAttackLevelFX) {
    // There is one such effect, so it moves to the latest cell that asks for it.
    m_CurAttackLevelFX->setPosition(cellInWorld(x, y));
    BrelmTools::SetActive(m_CurAttackLevelFX, true);
  }
  const auto flag = make<FlagItem>();
  flag->x = x, flag->y = y;
  flag->nCountry = country;
  flag->isUnlock = bUnlock, flag->isShowUnlock = bShowUnlock;
  // Listed before its model is there, so that a change of view or OnClear also reaches a flag
  // still loading.
  m_flagItemList.add(flag);

  const auto raise = [this, flag = flag.raw()](const Ptr<SceneObject>&) {
    if (Place(*flag, kFlagHeight)) flag->InitAnimation();
  };
  if (const auto idle = m_flagPools[country].Take()) {
    flag->model.Expect(raise)(idle);
  } else if (const auto row = TableLoader::Instance()->GetEntry<ResCountryList>(country)) {
    flag->model.Request(RessType::RT_MapElement, row->flag, raise);
  }
}

void ScenarioFlagManager::ShowShield(int x, int y) {
  const auto standsThere = [=](const Ptr<ShieldItem>& shield) { return shield->x == x && shield->y == y; };
  // A second request for the same cell is dropped, even while the first shield's model is loading.
  if (!m_flagRoot || std::ranges::any_of(m_ShieldItemList, standsThere)) return;
  const auto shield = make<ShieldItem>();
  shield->x = x, shield->y = y;
  m_ShieldItemList.add(shield);

  const auto raise = [this, shield = shield.raw()](const Ptr<SceneObject>&) { Place(*shield, kShieldHeight); };
  if (const auto idle = m_shieldPools.Take()) return shield->model.Expect(raise)(idle);
  shield->model.Request(RessType::RT_SkillItem, kShieldEffect, raise);
}

void ScenarioFlagManager::HideShield(int x, int y) {
  for (const auto& shield : walk(m_ShieldItemList)) {
    if (shield->x != x || shield->y != y) continue;
    shield->model.Release();
    m_ShieldItemList.remove(shield);
  }
}

void ScenarioFlagManager::UpdateFlagAlpha(float alpha) {
  for (const auto& flag : m_flagItemList) flag->SetAlpha(alpha);
}

void ScenarioFlagManager::UpdateShieldAlpha(float alpha) {
  for (const auto& shield : m_ShieldItemList) shield->SetAlpha(alpha);
}

}  // namespace brelm
