/*
 * Adds monsters, models and a chest to the yard's tables for cases such as a model that cannot be
 * loaded or attributes that are absent. The tests usually enter the map first, then describe a
 * point relative to the hero and have the helper make a monster from it. Models arrive some frames
 * later, so a test that touches one has to wait for it.
 */
#pragma once
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/kinds/DropActor.h"
#include "actors/kinds/NPCActor.h"
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

/// The yard, with rows for the kinds of actors that the sample game's own monsters are not.
struct RegistryStage : MapStage, testing::Test {
  static constexpr int kDrop = 401, kWind = 901, kBuilding = 902, kWithoutModel = 903, kWithoutAttributes = 904;
  static constexpr int kChest = 905;

  // The rows are added on construction, so they are in place before a test enters the map.
  // Monsters 901 to 903 share attribute row 201 and differ in their models. 904 is the reverse,
  // with model row 201 and an attribute id of its own.
  RegistryStage() {
    addRows("ResMonsterList", R"(
- {ID: 901, name: Wind, monsterAttrID: 201, monsterModelResourcesID: 901}
- {ID: 902, name: Tower, monsterAttrID: 201, monsterModelResourcesID: 902}
- {ID: 903, name: Ghost, monsterAttrID: 201, monsterModelResourcesID: 903}
- {ID: 904, name: Nobody, monsterAttrID: 904, monsterModelResourcesID: 201})");
    addRows("ResMonsterModelResourcesList", R"(
- {ID: 901, modelPath: fx_ball, type: 34}
- {ID: 902, modelPath: chest, type: 51}
- {ID: 903, modelPath: no_such_model})");
    addRows("ResCollectionItemList", "- {ID: 905, name: Chest, canCollectModel: chest}");
  }

  static GameActorMgr& actors() { return *GameActorMgr::Instance(); }
  static GameActorMgrHelper& helper() { return *GameActorMgrHelper::Instance(); }

  // The place is counted from the hero, so the map must have been entered.
  static Ptr<ReqMapItem> pointOf(int monsterId, const Vector3& fromHero, PointType type = PointType::PT_Monster) {
    const auto point = make<ReqMapItem>();
    point->m_id = monsterId;
    point->m_pointType = static_cast<int>(type);
    point->m_level = 1;
    point->m_position = make<ReqVector3>(hero()->GetPosition() + fromHero);
    return point;
  }
  static SceneActor* create(int monsterId, const Vector3& fromHero = {0, 0, 3},
                            PointType type = PointType::PT_Monster) {
    return helper().InitNewMonster(pointOf(monsterId, fromHero, type));
  }
  /// False when its model does not come.
  bool waitForModel(const LifePtr<SceneActor>& actor) {
    // The wait also ends when the actor is destroyed, and the second check turns that case into
    // false. The weak pointer makes it safe to ask.
    return runUntil([&] { return !actor || actor->m_isInView(); }, 5) && actor;
  }
};

}  // namespace brelm
