/*
 * Puts a hero with two lights before the sand table and plays the clip that belongs to each view.
 * Loading runs in steps: `Init` requests the model, `InstanceCallback` prepares it and requests
 * its animator controller, and `InstanceAnimatorCallback` shows it and creates the animation
 * context. Until that context exists, `PlayAnimator` only notes the view, and the last one noted
 * is played when loading ends. `Update` drives clip and lights and keeps the lights under the
 * body.
 */
#include "battle/sandtable/ScenarioCardModel.h"

#include "actors/equipment/MonsterWeaponRule.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "battle/sandtable/ScenarioManager.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/render/lights/Light.h"
#include "engine/scene/Clock.h"
#include "lua/calls/ScenarioCalls.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/cards.h"
#include "schema/tables/maps.h"
#include "schema/tables/models.h"
#include "schema/tables/monsters.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "ui/events/UIBrEventTigger.h"
#include "ui/events/WindowEventLister.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

// What a view plays, and whether the lights take the look of a chosen hero meanwhile. A view
// without an entry leaves clip and lights as they are.
struct HeroClip {
  EScenarioStateType view;
  const char* name;
  bool isChosen;
};
constexpr char kHeroAtRest[] = "shapan_idle";
constexpr HeroClip kHeroClips[] = {
    {EScenarioStateType::HeroView, kHeroAtRest, false},      {EScenarioStateType::HeroForward, "shapan_play01", true},
    {EScenarioStateType::HeroIdle, "shapan_stand", true},    {EScenarioStateType::HeroBack, "shapan_goback", false},
    {EScenarioStateType::MapForward, "shapan_play02", true}, {EScenarioStateType::MapView, "shapan_stand", true},
    {EScenarioStateType::MapDetail, "shapan_stand", true},   {EScenarioStateType::MapBack, "shapan_goback", false},
};

}  // namespace

bool ScenarioCardModel::Init(int cardID, const Ptr<Transform>& parent) {
  if (!parent) return false;
  m_playerRoot = parent->find("playerRoot");
  m_lightRoot = parent->find("light");
  const auto card = TableLoader::Instance()->GetEntry<ResCardStateList>(cardID);
  if (!m_playerRoot || !m_lightRoot || !card) return false;

  const auto light = [&](const char* name) {
    // A missing node gives an item without a light, which ignores changes and updates.
    const Ptr<Transform> node = m_lightRoot->find(name);
    return ModelLightItem(node ? node->object()->component<Light>() : nullptr, cardID);
  };
  m_frontlight = light("frontlight");
  m_backlight = light("backlight");
  nCountry = card->team;
  m_monsterID = card->monsterID;
  // Needs the lights and the country set above. No model is there yet on a first call, so the view
  // is only noted for later.
  ReSet();

  m_uiBrTigger = BrelmTools::GetOrAddComponent<UIBrEventTigger>(parent->object());
  WindowEventLister::Instance()->RegisterOnClick(parent->object(), weakly(this, [this](const auto&...) { OnClick(); }));
  // Without a path the hero has no model, but `Init` still succeeds, and the lights and the click
  // work.
  if (const std::string path = GetSceneActorPrefabInfo(m_monsterID); !path.empty()) {
    ResourceMgr::CreateUIModelInstanceAsync(
        path, m_InstanceObject.Expect(weakly(this, &ScenarioCardModel::InstanceCallback)));
  }
  return true;
}

std::string ScenarioCardModel::GetSceneActorPrefabInfo(int monsterID) {
  const auto monster = TableHelper::GetResMonster(monsterID);
  const auto model =
      monster ? TableLoader::Instance()->GetEntry<ResMonsterModelResourcesList>(monster->monsterModelResourcesID)
              : nullptr;
  if (!model) return {};
  return ResourceMgr::GetRessTypePath(RessType::RT_MonsterPrefab,
                                      QualitySys::GetHighQualityPrefabName(model->modelPath));
}

void ScenarioCardModel::InstanceCallback(const Ptr<SceneObject>& model) {
  // The anchor can be gone by the time the model arrives.
  if (!m_playerRoot) return m_InstanceObject.Release();
  if (const auto instance = InstanceObject::Of(model)) instance->ReleaseWeapon();
  BrelmTools::SetParent(model->transform(), m_playerRoot);
  model->setLayer(LayerConstants::Player());
  if (const auto body = model->transform()->find("MeshRenderer")) body->object()->setLayer(LayerConstants::Player());
  m_modelBodyRoot = model->transform()->find("Root_node/bone_RF_Skeleton");
  BrelmModelShowUtil::ToggleModelUIShader(model, /*isUI=*/true, /*isShadow=*/false, /*setCharacterLight=*/true,
                                          /*bTraverseSubNode=*/false);
  BrelmModelShowUtil::EnableModelSprings(model, false);
  ActivateColliders(false);
  // Hidden until the controller arrives, so the model is not seen without its pose. With no
  // controller name it stays hidden.
  model->setActive(false);

  // The monster's row can be used unchecked: without it `Init` would have found no path and
  // requested no model.
  const std::string controller =
      MonsterWeaponRule::Init({.m_weaponId = TableHelper::GetResMonster(m_monsterID)->weaponID}, MonsterAnimType::InUI,
                              /*isPlayerModel=*/true, /*isUI=*/false)
          .MonsterCtrlName;
  if (controller.empty()) return;
  m_AnimatorObject.Request(RessType::RT_MonsterAnimController, controller,
                           weakly(this, &ScenarioCardModel::InstanceAnimatorCallback));
}

