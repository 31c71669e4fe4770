#pragma once
#include <gmock/gmock.h>

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/kinds/CardActor.h"
#include "client/ClientStage.h"
#include "core/states/BaseGameState.h"
#include "engine/device/Input.h"
#include "engine/picture/FramePicture.h"
#include "lua/CLuaSys.h"
#include "resources/LoadingSys.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"

namespace brelm {

/// The whole client on a map of the sample game, entered as a player enters it.
///
///   MapStage map;
///   map.addRows("ResBuffList", "- {ID: 1, …}");   // if wanted, before entering
///   map.enter();
///   SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 2});
///   map.run(1.5);
///
/// A test fails if errors are left in the log at its end; those that it expects it takes (`TestStage::takeErrors`).
struct MapStage : ClientStage {
  /// The yard is an empty dungeon: 7 free metres to each side of the hero, 12 ahead, 6 behind. He looks along +z.
  static constexpr int kCity = 1, kDungeon = 2, kArena = 3, kYard = 9;
  static constexpr int kSpearman = 101, kSwordsman = 102, kHalberdier = 103;
  static constexpr int kSoldier = 201, kArcher = 202, kBoss = 203;
  static constexpr double kFrame = 1.0 / 30;

  ~MapStage() { EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()); }

  /// Logs in if need be, and runs until the map has loaded and has its hero. Throws when it does not come to that.
  void enter(int mapId = kYard) {
    if (state() == EGameStateType::StateNone) {
      if (!start()) giveUp("the start");
      script("Account.PlayAlone()");
      // The practice yard would keep all gauges full.
      script("require 'Maps'.byId[9].isPractice = false");
    }
    script(concat("MapManager.EnterMap(", mapId, ")"));
    frame();
    if (!runUntil([] { return LoadingSys::GetLoadingProgress() == 0 && BaseGameState::ProgressValue() == 1; }))
      giveUp("the loading");
    if (!runUntil([] { return hero() && hero()->gameObject(); })) giveUp("the hero's creation");
    run(0.2);
  }

  static CardActor* hero() { return GameActorMgr::Instance()->GetHeroPlayer(); }

  enum class Mind { Asleep, Thinking };
  /// A monster so far from the hero, facing along -z, with its model. Unless it is to think, its AI is off.
  SceneActor* spawn(int monsterId, const Vector3& fromHero, Mind mind = Mind::Asleep) {
    SceneActor* monster = create(monsterId, fromHero);
    const auto isThere = [&] {
      if (mind == Mind::Asleep) monster->SetAIEnable(false);
      return monster->gameObject() && monster->m_isInView();
    };
    if (!runUntil(isThere, 5)) giveUp("the monster's model");
    return monster;
  }
  /// The same without waiting for anything: of a crowd only some are shown.
  SceneActor* create(int monsterId, const Vector3& fromHero) {
    const auto point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_Monster);
    point->m_id = monsterId;
    point->m_uid = ++lastUid;
    point->m_level = point->m_pass = point->m_batch = 1;
    point->m_areaRedius = 12, point->m_visionField = 14, point->m_chaseField = 40;
    point->m_position = make<ReqVector3>(hero()->GetPosition() + fromHero);
    point->m_rotation = make<ReqVector3>(0, 180, 0);
    point->m_scale = make<ReqVector3>(Vector3::one);
    SceneActor* monster = GameActorMgrHelper::Instance()->InitNewMonster(point);
    if (!monster) giveUp("the monster's creation");
    return monster;
  }

  // ---- Time, at 30 frames a second

  void frame() { stage.frame(kFrame); }
  void run(double seconds) {
    for (; seconds > kFrame / 2; seconds -= kFrame) frame();
  }
  /// Tells whether the test came to hold within so many seconds.
  template <class Test>
  bool runUntil(Test test, double seconds = 20) {
    for (; !test(); seconds -= kFrame) {
      if (seconds < 0) return false;
      frame();
    }
    return true;
  }

  // ---- Hands and eyes

  /// Down in one frame and up in the next.
  void hit(Key key) {
    Input::press(key), frame();
    Input::release(key), frame();
  }
  /// Runs a chunk among the game's scripts.
  static Value script(const std::string& chunk) { return CLuaSys::Instance()->DoString(chunk); }
  /// For whoever wants to look at what a test does.
  void picture(const std::string& file) {
    FramePicture::prepare();
    frame();
    FramePicture::save(file);
  }

  int lastUid = 1000;

 protected:
  [[noreturn]] static void giveUp(const char* step) {
    auto errors = TestStage::takeErrors();
    errors.resize(std::min<size_t>(errors.size(), 8));
    throw InvalidOperation(concat(step, " has not come to its end\n", joinText(errors, "\n")));
  }
};

}  // namespace brelm
