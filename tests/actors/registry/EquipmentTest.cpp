/*
 * Checks what actors carry or ride: names of weapons from table rows, attaching and swapping
 * weapons, mounts built from genes, drops with their effects, and a catapult's turning. Loads end
 * some frames after the request, so tests let time pass and then count with inUse how many
 * instances of a prefab are out of the pool. That count shows both that the wanted object came and
 * that a replaced one was given back.
 */
#include "actors/components/ActorComponentEvents.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/equipment/DropEquipCollider.h"
#include "actors/equipment/LoopChangeWeaponController.h"
#include "actors/equipment/MountSystem.h"
#include "actors/equipment/Vehicles.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/registry/RegistryStage.h"
#include "core/settings/LayerConstants.h"
#include "engine/render/Camera.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/materials/ShaderControllerDLL.h"

using namespace brelm;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct EquipmentTest : RegistryStage {
  static int inUse(RessType type, const std::string& name) {
    // Counts instances in use anywhere, not those of one actor, so a leaked one shows up even if
    // nothing refers to it any more.
    const auto instances = PrefabLoaderManager::Instance()->GetInstanceList(ResourceMgr::GetRessTypePath(type, name));
    return static_cast<int>(std::ranges::count(instances, InstanceObject::State::Instantiated,
                                               [](const auto& one) { return one->m_eState; }));
  }
};

TEST_F(EquipmentTest, AWeaponIsNamedByItsRowItsLevelAndItsSkin) {
  addRows("ResWeaponList", R"(
- {ID: 1, fx: Weapon_fan_01_b, fx_r: dagger, monsterRightWeapon: club, hasWeaponController: 1, model: [1, 0], ctrlName: fan}
- {ID: 2, fx_r: mergeMesh/whip01_r2, fx_r_effect: glow, hasWeaponController: 1, model: [0, 1]})");
  addRows("ResWeaponGrowEffectList",
          "- {ID: 50, grow: [{level: 1, effect: 1}, {level: 10, effect: 2}, {level: 20, effect: 3}]}");
  addRows("ResWeaponEffectDetailList", "- {ID: 2, effect_l: embers, effect_r: sparks}");
  addRows("ResShowmodelList", "- {ID: {weapon: 60, title: 1}, model: [gold]}");
  ASSERT_TRUE(start());
  const auto namesOf = [](const WeaponCreateParam& weapon, bool isHero = true,
                          MonsterAnimType use = MonsterAnimType::InFight) {
    const WeaponResources names = MonsterWeaponRule::Init(weapon, use, isHero, true);
    // Joined in a fixed order: left, right, their two effects, the weapon's controller, the
    // monster's controller. An empty name leaves its separators side by side.
    return joinText({names.LeftName, names.RightName, names.LeftEffectName, names.RightEffectName, names.WeaponCtrlName,
                     names.MonsterCtrlName},
                    "|");
  };
  // Without a weapon controller of its own name in the row, it is formed from the model:
  // "Weapon_fan_01_b" loses its first and last part and gives "fan_01". The monster's comes from
  // ctrlName.
  EXPECT_EQ(namesOf({.m_weaponId = 1}), "Weapon_fan_01_b|dagger|||weapon_animator_fan_01|monster_animator_fan");
  // One who is no hero gets the club from monsterRightWeapon and no controllers.
  EXPECT_EQ(namesOf({.m_weaponId = 1}, false, MonsterAnimType::InCity), "|club||||");
  // Level 15 has passed 10 but not 20, so effect 2 applies with embers and sparks. InShow adds
  // "_show" to both controllers.
  EXPECT_EQ(namesOf({.m_weaponId = 1, .m_weaponBasicId = 50, .m_level = 15}, true, MonsterAnimType::InShow),
            "Weapon_fan_01_b|dagger|embers|sparks|weapon_animator_fan_01_show|monster_animator_fan_show");
  EXPECT_EQ(namesOf({.m_weaponId = 2, .m_hideEffect = true}), "|mergeMesh/whip01_r2||glow|weapon_animator_whip_r|");
  // The skin replaces the model, and the row's glow goes with it.
  EXPECT_EQ(namesOf({.m_weaponId = 2, .m_weaponSkinId = 60}), "|gold|||weapon_animator_gold_|");
  // An unknown weapon gives six empty names.
  EXPECT_EQ(namesOf({.m_weaponId = 3}), "|||||");
}