void ScenarioCardModel::InstanceAnimatorCallback(const Ptr<SceneObject>& holder) {
  // The holder only brings the controller and is not to be seen itself.
  holder->setActive(false);
  const Ptr<SceneObject>& model = m_InstanceObject.obj();
  if (!model) return;
  model->setActive(true);
  const auto animator = model->component<Animator>(), source = holder->component<Animator>();
  if (animator && source) {
    animator->setEnabled(true);
    BrelmTools::ReplaceAnimator(animator, source->controller());
    animator->play(kHeroAtRest);
    // A step of no time applies the first pose of the clip at once.
    animator->update(0);
  }
  m_animationText = make<AnimationContext>();
  m_animationText->SetAnimator(animator, nullptr, false, false, "");
  // Only the view was noted, so speed, process and fade of the waiting call are lost and the
  // defaults apply. If several views were asked for, just the last is played.
  if (m_lastType) PlayAnimator(*m_lastType);
}

void ScenarioCardModel::ActivateColliders(bool active) const {
  // The model is used unchecked, so callers make sure that it is there.
  for (const char* name : {"SkillCollider", "skillCasterCollider"})
    BrelmTools::SetActive(m_InstanceObject.obj()->transform()->find(name), active);
}

void ScenarioCardModel::Release() {
  // At once, so that the next hero on this anchor gets one of his own.
  destroyNow(std::exchange(m_uiBrTigger, nullptr));
  // Undoes what `InstanceCallback` switched off, and must come before the release, while the model
  // can still be reached.
  if (m_InstanceObject.obj()) ActivateColliders(true);
  m_InstanceObject.Release();
  m_AnimatorObject.Release();
  m_animationText = nullptr;
}

void ScenarioCardModel::ReSet() {
  if (const auto country = TableLoader::Instance()->GetEntry<ResScenarioMemoiristList>(nCountry)) {
    bOpen = country->isOpen == 1;
    mCountryName = country->name;
  }
  // Read before the lights change, because their look depends on it.
  bUnLock = CSCallLua::Scenario_CheckCountryUnlock(nCountry);
  // Called directly, since `PlayAnimator` does not touch the lights while the model is loading.
  ChangeLights(/*isChosen=*/false, /*bRightNow=*/true);
  PlayAnimator(EScenarioStateType::HeroView);
}

void ScenarioCardModel::ChangeLights(bool isChosen, bool bRightNow) {
  // The look of the back light follows that of the front light.
  enum { kLocked = 1, kUnlocked = 3, kChosen = 5 };
  // Being chosen counts for more than the lock. A hero who is unlocked but not chosen gets type 3
  // in front and 4 at the back; a chosen one gets 5 and 6.
  const int front = isChosen ? kChosen : bUnLock ? kUnlocked : kLocked;
  m_frontlight.ChangeLight(front, 1, bRightNow);
  m_backlight.ChangeLight(front + 1, 1, bRightNow);
}

void ScenarioCardModel::PlayAnimator(EScenarioStateType type, float speed, float process, float fade,
                                     float callBackProcess) {
  const auto* clip = std::ranges::find(kHeroClips, type, &HeroClip::view);
  if (!m_animationText) {
    // A later call replaces the noted view, even one that has no clip.
    m_lastType = type;
  } else if (clip != std::end(kHeroClips)) {
    // Only the return to the first view switches the lights at once; the other views fade them
    // over.
    ChangeLights(clip->isChosen, /*bRightNow=*/type == EScenarioStateType::HeroView);
    m_animationText->PlayAnimator(clip->name, speed,
                                  {.process = process, .fade = fade, .callBackProcess = callBackProcess});
  }
}

void ScenarioCardModel::Update() {
  if (m_animationText) m_animationText->Update(Clock::delta());
  if (m_modelBodyRoot && m_lightRoot) {
    // Brought into the space of the lights' parent, because the local position is what gets set.
    // The height stays 0, so the lights follow the body across the floor but not up and down.
    const Vector3 body = m_lightRoot->parent()->toLocalPoint(m_modelBodyRoot->position());
    m_lightRoot->setLocalPosition({body.x, 0, body.z});
  }
  // Runs without a model too, so a fade does not wait for loading.
  m_frontlight.Update();
  m_backlight.Update();
}

void ScenarioCardModel::OnClick() { ScenarioManager::Instance()->ClickCardModel(nCountry); }

}  // namespace brelm
