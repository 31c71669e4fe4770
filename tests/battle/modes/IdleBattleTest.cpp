/*
 * Runs the idle battle, a scene laid over the city whose camera draws into the texture of a
 * picture, and checks that it can be opened, refilled, closed and released at odd moments without
 * leaving anything behind. Cards and picture count only after OpenScene. Close ends the fight but
 * keeps the enemies for the next opening, while OnSceneRelease or a change of map gives models and
 * textures back. The tests run frames until the lists of fighters or the state of an enemy show
 * what is expected.
 */
#include "battle/idle/IdleBattleEnemyController.h"
#include "battle/idle/IdleBattlePlayerController.h"
#include "battle/idle/IdleBattleSceneManager.h"
#include "battle/modes/ModesStage.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/widgets/UiTexture.h"
#include "map/AdditiveSceneMgr.h"

namespace {

using namespace brelm;
using Enemy = IdleBattleEnemyState;

struct IdleBattle : ModesStage, testing::Test {
  static IdleBattleSceneManager& battle() { return *IdleBattleSceneManager::Instance(); }

  // An existing picture is used again. The cards fill three places in order, and a 0 leaves its
  // place empty.
  void open(const List<int>& cards) {
    if (!picture) picture = SceneObject::create("picture")->addComponent<UiTexture>();
    battle().OpenScene([] { TestStage::note("there"); });
    battle().SetCardsAndRT(cards, picture->transform());
  }
  // Three enemies are expected whatever the number of heroes, so even with no cards this waits
  // until the scene has been filled.
  bool awaitFighters(int heroes) {
    return runUntil([=] { return battle().GetPlayerList().count() == heroes && battle().GetEnemyList().count() == 3; });
  }
  /// "101@0 ": each card with its place.
  static std::string heroes() {
    List<std::string> all;
    for (const auto& hero : battle().GetPlayerList()) {
      const float z = hero->GetPosition().z;
      // The place follows from the sign of z: 0 is the middle, above it lies place 1, below it
      // place 2. The cards {101, 0, 102} therefore read "101@0 102@2".
      all.add(concat(hero->m_cardID, "@", z == 0 ? 0 : z > 0 ? 1 : 2));
    }
    all.sort();
    return joinText(all, " ");
  }
  /// The one who comes to the hero in the middle.
  static Ptr<IdleBattleEnemyController> firstEnemy() {
    for (const auto& enemy : battle().GetEnemyList()) {
      if (enemy->GetPosition().z == 0) return enemy;
    }
    return nullptr;
  }

