/*
 * Makes the actors for dropped items, and the creation record for a monster that another actor
 * leaves behind. NewCreateMonsterParam derives such a record from its source, while CreateDrop
 * turns a complete record into an actor, either by reusing a known one or by fetching one from the
 * pool, filling it and passing it to OnCreate. The callback given to the pool adds the effect and
 * the entry in the drop container. Quality lookup and the stacking of drop objects stand apart
 * from that path.
 */
#include "actors/containers/TypedActorContainers.h"
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/DropActor.h"
#include "core/settings/LayerConstants.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "schema/enums/CardTeamType.h"
#include "schema/tables/cards.h"
#include "schema/tables/items.h"
#include "schema/tables/weapons.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

// The cast holds because CreateDrop passes this callback along with ActorType::Drop.
void DropCreateEndCallBack(BaseSceneActor* actor) {
  const LifePtr<DropActor> drop = static_cast<DropActor*>(actor);
  drop->CreateDropFx();
  GameActorMgr::Instance()->dropActorContainer->AddDropActorList(drop.get());
}

// An id without a row counts as quality 1, like an id that falls in no known range.
template <class Table>
int qualityIn(int itemID) {
  const auto row = TableLoader::Instance()->GetEntry<Table>(itemID);
  return row ? row->quality : 1;
}

}  // namespace

DropActor* DropCreator::CreateDrop(const Ptr<CreateMonsterParam>& param) {
  // A missing param is turned into missing data, so one check refuses and logs both cases.
  if (!MonsterCreator::IsComplete(param ? param->m_creatureData : nullptr)) return nullptr;
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  if (BaseSceneActor* known = helper.Reinitialize(ActorType::Drop, param)) return static_cast<DropActor*>(known);

  auto* drop = static_cast<DropActor*>(helper.FetchFromPool(ActorType::Drop, *param, &DropCreateEndCallBack));
  // Set before OnCreate, so the actor carries them while it is set up. A reused actor has returned
  // above and does not pass here.
  drop->m_uniqueID = param->m_uid;
  drop->m_dropFromID = param->m_dropFromID;
  drop->m_NeedRefreshScene = param->m_AsyncLoading;
  return helper.OnCreate(drop, param) ? drop : nullptr;
}

// The bounds are inclusive: 2000 is looked up among the cards and 2001 among the items. An id such
// as 4500 lies in no range, so IsSoulDrop decides between the war soul table and plain 1.
int DropCreator::GetFxToFromId(int itemID) {
  const auto isIn = [itemID](int first, int last) { return itemID >= first && itemID <= last; };
  if (isIn(1001, 2000)) return qualityIn<ResCardStateList>(itemID);
  if (isIn(2001, 4000) || isIn(10000, 101999)) return qualityIn<ResItemList>(itemID);
  if (isIn(5001, 6000)) return qualityIn<ResWeaponbasicList>(itemID);
  return IsSoulDrop(itemID) ? qualityIn<ResCardWarSoulList>(itemID) : 1;
}

// The step is added to the actor's own m_brokenPosition and stays there, so its drops pile up: the
// first lies 3000 raw units above the starting height, the second 6000.
void DropCreator::SetDropRoot(const Ptr<SceneObject>& dropItem, SceneActor& actor, const std::string& nameIndex) {
  constexpr VInt kStackStep = VInt::Raw(3000);
  actor.m_brokenPosition.y += kStackStep;
  dropItem->transform()->setLocalPosition(actor.m_brokenPosition.vec3());
  dropItem->transform()->setLocalScale(Vector3::one);
  dropItem->setName(concat(actor.m_SerialID, "_drop", nameIndex));
  dropItem->setLayer(LayerConstants::Item());
}

// ---- The helper's entries

DropActor* GameActorMgrHelper::CreateDrop(const Ptr<CreateMonsterParam>& param) {
  return DropCreator::CreateDrop(param);
}

void GameActorMgrHelper::SetDropRoot(const Ptr<SceneObject>& dropItem, SceneActor* actor,
                                     const std::string& nameIndex) {
  if (dropItem && actor) DropCreator::SetDropRoot(dropItem, *actor, nameIndex);
}

// Throws InvalidArgument without an actor that has monster data, because the scale and
// m_dropFromID are read from it. The id and level describe the new monster.
Ptr<CreateMonsterParam> GameActorMgrHelper::NewCreateMonsterParam(int id, int level, SceneActor* sceneActor) {
  const Ptr<MonsterData> source = sceneActor ? sceneActor->GetMonsterData() : nullptr;
  if (!source) throw InvalidArgument(concat("Monster ", id, " cannot be left behind by an actor who is not there"));
  const auto data = make<MonsterData>(id, level, false, 0, false, CardTeamType::MainTeam);
  const auto param = make<CreateMonsterParam>();
  param->m_creatureData = data;
  param->m_PrefabID = static_cast<uint32_t>(id);
  param->m_SerialID = GameActorMgr::Instance()->GetSerailID(id);
  param->m_pointType = PointType::PT_Monster;
  param->m_machineType = ActorMachineType::MONSTER_MACHINE;
  param->m_position = sceneActor->GetLogicPosition().vec3();
  param->m_rotation = RandomDropRotation();
  param->m_scale = Vector3::one * source->m_modelScale.scalar();
  param->m_dropFromID = source->m_ID;
  param->m_isIgnoreDamage = MonsterCreator::IgnoresDamage(*data);
  return param;
}

Vector3 GameActorMgrHelper::RandomDropRotation() {
  // Nothing in a fight depends on how a drop is turned.
  const SharedLogic::ForTheView scope;
  // The scope is a named variable so that it is still alive while the number is drawn.
  return {0, static_cast<float>(Random::range(-180, 180)), 0};
}

}  // namespace brelm
