/*
 * Builds a hero in a window out of parts that load separately: stage, light, character, shadow,
 * flag, weapon and extras. Create starts a coroutine that queues the first loads on m_mainCreator,
 * waits for the character, then queues what needs him, and waits again before it joins, lights and
 * shows the parts. Loaded parts are found again by their ResType through Part, which is how later
 * steps notice that one is absent. Afterwards ChangeSuperWeapon can swap the weapon, using the
 * parameters and animation type kept from the first load.
 */
#include "ui/models/views/Brelm3DHeroRenderer.h"

#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/effects/Cloth.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/monsters.h"
#include "tables/TableHelper.h"
#include "ui/BrelmUITools.h"
#include "ui/models/ModelParts.h"
#include "ui/models/ResourcePathHelper.h"
#include "view/effects/SpringBoneSys.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/shadows/Shadows.h"

namespace brelm {

Brelm3DHeroRenderer::Brelm3DHeroRenderer() : m_springBoneSys(make<SpringBoneSys>()) {}
Brelm3DHeroRenderer::~Brelm3DHeroRenderer() = default;

void Brelm3DHeroRenderer::Create(const Ptr<Transform>& textureTrans, const HeroShow& show, MonsterAnimType animType,
                                 const HeroCallback& successCallback) {
  StartCreateProcess(textureTrans, CreateAsync(textureTrans, show, animType, successCallback));
}

// The arguments are taken by value because the coroutine goes on over several frames, after the
// references given to Create may have ended.
Routine Brelm3DHeroRenderer::CreateAsync(Ptr<Transform> textureTrans, HeroShow show, MonsterAnimType animType,
                                         HeroCallback successCallback) {
  const std::string tableModel = ConfigHelper::GetCharacterModelName(show.monsterID);
  // Picks the light variant: 1 for empty hands, 0 for a weapon. A basic id of 0 counts as armed,
  // so 0 in a fight gives variant 0, while the same id in the city gives 1.
  const bool isUnarmed = show.weapon.m_weaponBasicId < 0 || animType == MonsterAnimType::InCity;
  CreateStageAsync(textureTrans, ResourceMgr::GetRessTypePath(RessType::RT_UIItem, show.stageName));
  CreateLightAsync(ResourcePathHelper::GetLightPath(tableModel, isUnarmed ? 1 : 0));
  CreateHeroAsync(show, tableModel);
  CreateShadowAsync(show.shadow);
  while (m_mainCreator->CheckIsLoading(ResType::Character)) co_yield kNextPart;

  // He is missing when the model was cleared meanwhile.
  const Ptr<SceneObject> hero = Part(ResType::Character);
  if (!hero) co_return;
  // Weapon and extras are started only now because the weapon is fitted to the loaded character
  // and the rakai hangs on his skeleton.
  CreateWeaponAsync(show, animType);
  // The callback keeps the hero himself. The rakai ends one unit above his root node at scale 1;
  // without a root node it is left where it was loaded.
  CarryOtherWidget(show.otherParam, [hero](const Ptr<SceneObject>& rakai) {
    const Ptr<Transform> root = hero ? ActorTransformCacher::Of(hero)->Root_node : nullptr;
    if (!root) return;
    rakai->transform()->setParent(root);
    rakai->transform()->setLocalPosition(Vector3::up);
    rakai->transform()->setLocalScale(Vector3::one);
  });
  while (m_mainCreator->HasLoadingResource()) co_yield kNextPart;
  // The model can be cleared during the second wait too. The local pointer would still be set
  // then, so the part is looked up afresh.
  if (!Part(ResType::Character)) co_return;

  const Ptr<SceneObject> light = Part(ResType::Light);
  // The light goes under the stage and the hero under the light's "modelItem". This has to come
  // before LightHero, which climbs from the hero through his parents to look for shadows and for
  // the window's name.
  ModelParts::PutUnder(light, m_prefabRoot);
  ModelParts::PutUnder(hero, characterParent);
  InitShadow(show.shadow, ModelParts::NodeOf(light, "plane_ui"), ModelParts::NodeOf(light, "modelRoot"),
             ResType::Character);
  if (show.dragable) {
    MakeDragable(textureTrans, show);
    m_springBoneSys->SetEnable(ESpringManagerType::AllRibbon, /*smooth=*/true);
    m_springBoneSys->ForceStopUpdate(false);
  }
  LightHero(hero);
  ModelParts::AlwaysAnimate(hero);
  InitStageBg(show.bgTrans);
  InitFlag(show.flag);
  ShowStage(textureTrans);

  // LightHero leaves the controller alone for a hero in the combine skill window, so it is
  // initialised here, once the stage is shown. For other heroes that has already happened.
  if (m_lightCtrl && IsInCombineSkill(hero)) m_lightCtrl->InitController();
  if (successCallback) successCallback(hero, Part(ResType::CharacterWeapon));
}

void Brelm3DHeroRenderer::onEnable() {
  if (m_mainCreator) m_mainCreator->PlayAnim();
}

void Brelm3DHeroRenderer::MakeDragable(const Ptr<Transform>& textureTrans, const HeroShow& show) {
  DragSetup setup;
  setup.callback = show.clickCB;
  SetCDragRotate(textureTrans, ModelType::Player, setup);
}

// ---- Light

void Brelm3DHeroRenderer::CreateLightAsync(const std::string& path) {
  // Both are cleared before the load starts, so that nothing of the previous light is used while
  // the new one is on its way. They stay null until the callback has run.
  characterParent = nullptr;
  m_lightCtrl = nullptr;
  LoadCommonResAsync(*m_mainCreator, ResType::Light, path, [this](const Ptr<SceneObject>& light) {
    characterParent = ModelParts::NodeOf(light, "modelItem");
    m_lightCtrl = light->component<CharacterLightController>();
  });
}

// Works in one of two ways. In the combine skill window the Shadows component is taken off the
// object of the first skinned body found. Elsewhere the light controller is initialised, and the
// hero gets a self shadow unless the search through his parents already finds Shadows.
void Brelm3DHeroRenderer::LightHero(const Ptr<SceneObject>& hero) {
  if (IsInCombineSkill(hero)) {
    if (const auto body = hero->componentInChildren<SkinnedRenderer>(true))
      destroyNow(body->object()->component<Shadows>());
  } else if (m_lightCtrl) {
    m_lightCtrl->InitController();
    if (!hero->componentInParents<Shadows>()) ModelParts::AddSelfShadow(hero, *m_lightCtrl);
  }
}

bool Brelm3DHeroRenderer::IsInCombineSkill(const Ptr<SceneObject>& object) {
  // Bounds the climb to 15 objects, the given one included: level 0 is the object itself and level
  // 14 its fourteenth ancestor. A window further up is not found, and a null object gives false.
  constexpr int kMostLevels = 15;
  Ptr<Transform> node = object ? object->transform() : nullptr;
  for (int level = 0; node && level < kMostLevels; ++level, node = node->parent()) {
    if (node->object()->name() == "JointAttackUIWindow") return true;
  }
  return false;
}

// ---- Hero and flag

void Brelm3DHeroRenderer::CreateHeroAsync(const HeroShow& show, const std::string& tableModel) {
  // Forgets the previous weapon, which makes ChangeSuperWeapon do nothing until the new one has
  // arrived.
  weaponObject = nullptr;
  if (!show.flag.name.empty()) CreateFlagAsync(ResourcePathHelper::GetFlagPath(show.flag.name));
  CreateCharacterAsync(ResourcePathHelper::GetCharacterPath(show.modelPath.empty() ? tableModel : show.modelPath));
}

void Brelm3DHeroRenderer::CreateCharacterAsync(const std::string& path) {
  ModelParts::LoadCharacterAsync(*m_mainCreator, ResType::Character, path, [this](const Ptr<SceneObject>& hero) {
    ModelParts::PrepareCharacter(hero, *m_springBoneSys);
    // The empty onAnimatorMove of this script and the root motion switched off below both keep
    // clips from carrying him away. An instance that already has the script gets no second one.
    BrelmTools::GetOrAddComponent<RootMotionScript>(hero);
    if (const Ptr<Animator> animator = hero->component<Animator>()) animator->rootMotion = false;
  });
}

void Brelm3DHeroRenderer::CreateFlagAsync(const std::string& path) {
  LoadCommonResAsync(*m_mainCreator, ResType::Flag, path, [](const Ptr<SceneObject>& flag) {
    flag->setName("qizi");
    ModelParts::ShadeForWindow(flag);
  });
}

void Brelm3DHeroRenderer::InitFlag(const HeroShow::Flag& pose) {
  const Ptr<SceneObject> flag = Part(ResType::Flag);
  if (!flag) return;
  BrelmTools::SetLayer(flag, ModelLayers::kFlag, true);
  // Cloth that is moved far in one frame would fly apart.
  const Ptr<Transform> sheet = ModelParts::NodeOf(flag, "MeshRenderer");
  // Stays off while the flag is moved and is switched on again at the end, when the final pose is
  // set. A flag without this node is placed all the same.
  const Ptr<Cloth> cloth = sheet ? BrelmTools::DisableComponent<Cloth>(sheet->object()) : nullptr;
  // The parent is set first because the pose is meant relative to "model". One factor scales all
  // three axes, so 1.5 gives (1.5, 1.5, 1.5). Without that node the flag keeps its pose and only
  // its layer changes.
  if (const Ptr<Transform> pole = BrelmUITools::GetTrans(transform(), "model")) {
    Transform& place = *flag->transform();
    place.setParent(pole);
    place.setLocalPosition(pose.position);
    place.setLocalEulerAngles(pose.rotation);
    place.setLocalScale(Vector3::one * pose.scale);
  }
  if (cloth) cloth->setEnabled(true);
}

// Hides by changing the layer of two named nodes, so the objects stay active. A missing node is
// skipped; a null model is only logged.
void Brelm3DHeroRenderer::EnableModelByLayer(const Ptr<Transform>& model, bool isShow) const {
  if (!model) return Log::error("exception transform为空");
  for (const char* name : {"Root_node", "MeshRenderer"}) {
    if (const Ptr<Transform> node = BrelmUITools::GetTrans(model, name))
      node->object()->setLayer(isShow ? LayerConstants::UI() : LayerConstants::HideActor());
  }
}

// ---- The weapon

int Brelm3DHeroRenderer::GetSuperWeaponID(const Ptr<ScriptTable>& otherParam) {
  const Value given = otherParam ? otherParam->get("superWeaponID") : Value();
  const std::string text = toText(boxed(given));
  int id = 0;
  if (!text.empty() && !parseNumber(text, id))
    throw FormatError(concat("superWeaponID \"", text, "\" is no whole number"));
  return id;
}

// The weapon id from the hero's row replaces the one in show.weapon. Parameters and animation type
// are stored before the load begins, because LoadWeaponAsync reads them from the members. With a
// basic id below 0 no weapon is loaded, and he only gets the animator for his weapon id, if there
// is a path for it.
void Brelm3DHeroRenderer::CreateWeaponAsync(const HeroShow& show, MonsterAnimType animType) {
  WeaponCreateParam weapon = show.weapon;
  weapon.m_weaponId = TableHelper::GetResMonster(show.monsterID)->weaponID;
  weapon.m_superWeaponId = GetSuperWeaponID(show.otherParam);
  m_weaponParam = weapon;
  m_animType = animType;
  if (weapon.m_weaponBasicId >= 0) return LoadWeaponAsync();
  const std::string path = ResourcePathHelper::GetCharcterAnimatorPathByWeaponID(weapon.m_weaponId);
  if (!path.empty()) SetCharacterAnimator(path);
}

void Brelm3DHeroRenderer::SetCharacterAnimator(const std::string& path) {
  // Takes off the weapon his instance may still hold before he begins to stand with empty hands.
  InstanceObject::Of(Part(ResType::Character))->ReleaseWeapon();
  ModelParts::LoadController(*m_mainCreator, path, "stand_empty");
}

void Brelm3DHeroRenderer::LoadWeaponAsync() {
  ModelParts::LoadWeapon(
      *m_mainCreator, ResType::CharacterWeapon, Part(ResType::Character), m_weaponParam, m_animType,
      weakly(this, [this](const Ptr<SceneObject>& weapon) { OnWeaponLoaded(weapon, "switchdisplay"); }));
}

void Brelm3DHeroRenderer::ChangeSuperWeapon(bool isSuperWeapon) {
  if (!weaponObject || m_weaponParam.m_superWeaponId <= 0 || !Part(ResType::Character)) return;
  // Works on a copy so that m_weaponParam keeps the normal skin. With skin 3 and super weapon 8,
  // true loads skin 8, and a later false finds 3 again.
  WeaponCreateParam weapon = m_weaponParam.Clone();
  if (isSuperWeapon) weapon.m_weaponSkinId = weapon.m_superWeaponId;
  ChangeWeaponAsync(weapon);
}

void Brelm3DHeroRenderer::ChangeWeaponAsync(const WeaponCreateParam& weapon) {
  const Ptr<SceneObject> hero = Part(ResType::Character);
  // The shown weapon is given back and a load still running is stopped before the new one begins.
  // Otherwise a quick second change could let the older weapon arrive as well.
  m_mainCreator->RecycleInstanceByType(ResType::CharacterWeapon);
  m_mainCreator->StopLoad(ResType::CharacterWeapon);
  InstanceObject::Of(hero)->ReleaseWeapon();
  ModelParts::LoadWeapon(*m_mainCreator, ResType::CharacterWeapon, hero, weapon, m_animType,
                         weakly(this, [this](const Ptr<SceneObject>& loaded) {
                           OnWeaponLoaded(loaded, "idle");
                           // The new weapon was not there when the hero was lit, so light and self
                           // shadow are set up once more. He may have been cleared during the
                           // load, hence the check.
                           if (!m_lightCtrl || !Part(ResType::Character)) return;
                           m_lightCtrl->InitController();
                           ModelParts::AddSelfShadow(Part(ResType::Character), *m_lightCtrl);
                         }));
}

// Registers the weapon with the creator, then picks the animation. In the city it is "horse_idle"
// with a mount and "stand" without. In a show it is the state passed in, "switchdisplay" for the
// first weapon and "idle" after a change; otherwise it is "idle".
void Brelm3DHeroRenderer::OnWeaponLoaded(const Ptr<SceneObject>& weapon, const char* showState) {
  weaponObject = weapon;
  m_mainCreator->LoadSuccess(ResType::CharacterWeapon, weapon);
  const Ptr<SceneObject> hero = Part(ResType::Character);
  if (!hero || !hero->component<Animator>()) return;
  if (m_animType == MonsterAnimType::InCity) {
    m_mainCreator->PlayAnim(Part(ResType::Mount) ? "horse_idle" : "stand");
  } else {
    m_mainCreator->PlayAnim(m_animType == MonsterAnimType::InShow ? showState : "idle");
  }
}

// ---- Extras

void Brelm3DHeroRenderer::CarryOtherWidget(const Ptr<ScriptTable>& otherParam, const PartCallback& placeRakai) {
  if (!otherParam) return;
  ModelParts::CreateCharacterHaloAsync(*m_mainCreator, *otherParam);
  m_background.Take(otherParam);
  if (const std::string path = otherParam->get<std::string>("rakaiPath"); !path.empty())
    LoadCommonResAsync(*m_mainCreator, ResType::Widget2, path, placeRakai);
  CreateQCardAsync(*otherParam);
  InitSuperWeapon();
}

void Brelm3DHeroRenderer::CreateQCardAsync(const ScriptTable& otherParam) {
  CreateMonsterAsync(otherParam.get<std::string>("qCardModelName"), otherParam.get<Ptr<Transform>>("qCardModelRoot"),
                     ResType::Widget3);
}

// Uses a different slot from the card model, Widget4 instead of Widget3, so that both can be
// present at once.
void Brelm3DHeroRenderer::CreateBattlePetAsync(const Ptr<ScriptTable>& otherParam) {
  if (!otherParam) return;
  CreateMonsterAsync(otherParam->get<std::string>("battlePetName"), otherParam->get<Ptr<Transform>>("battlePetRoot"),
                     ResType::Widget4);
}

void Brelm3DHeroRenderer::CreateMonsterAsync(const std::string& name, const Ptr<Transform>& root, ResType type) {
  // A name without a root, or a root without a name, loads nothing.
  if (name.empty() || !root) return;
  ModelParts::LoadFigure(*m_mainCreator, type, name, [root](const Ptr<SceneObject>& figure) {
    BrelmTools::SetLayer(figure, ModelLayers::kModel, true);
    ModelParts::PutUnder(figure, root);
  });
}

}  // namespace brelm