TEST_F(EquipmentTest, TheWeaponThatWasAskedForLastIsHeld) {
  addRows("ResShowmodelList", "- {ID: {weapon: 60, title: 1}, model: [staff]}");
  addRows("ResWeaponList", "- {ID: 1, fx_r: no_such_weapon}");
  enter();
  const Ptr<InstanceObject> model = ResourceMgr::CreateInstance(RessType::RT_MonsterPrefab, "soldier");
  const auto attachment = make<WeaponAttach>();
  List<int> finished;
  const auto attach = [&](const WeaponCreateParam& weapon) {
    attachment->AttachWeapon(
        model, weapon, false, false, [&](int id) { finished.add(id); }, true, MonsterAnimType::InFight, false);
  };
  // Overtaken by the next request before it has loaded, so its callback must not come: finished
  // holds 2 alone.
  attach({.m_weaponId = 202, .m_loaderUniqueID = 1});
  attach({.m_weaponId = 203, .m_superWeaponId = 60, .m_loaderUniqueID = 2});
  attachment->ChangeSuperWeapon(true);
  run(0.5);
  EXPECT_THAT(finished, ElementsAre(2));
  EXPECT_FALSE(attachment->m_WeaponLeftGB());
  // A late arrival of the first weapon would show as a second child of the hand.
  EXPECT_EQ(attachment->m_rightHandTrans()->childCount(), 1);
  EXPECT_EQ(inUse(RessType::RT_Weanpon, "staff"), 1);
  EXPECT_EQ(inUse(RessType::RT_Weanpon, "axe") + inUse(RessType::RT_Weanpon, "bow"), 0);

  // Goes back to the plain weapon of the last request, the axe, and the staff has to return to its
  // pool.
  attachment->ChangeSuperWeapon(false);
  run(0.5);
  EXPECT_EQ(inUse(RessType::RT_Weanpon, "axe"), 1);
  EXPECT_EQ(inUse(RessType::RT_Weanpon, "staff"), 0);
  EXPECT_EQ(attachment->m_shaderControllers.count(), 1);

  // Nobody waits for ever for one that cannot be loaded.
  attach({.m_weaponId = 1, .m_loaderUniqueID = 3});
  run(0.5);
  // The callback comes for a failed load too; whoever waits for it would otherwise be stuck.
  EXPECT_EQ(finished.back(), 3);
  TestStage::takeErrors();
  attachment->Release();
}

TEST_F(EquipmentTest, ACardShowsOffItsSuperWeaponAndKeepsItsBody) {
  addRows("ResShowmodelList", "- {ID: {weapon: 60, title: 1}, model: [staff]}");
  enter();
  const auto param = helper().GenerateCreateCardParam(kSwordsman, pointOf(0, {0, 0, 3}), "Guest", false);
  param->m_SerialID = 7001;
  param->m_superWeapon = 60;
  CardActor* card = helper().CreateCard(param);
  ASSERT_TRUE(waitForModel(card));
  const Ptr<SceneObject> body = card->gameObject();
  // Asked anew each time, because the part is another object after each swap.
  const auto weapon = [&] { return card->m_ActorInstance->GetPart(InstanceObjectParamsID::RightWeapon); };
  body->addComponent<LoopChangeWeaponController>()->InitSuperWeaponData(card, 60);

  // The controller changes between the staff and the usual weapon by itself; the number of staffs
  // in use tells which one is held now.
  for (const int staffs : {1, 0}) {
    ASSERT_TRUE(runUntil([&] { return inUse(RessType::RT_Weanpon, "staff") == staffs; }, 12));
    run(0.2);
    // A swap must not rebuild the card, or whatever hangs on its object would be lost.
    EXPECT_EQ(card->gameObject(), body);
    ASSERT_TRUE(weapon());
    EXPECT_TRUE(weapon()->isActive() && weapon()->transform()->isChildOf(body->transform()));
    EXPECT_TRUE(FollowCamera::Shared().m_Camera->cullingMask >> weapon()->layer() & 1);
    HighLightEvent glow;
    glow.m_target = HighLightEvent::Weapon;
    glow.m_time = 1;
    card->HandleHightLightEvent(glow);
    // The highlight has to reach the weapon that has just come, not the one that it replaced.
    EXPECT_TRUE(weapon()->component<ShaderControllerDLL>()->isHighLightOn);
  }

  // Hidden before the next swap, so the staff that arrives later must take over the hidden layer
  // by itself.
  card->SetAcotrForceHide(true);
  ASSERT_TRUE(runUntil([&] { return inUse(RessType::RT_Weanpon, "staff") == 1; }, 12));
  run(0.2);
  EXPECT_EQ(weapon()->layer(), LayerConstants::HideActor());
}

TEST_F(EquipmentTest, EquipmentThatNobodyTakesGoesBackToItsPool) {
  addRows("ResConstantList", "- {ID: 2000104, value: 0.3}\n- {ID: 2000105, value: 0.6}");
  enter();
  const Ptr<InstanceObject> item = ResourceMgr::CreateInstance(RessType::RT_MonsterPrefab, "chest");
  item->m_GameObject->setActive(true);
  item->m_GameObject->addComponent<DropEquipCollider>()->Init(1);
  // With 0.3 and 0.6 in the table, the item is still out after 0.5 seconds and back after 0.7.
  run(0.5);
  EXPECT_EQ(inUse(RessType::RT_MonsterPrefab, "chest"), 1);
  run(0.2);
  EXPECT_EQ(inUse(RessType::RT_MonsterPrefab, "chest"), 0);
}