  Ptr<UiTexture> picture;
};

TEST_F(IdleBattle, GoesOnInItsTextureWithTheCardsThatAreGiven) {
  enterCity();
  const int texturesBefore = RenderTexture::temporariesOut();
  // Cards given before the scene is opened must leave no trace: no 103 is among the heroes below.
  battle().SetCardsAndRT({103, 103, 103}, nullptr);
  open({101, 0, 102});
  ASSERT_TRUE(awaitFighters(2));
  EXPECT_EQ(TestStage::takeCalls(), "there");
  EXPECT_EQ(heroes(), "101@0 102@2");
  const auto camera = SceneObject::find("IdleBattleCamera")->component<Camera>();
  EXPECT_TRUE(camera->target && camera->target == picture->mainTexture());

  const auto enemy = firstEnemy();
  // One full round of a single enemy, whose object goes on after its death instead of being
  // replaced.
  for (const Enemy state : {Enemy::Move, Enemy::Dead, Enemy::Wait, Enemy::Move})
    ASSERT_TRUE(runUntil([&] { return enemy->m_curState() == state; })) << static_cast<int>(state);

  const auto spearman = battle().GetPlayerList()[battle().GetPlayerList()[0]->m_cardID == 101 ? 0 : 1];
  battle().SetCardsAndRT({102, 101, 101}, nullptr);
  // No frame has run since the new cards, so this is the same fighter of card 101, moved from
  // place 0 to place 1 rather than built anew.
  EXPECT_GT(spearman->GetPosition().z, 0);
  ASSERT_TRUE(awaitFighters(3));
  // Three lists follow each other without a frame between them, and only the last may count.
  battle().SetCardsAndRT({101, 0, 103}, nullptr);
  battle().SetCardsAndRT({101, 0, 103}, nullptr);
  battle().SetCardsAndRT({101, 103, 0}, nullptr);
  run(1);
  EXPECT_EQ(heroes(), "101@0 103@1");

  battle().Close();
  battle().Close();
  EXPECT_EQ(SceneSet::active()->name(), "City");
  // After closing, the enemy rests in Wait, and the next opening has to rouse this same object.
  EXPECT_EQ(enemy->m_curState(), Enemy::Wait);
  open({101, 103, 0});
  EXPECT_TRUE(runUntil([&] { return enemy->m_curState() == Enemy::Dead; }));

  // The models go back as the next battle needs them.
  ASSERT_TRUE(runUntil([&] { return enemy->m_curState() == Enemy::Wait; }));
  // Taken before the release, to look at the model itself after it has left the enemy.
  const Ptr<Transform> body = enemy->transform()->find("MeshRenderer");
  battle().OnSceneRelease();
  EXPECT_TRUE(body->object()->activeSelf());
  EXPECT_EQ(lent(RessType::RT_MonsterPrefab, "soldier"), 0);
  EXPECT_EQ(RenderTexture::temporariesOut(), texturesBefore);
}

TEST_F(IdleBattle, CanBeLeftAtAnyMoment) {
  enterCity();
  // The growing counts of frames interrupt the loading and building at different steps; with 0 the
  // battle is closed before a single frame has run.
  for (const int frames : {0, 1, 2, 3, 4, 5, 6, 8, 12}) {
    SCOPED_TRACE(frames);
    open({102, 103, 0});
    stage.frames(frames, kFrame);
    battle().Close();
    run(0.5);
    EXPECT_FALSE(SceneObject::find("SceneRoot"));
    EXPECT_EQ(SceneSet::active()->name(), "City");

    // Torn down while it is being built, and built again at once.
    battle().OnSceneRelease();
    forgetTemplates();
    open({103, 102, 0});
    stage.frames(frames, kFrame);
    battle().OnSceneRelease();
    open({0, 0, 102});
    run(1);
    EXPECT_EQ(heroes(), "102@2");
    EXPECT_EQ(battle().GetEnemyList().count(), 3);
    EXPECT_EQ(lent(RessType::RT_MonsterPrefab, "hero_halberd_H"), 0);
    // The scene goes with the map, also when that is entered again.
    enter(frames % 4 ? kCity : kYard);
    // Counts divisible by 4 have gone by way of the yard and come back here; the others entered
    // the city again directly.
    if (frames % 4 == 0) enterCity();
    // Makes open create a new picture in the map that was just entered.
    picture = nullptr;
  }
}

TEST_F(IdleBattle, ClosesItsOwnSceneAndNotTheOneOverIt) {
  enterCity();
  open({101, 102, 0});
  ASSERT_TRUE(awaitFighters(2));
  const auto& scenes = AdditiveSceneMgr::Instance();
  scenes->EnterAdditiveScene("Village");
  ASSERT_TRUE(runUntil([] { return SceneSet::active()->name() == "Village"; }));
  // Close has to take its own scene away from underneath and leave the Village alone, so that
  // leaving the Village uncovers the City.
  battle().Close();
  EXPECT_EQ(SceneSet::active()->name(), "Village");
  scenes->ExitAdditiveScene(/*releaseScene=*/true);
  EXPECT_EQ(SceneSet::active()->name(), "City");
}

TEST_F(IdleBattle, ItsFightersMayBeDestroyedWithTheScene) {
  enterCity();
  open({101, 102, 0});
  ASSERT_TRUE(awaitFighters(2));
  destroyNow(SceneObject::find("SceneRoot"));
  EXPECT_TRUE(battle().GetEnemyList().empty());
  EXPECT_EQ(lent(RessType::RT_MonsterPrefab, "soldier"), 0);
}

TEST_F(IdleBattle, EndsWithItsMapWhetherItsSceneHasComeOrNot) {
  // Counted once before both rounds, so that a texture kept by either of them shows up.
  const int texturesBefore = RenderTexture::temporariesOut();
  for (const bool hasCome : {true, false}) {
    SCOPED_TRACE(hasCome);
    enterCity();
    open({101, 102, 0});
    if (hasCome) ASSERT_TRUE(awaitFighters(2));
    enter();
    // With the map gone, new cards and a new picture must not take a texture any more.
    battle().SetCardsAndRT({103, 0, 0}, SceneObject::create("later")->addComponent<UiTexture>()->transform());
    run(0.5);
    EXPECT_EQ(RenderTexture::temporariesOut(), texturesBefore);
  }
}

TEST_F(IdleBattle, AMonsterStaggersFliesAndLands) {
  enterCity();
  open({});
  ASSERT_TRUE(awaitFighters(0));
  const auto enemy = firstEnemy();
  ASSERT_TRUE(runUntil([&] { return enemy->m_curState() == Enemy::Idle; }));
  // A hit without hard time does not stagger, so the enemy is still in Idle afterwards.
  enemy->OnGetAttack({}, {.m_hardTime = 0});
  run(0.1);
  EXPECT_EQ(enemy->m_curState(), Enemy::Idle);

  const IdleBattleHardData launch{.m_floatVSpeed = 10, .m_floatVSpeedReduce = 10, .m_isHitFloat = true};
  enemy->OnGetAttack({}, launch);
  run(1);
  // Thrown up at 10 and slowed by 10 each second, he is at his highest after one second: 10 x 1 -
  // 5 x 1 = 5.
  EXPECT_NEAR(enemy->GetPosition().y, 5, 0.3f);
  enemy->OnGetAttack({}, launch);
  run(0.7);
  // Hit again in the air, he rises less: 2.45 is the top of a throw at 7, reached after 0.7
  // seconds (7 x 0.7 - 5 x 0.49). A second throw at the full 10 would add 4.55 and miss the
  // tolerance.
  EXPECT_NEAR(enemy->GetPosition().y, 5 + 2.45f, 0.4f);
  ASSERT_TRUE(runUntil([&] { return enemy->m_curState() == Enemy::Dead; }));
  EXPECT_EQ(enemy->GetPosition().y, 0);
  EXPECT_FALSE(enemy->CanGetAttack());
}

TEST_F(IdleBattle, SkillsHitAsOftenAsTheirRowsSay) {
  struct Case {
    const char* display;
    int hitsOfASkill;
  };
  // The enemy stands 2.3 ahead. Damage 1 is a sector that reaches him, 2 a circle that does not, 3 a rectangle that
  // does, 4 of a scope that is not known.
  const Case cases[] = {
      {"Attack: [{ID: 1, Time: [100, 200], RepeatTime: 3, RepeatMutex: 1}]", 1},
      {"Attack: [{ID: 1, Time: [100, 200], RepeatTime: 3}]", 3},
      {"Attack: [{ID: 1, Time: [100], MutexGroup: 5}, {ID: 3, Time: [300], MutexGroup: 5}]", 1},
      {"Attack: [{ID: 1, Time: [100]}, {ID: 3, Time: [300]}, {ID: 2, Time: [400]}, {ID: 4, Time: [500]}, {ID: 5}]", 2},
      // Its effect is still running when the skill comes again.
      {"BulletID: [10000], BulletShotTime: [100], Effect: [{Type: fx_spark, Time: [0, 1500], Position: 1}]", 1},
  };
  addRows("ResDamageList", R"(
- {ID: 1, DamageScopeType: 7, DamageScopeParam1: 2000, DamageScopeParam2: 90}
- {ID: 2, DamageScopeType: 1, DamageScopeParam1: 1000, DamageScopeParam2: 700}
- {ID: 3, DamageScopeType: 3, DamageScopeParam1: 1000, DamageScopeParam2: 1000, DamageDeflection: "1000,900"}
- {ID: 4, DamageScopeType: 5, DamageScopeParam1: 9000})");
  addRows("ResBulleteffectgroupList", "- {ID: 10000, bulletID: [1, 1, 2]}");
  addRows("ResBulletEffectList", "- {ID: 1, bulletflyfx: fx_spark, lifttime: 300, bulletspeed: 5000}");
  // Each case gets a card of its own, 701 to 705. Its rows for card, monster, weapon, combo, skill
  // and display are tied together by one number, so id is raised only in the last of them.
  for (int id = 701; const Case& one : cases) {
    addRows("ResCardStateList", concat("- {ID: ", id, ", monsterID: ", id, "}"));
    addRows("ResMonsterList", concat("- {ID: ", id, ", monsterModelResourcesID: 101, weaponID: ", id, "}"));
    addRows("ResWeaponList", concat("- {ID: ", id, ", set: ", id, ", fx_r: spear, ctrlName: spear}"));
    addRows("ResComBoList", concat("- {ID: {ID: ", id, ", ComboID: 1}, SkillID: ", id, ", NeedWeapon: ", id,
                                   R"(, Key: A, condition: [{type: 1, strParam: ""}, {type: 1, strParam: AA}]})"));
    addRows("ResSkillList", concat("- {ID: ", id, ", AnimName: attack1}"));
    addRows("ResSkillDisplayList", concat("- {ID: ", id++, ", HardTime: [0, 1000], ", one.display, "}"));
  }
  enterCity();
  open({});
  ASSERT_TRUE(awaitFighters(0));
  const auto enemy = firstEnemy();
  const auto config = battle().m_rootTrans->object()->component<IdleBattleConfig>();
  // The config belongs to the scene, so the battle is opened once to reach it, then closed and
  // opened again. An idle time from 0.5 to 0.5 takes chance out of the count, and a limit of 1000
  // lies far above the 4 x 3 = 12 hits of the largest case.
  config->m_playerConfigList[0]->m_idleTimeRange = {0.5f, 0.5f};
  config->m_enemyConfigList[0]->m_maxHitCnt = 1000;
  battle().Close();
  open({});
  ASSERT_TRUE(runUntil([&] { return enemy->m_curState() == Enemy::Idle; }));

  for (int id = 701; const Case& one : cases) {
    battle().SetCardsAndRT({id++}, nullptr);
    ASSERT_TRUE(awaitFighters(1));
    // Two combos of two skills each; every hit begins a stagger.
    int hits = 0;
    for (int i = 0; i < 4.9 / kFrame; ++i) {
      const Enemy before = enemy->m_curState();
      frame();
      // Counts the entries into HitBack and not the frames spent in it, so a hit that lands while
      // he still staggers adds nothing.
      hits += before != Enemy::HitBack && enemy->m_curState() == Enemy::HitBack;
    }
    EXPECT_EQ(hits, 4 * one.hitsOfASkill) << one.display;
    battle().SetCardsAndRT({}, nullptr);
    // No frame has run since the heroes were taken away, so the effect has to be back in the pool
    // at once, even if it was still running.
    EXPECT_EQ(lent(RessType::RT_SkillItem, "fx_spark"), 0);
    run(1);
  }
}

}  // namespace
