#include "ui/hud/NewHeadNameModule.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/PointType.h"
#include "ui/hud/HeadNameDepthMgr.h"
#include "ui/hud/HeadObjectSys.h"
#include "ui/hud/HudEvents.h"
#include "ui/hud/items/EnemyEliteHeadNameItems.h"
#include "ui/hud/items/FriendEliteHeadNameItems.h"
#include "ui/hud/items/MainCityHeadNameItems.h"
#include "ui/hud/items/PlainHeadNameItems.h"
#include "view/camera/follow/CameraTuning.h"

namespace brelm {
namespace {

using ItemKind = NewHeadItemType;

constexpr int kScaleConstant = 2198001, kMinScaleConstant = 2198003, kMaxScaleConstant = 2198004;
constexpr int kOffsetConstant = 2198005, kOffsetFactorConstant = 2198006, kScaleAddConstant = 2198007;
constexpr int kEnemyBarsConstant = 2181321;
constexpr int kNoCap = -1;
constexpr Vector3 kPlaceOfNobody(-10000, 0, 0);

struct NewHeadItemTypeConfig {
  Ptr<HeadNameItemBase> (*create)();
  int m_limitCnt;
  bool isUnderEliteRoot;
};

template <class Item>
Ptr<HeadNameItemBase> newHeadItem() {
  return make<Item>();
}

/// In the order of the kinds.
constexpr NewHeadItemTypeConfig kHeadItemKinds[] = {
    {newHeadItem<NewEnemyArenaHeadNameItem>, kNoCap, false},
    {newHeadItem<NewFriendArenalHeadNameItem>, kNoCap, false},
    {newHeadItem<NewFriendNormalHeadNameItem>, kNoCap, false},
    {newHeadItem<NewEnemyNormalHeadNameItem>, 40, false},
    {newHeadItem<NewEnemyEliteHeadNameItem>, kNoCap, true},
    {newHeadItem<NewFriendEliteHeadNameItem>, kNoCap, true},
    {newHeadItem<NewEnemyPVPHeadNameItem>, kNoCap, false},
    {newHeadItem<NewFriendPVPHeadNameItem>, kNoCap, false},
    {newHeadItem<MainCityNPCHeadNameItem>, 20, true},
    {newHeadItem<MainCityPlayerHeadNameItem>, 20, true},
};

const NewHeadItemTypeConfig& configOf(ItemKind kind) { return kHeadItemKinds[static_cast<size_t>(kind)]; }

float heightOf(const SceneActor& actor) {
  const ActorDisplayComponent* view = actor.viewComponent.get();
  if (!view) return 0;
  const VInt mount = view->m_isOnMount() && view->m_mountComponent ? view->m_mountComponent->height() : VInt::zero;
  return (view->m_mainModelComponent->height + mount).scalar();
}

}  // namespace

// ---- Life

void NewHeadNameModule::Init() {
  m_names = {&HeadNameItemBase::ShowName, &HeadNameItemBase::m_isShowingName};
  m_bars = {&HeadNameItemBase::ShowHP, &HeadNameItemBase::m_isShowingHP};
  AddHandlers();
  m_tuning = {ConstantsData::GetThousandths(kScaleConstant),    ConstantsData::GetValue(kScaleAddConstant),
              ConstantsData::GetThousandths(kMinScaleConstant), ConstantsData::GetThousandths(kMaxScaleConstant),
              ConstantsData::GetThousandths(kOffsetConstant),   ConstantsData::GetThousandths(kOffsetFactorConstant)};
  for (size_t kind = 0; kind < m_pools.size(); ++kind)
    m_pools[kind].limit = GetHeadNameItemCountLimit(static_cast<ItemKind>(kind));
}

void NewHeadNameModule::AddHandlers() {
  using enum EEventType;
  Hear(ActorOutSight, this,
       [this](EventArg actor, EventArg) { ShowActorHeadNameItem(argAs<SceneActor>(actor), false); });
  Hear(ActorUpdateShowHeadBar, this, [this](EventArg actor, EventArg show) {
    if (holds<bool>(show)) ShowActorHeadNameItem(argAs<SceneActor>(actor), unbox<bool>(show));
  });
  for (const EEventType event : {UI_Msg_UpdateCreatureHP, UI_Msg_OnHurt}) {
    Hear(event, this, [this](EventArg actor, EventArg) {
      if (!LockStepNetMsgLogic::IsInStartingPhase()) UpdateActorHPItem(argAs<SceneActor>(actor));
    });
  }
  for (const EEventType event : {UI_Msg_UpdateBossHP, UI_Msg_UpdatePlayerHP})
    Hear(event, this, [this](EventArg actor, EventArg) { UpdateActorHPItem(argAs<SceneActor>(actor)); });
  Hear(EEventType::UpdateCurTaskNum, this, [this](EventArg actor, EventArg state) {
    if (argAs<SceneActor>(actor) && holds<Vector2>(state))
      this->UpdateCurTaskNum(*argAs<SceneActor>(actor), unbox<Vector2>(state).x, unbox<Vector2>(state).y);
  });
  Hear(EnterDungeonWaitBattle, this, [this](EventArg hasBegun, EventArg) {
    if (holds<int>(hasBegun)) unbox<int>(hasBegun) != 0 ? ShowAll(m_bars) : HideAll(m_bars);
  });
  Hear(UI_Msg_HideAllHP, this, [this](EventArg show, EventArg) {
    if (!holds<bool>(show) || isOnMap(MapKind::ARENA, MapKind::FREE_PRACTICE)) return;
    unbox<bool>(show) ? ShowAllActorHeadItem(true, true) : HideAllActorHeadItem(true, true);
  });
  Hear(ChangeActorTeam, this, [this](EventArg actor, EventArg) {
    ShowActorHeadNameItem(argAs<SceneActor>(actor), false);
    ShowActorHeadNameItem(argAs<SceneActor>(actor), true);
  });
  Hear(Dungeon_End, this, [this](EventArg, EventArg) { ForgetHiding(); });
  Hear(CameraReset, this, [this](EventArg, EventArg) { m_names.isHidden = m_bars.isHidden = false; });
}

void NewHeadNameModule::SetParent(Object* parent) { m_parentSys = dynamic_cast<HeadObjectSys*>(parent); }

void NewHeadNameModule::Release() { EventSys::RemoveHander(this); }

// ---- One actor

NewHeadItemType NewHeadNameModule::GetHeadNameItemType(const SceneActor& actor) {
  if (!actor.GetMonsterData()) return ItemKind::None;
  if (MapTools::IsInGBK3V3ReadyArea()) return actor.m_isHero() ? ItemKind::None : ItemKind::MainCityPlayerHeadNameItem;
  const bool isElite = actor.GetMonsterData()->m_quality >= Constants::ELITE_MIN_QULITY;
  if (isOnMap(MapKind::MAINCITY)) {
    if (actor.m_isHero() || !isElite) return ItemKind::None;
    return actor.pointType() == PointType::PT_Table_NPC ? ItemKind::MainCityNPCHeadNameItem
                                                        : ItemKind::MainCityPlayerHeadNameItem;
  }
  const bool isEnemy = GameActorMgr::Instance()->CheckIsEnemyByCampType(&actor);
  if (isOnMap(MapKind::ARENA))
    return isEnemy ? ItemKind::NewEnemyArenaHeadNameItem : ItemKind::NewFriendArenaHeadNameItem;
  if (isOnMap(MapKind::BATTLEPVP) || CacheLuaVariable::Shared().m_isPeakednessPVP)
    return isEnemy ? ItemKind::NewEnemyPVPHeadNameItem : ItemKind::NewFriendPVPHeadNameItem;
  if (HeadNameItemBase::IsUnmarkedHero(actor)) return ItemKind::None;
  if (isElite) return isEnemy ? ItemKind::NewEnemyEliteHeadNameItem : ItemKind::NewFriendEliteHeadNameItem;
  return isEnemy ? ItemKind::NewEnemyNormalHeadNameItem : ItemKind::NewFriendNormalHeadNameItem;
}

HeadNameItemBase* NewHeadNameModule::GetHeadNameItem(SceneActor* actor, bool createIfNotExist) {
  if (!actor) return nullptr;
  if (const Ptr<HeadNameItemBase>* item = m_headNameItemDic.get(actor->m_SerialID)) return item->get();
  const ItemKind kind = createIfNotExist ? GetHeadNameItemType(*actor) : ItemKind::None;
  const bool isNormal = kind == ItemKind::NewEnemyNormalHeadNameItem || kind == ItemKind::NewFriendNormalHeadNameItem;
  if (kind == ItemKind::None || (isNormal && !CacheLuaVariable::Shared().m_isShowEnemyNormalHP)) return nullptr;
  const Ptr<HeadNameItemBase> item = CreateNameItemByType(kind);
  m_headNameItemDic[actor->m_SerialID] = item;
  item->Init(*actor);
  return item.get();
}

void NewHeadNameModule::ShowActorHeadNameItem(SceneActor* actor, bool show) {
  // Asking for an item and giving it straight back would cost somebody else his, where the kind has a cap.
  const bool isShown = actor && show && actor->m_isInView();
  HeadNameItemBase* item = GetHeadNameItem(actor, isShown);
  if (!item) return;
  for (Part* part : {&m_names, &m_bars}) {
    part->wanted[actor->m_SerialID] = true;
    (item->*part->show)(isShown && !part->isHidden);
  }
  if (!isShown) RecyleNameItem(actor->m_SerialID);
}

void NewHeadNameModule::RecyleNameItem(int64_t serialID) {
  const Ptr<HeadNameItemBase> item = m_headNameItemDic.valueOr(serialID, nullptr);
  if (!item) return;
  item->OnRecycle();
  Pool& pool = PoolOf(item->m_itemType);
  const bool wasFull = pool.limit > 0 && pool.used.count() >= pool.limit;
  pool.used.remove(item);
  pool.unused.add(item);
  m_headNameItemDic.remove(serialID);
  m_names.wanted.remove(serialID);
  m_bars.wanted.remove(serialID);
  if (wasFull) ServeNext(item->m_itemType);
}

void NewHeadNameModule::ServeNext(NewHeadItemType type) {
  for (const ActorType kind : {ActorType::NPC, ActorType::Player}) {
    for (BaseSceneActor* one : GameActorMgr::Instance()->GetActorByType(kind)) {
      auto* actor = static_cast<SceneActor*>(one);
      if (actor->ShowHeadBar() && actor->m_isInView() && !actor->IsDead() &&
          !m_headNameItemDic.contains(actor->m_SerialID) && GetHeadNameItemType(*actor) == type)
        return ShowActorHeadNameItem(actor, true);
    }
  }
}

void NewHeadNameModule::UpdateActorHPItem(SceneActor* actor) {
  HeadNameItemBase* item = GetHeadNameItem(actor, /*createIfNotExist=*/false);
  if (item && actor->m_isInView() && item->m_actor && item->m_monsterData) item->UpdateHp();
}

void NewHeadNameModule::UpdateCurTaskNum(const SceneActor& actor, float x, float y) {
  m_taskInfoCacheDic[actor.m_SerialID] = {x, y};
}

// ---- All of them

void NewHeadNameModule::HideAllActorHeadItem(bool includeName, bool includeHP) {
  if (includeName) HideAll(m_names);
  if (includeHP) HideAll(m_bars);
}

void NewHeadNameModule::ShowAllActorHeadItem(bool includeName, bool includeHP) {
  if (includeHP) ShowAll(m_bars);
  if (includeName) ShowAll(m_names);
}

void NewHeadNameModule::HideAll(Part& part) {
  part.isHidden = true;
  for (const auto& [serialID, item] : m_headNameItemDic) {
    if (!item->m_actor) continue;
    part.wanted.add(serialID, (*item).*part.isShowing);
    ((*item).*part.show)(false);
  }
}

void NewHeadNameModule::ShowAll(Part& part) {
  part.isHidden = false;
  for (const auto& [serialID, item] : m_headNameItemDic) {
    if (const bool* wanted = part.wanted.get(serialID); wanted && item->m_actor) ((*item).*part.show)(*wanted);
  }
  part.wanted.clear();
}

void NewHeadNameModule::ForgetHiding() {
  for (Part* part : {&m_names, &m_bars}) {
    part->isHidden = false;
    part->wanted.clear();
  }
}

// ---- Pools

int NewHeadNameModule::GetHeadNameItemCountLimit(NewHeadItemType type) {
  const int limit = configOf(type).m_limitCnt;
  return type == ItemKind::NewEnemyNormalHeadNameItem ? std::min(limit, ConstantsData::GetIntValue(kEnemyBarsConstant))
                                                      : limit;
}

Ptr<Transform> NewHeadNameModule::GetNameRoot(NewHeadItemType type) const {
  return configOf(type).isUnderEliteRoot ? m_parentSys->m_nameEliteRoot() : m_parentSys->m_nameNormalRoot();
}

Ptr<HeadNameItemBase> NewHeadNameModule::MakeItem(NewHeadItemType type) const {
  const Ptr<HeadNameItemBase> item = configOf(type).create();
  item->OnCreate(type, GetNameRoot(type));
  return item;
}

Ptr<HeadNameItemBase> NewHeadNameModule::CreateNameItemByType(NewHeadItemType type) {
  Pool& pool = PoolOf(type);
  Ptr<HeadNameItemBase> item;
  if (!pool.unused.empty()) {
    item = pool.unused.back();
    pool.unused.pop_back();
  } else if (pool.limit < 1 || pool.used.count() < pool.limit) {
    item = MakeItem(type);
  } else {
    item = pool.used[0];
    pool.used.removeAt(0);
    m_headNameItemDic.remove(item->m_serialID);
  }
  pool.used.add(item);
  return item;
}

void NewHeadNameModule::PreLoadNameItemByType(NewHeadItemType type, int count) {
  for (Pool& pool = PoolOf(type); pool.unused.count() < count;) {
    pool.unused.add(MakeItem(type));
    pool.unused.back()->OnRecycle();
  }
}

void NewHeadNameModule::PreLoadHeadName() {
  using enum MapKind;
  if (isOnMap(MAINCITY)) return PreLoadNameItemByType(ItemKind::MainCityNPCHeadNameItem, 20);
  PreLoadNameItemByType(ItemKind::NewFriendEliteHeadNameItem, 5);
  PreLoadNameItemByType(ItemKind::NewEnemyEliteHeadNameItem, 5);
  if (isOnMap(BATTLEPVP)) {
    PreLoadNameItemByType(ItemKind::NewEnemyPVPHeadNameItem, 3);
    PreLoadNameItemByType(ItemKind::NewFriendPVPHeadNameItem, 3);
  }
  if (isOnMap(BATTLEPVP, GUILDBOSS, GUILD_GBK3v3, CARDCOMPETE, BAIHUA, ARENA)) return;
  PreLoadNameItemByType(ItemKind::NewEnemyNormalHeadNameItem, ConstantsData::GetIntValue(kEnemyBarsConstant));
  PreLoadNameItemByType(ItemKind::NewFriendNormalHeadNameItem, 8);
}

void NewHeadNameModule::Clear() {
  ForgetHiding();
  m_taskInfoCacheDic.clear();
  m_headNameItemDic.clear();
  for (Pool& pool : m_pools) {
    for (const auto& item : std::exchange(pool.used, {})) item->Destroy();
    for (const auto& item : std::exchange(pool.unused, {})) item->Destroy();
  }
}

// ---- The frame

void NewHeadNameModule::Update() {
  const Ptr<Transform> camera = HeadObjectSys::ViewingCamera();
  if (!camera) return;
  const float spread = 2 * std::tan(CameraTuning::Shared().m_fieldOfView / 2 * kDegreesToRadians);
  for (const auto& [serialID, item] : m_headNameItemDic) {
    if (!item->m_actor) {
      Log::error("actor == null");
      continue;
    }
    item->Update();
    Place(*item, *camera, spread);
    item->UpdateHeadNameDepth(camera->position());
    if (const Vector2* task = m_taskInfoCacheDic.get(serialID))
      item->SetTaskIconState(truncateTo<int>(task->x), truncateTo<int>(task->y));
  }
  HeadNameDepthMgr::Instance()->RefreshDepthSort();
}

void NewHeadNameModule::Place(HeadNameItemBase& item, const Transform& camera, float spread) const {
  Transform* top = item.m_topUIViewTrans();
  if (!top) return;
  const SceneActor& actor = *item.m_actor;
  const float height = heightOf(actor);
  Vector3 head = actor.GetViewPosition();
  const float distance = Vector3::distance(camera.position(), head + Vector3::up * height);
  const float seenHeight = spread * distance;
  if (actor.viewComponent && actor.moveComponent) {
    head.y = actor.moveComponent->actuallyYPos().scalar() + height + m_tuning.m_offsetStandard * seenHeight;
  } else {
    head = kPlaceOfNobody;
  }
  top->setLocalPosition(head + Vector3::up * (distance * m_tuning.m_offsetFactor));
  top->setRotation(camera.rotation());
  const float far = distance * Constants::VALUE_RATIO;
  const float scale = seenHeight * (m_tuning.m_scaleAddFactor * far * far + m_tuning.m_scaleStandard);
  top->setLocalScale(Vector3::one *
                     (scale < m_tuning.m_minScale ? m_tuning.m_minScale : std::min(scale, m_tuning.m_maxScale)));
}

}  // namespace brelm