TEST_F(EquipmentTest, GenesAreSortedIntoPartsAndAPattern) {
  addRows("ResMountGeneList", R"(
- {ID: 1, geneType: 1, prefab: body, suitGeneId: 8}
- {ID: 2, geneType: 2, texture: spots, tiling_x: 2, suitGeneId: 8}
- {ID: 3, geneType: 3, prefab: tail}
- {ID: 4, geneType: 4, prefab: mane}
- {ID: 5, geneType: 5, prefab: horn}
- {ID: 6, geneType: 6, prefab: harness}
- {ID: 7, geneType: 7, prefab: ignored}
- {ID: 8, geneType: 8, prefab: "80", suitSections: [1, 2]})");
  addRows("ResMountGeneSuitList", "- {ID: 80, sections: [2, 3, 1]}");
  ASSERT_TRUE(start());
  const MountLook look = MountSystem::GetGeneExcelData({1, 2, 3, 4, 5, 6, 7});
  // The order differs from that of the genes. Gene 2 gives only the pattern, and gene 7 adds
  // nothing.
  EXPECT_THAT(look.models, ElementsAre("body", "harness", "horn", "mane", "tail"));
  EXPECT_EQ(look.patternName, "spots");
  // The prefab "80" names the suit, and suitSections count from 0 in its sections [2, 3, 1]:
  // places 1 and 2 are genes 3 and 1, tail and body.
  EXPECT_THAT(MountSystem::GetGeneExcelData({8}).models, ElementsAre("body", "tail"));
  // The order of the genes does not matter, but the suit must be complete: without gene 1 the
  // answer is 0.
  EXPECT_EQ(MountSystem::GetSuitIdByGeneList({3, 2, 1}), 8);
  EXPECT_EQ(MountSystem::GetSuitIdByGeneList({3, 2}), 0);
}

TEST_F(EquipmentTest, AMountComesUnlessItsLoadIsStopped) {
  enter();
  MountSystem& mounts = *MountSystem::Instance();
  List<Ptr<SceneObject>> come;
  const auto load = [&] {
    return mounts.GetMountModelByGeneList(
        {301}, [&](const Ptr<SceneObject>& model) { come.add(model); }, RessType::RT_Mount, RessStorgeType::RST_Never);
  };
  // Stopped before the model could arrive, so just the second load may call back and keep a horse
  // in use.
  mounts.StopLoadMount(load(), false);
  load();
  run(0.5);
  EXPECT_EQ(come.count(), 1);
  EXPECT_EQ(inUse(RessType::RT_Mount, "horse"), 1);
}

TEST_F(EquipmentTest, ADropsEffectsComeAndGoWithItsModel) {
  addRows("ResMonsterList",
          "- {ID: 402, hurtType: 1, monsterAttrID: 401, monsterModelResourcesID: 201, monsterOutputID: 402}");
  addRows("ResMonsterOutputList", "- {ID: 402, dropItem: [{ID: 2001, Num: 1}], banPickTime: 60000}");
  enter();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 6});
  DropActor* drop = helper().CreateDrop(helper().NewCreateMonsterParam(402, 1, soldier));
  const auto effects = [] {
    return inUse(RessType::RT_SkillItem, "fx_diaoluo_buff_1_item") +
           inUse(RessType::RT_SkillItem, "fx_diaoluo_zidongshiqu");
  };
  EXPECT_TRUE(runUntil([&] { return effects() == 2; }, 3));
  EXPECT_EQ(drop->m_dropFromID, kSoldier);
  // A drop must not become a target, although it is made from a monster's row.
  EXPECT_FALSE(actors().GetEnemys(hero()).contains(drop));
  helper().Destroy(drop->m_SerialID, true);
  // Read without letting a frame pass: the effects are given back together with the drop.
  EXPECT_EQ(effects(), 0);
}

TEST_F(EquipmentTest, ACatapultTurnsWithinItsLimitsWhereverItStarts) {
  enter();
  SceneActor* actor = spawn(kSoldier, {0, 0, 5});
  actor->SetViewRotation(Rotation::euler(0, 350, 0));
  const auto catapult = make<VehicleTouShiChe>(*actor->GetMonsterData());
  catapult->Init(actor);
  catapult->HandleShowFireCamera(false);
  const auto steer = [&](float side, int frames) {
    VInt3 move;
    for (int i = 0; i < frames; ++i) catapult->HandleMove({side, 0}, move);
    return actor->GetViewEulerAngelY();
  };
  // Twelve calls turn it by 20 degrees, from 350 over the zero to 10. The limits lie 60 to each
  // side of the start: 410 is 50, and 290 on the other side, so comparing raw angles would fail at
  // the wrap.
  EXPECT_NEAR(steer(1, 12), 10, 0.5f);
  EXPECT_NEAR(steer(1, 100), 50, 0.1f);
  EXPECT_NEAR(steer(-1, 100), 290, 0.1f);
  catapult->Release();
}

}  // namespace
