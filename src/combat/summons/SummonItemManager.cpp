/*
 * Creates summons from one pool per kind, steps them and takes them back when they have ended.
 * AddSummonControll fetches and initialises an item, then files it in the full list and, where
 * they apply, under its tag and its volley. An item that ends leaves tag and volley at once but
 * stays in the full list until Drain, so loops by index keep their places during a step. Tag and
 * volley lists are removed when they become empty, so a list that is found has a first element.
 */
#include "combat/summons/SummonItemManager.h"

#include "actors/SceneActor.h"
#include "combat/summons/SimpleSummons.h"
#include "combat/summons/StoneThrowerFX.h"
#include "combat/summons/balls/TaveshBall.h"
#include "combat/summons/bullets/BulletDamageMgr.h"
#include "combat/summons/bullets/FlyBullet.h"
#include "combat/summons/bullets/FlyBulletAI.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"
#include "schema/tables/bullets.h"

namespace brelm {
namespace {

template <class Item>
ObjectPool<SummonItem> summonPoolOf() {
  return {8, 128, []() -> Ptr<SummonItem> { return make<Item>(); }};
}

/// Where a bullet stands among those of its shooter; none for other summons.
std::optional<std::pair<int64_t, int>> tagKeyOf(const SummonItem& item) {
  // Only bullets have this kind of AI. The key is built from the AI, so the item must have been
  // initialised and must not have parted with it yet.
  const auto* ai = dynamic_cast<const FlyBulletAI*>(item.m_ai.get());
  if (!ai) return std::nullopt;
  return std::pair(ai->SummonerID(), ai->m_bulletEffect->bulletTag);
}

}  // namespace

SummonItemManager::SummonItemManager() { SetExecuteOrder(SystemModuleType::Updateable, 100); }
SummonItemManager::~SummonItemManager() = default;

void SummonItemManager::Init() {
  m_summonItemPoolDic.clear();
  m_summonItemPoolDic.emplace(SummonAIType::TaveshQiu, summonPoolOf<TaveshBall>());
  m_summonItemPoolDic.emplace(SummonAIType::StoneThrowerFX, summonPoolOf<StoneThrowerFX>());
  m_summonItemPoolDic.emplace(SummonAIType::FlyBullet, summonPoolOf<FlyBullet>());
  m_summonItemPoolDic.emplace(SummonAIType::SuicideBomber, summonPoolOf<SuicideBomber>());
  m_summonItemPoolDic.emplace(SummonAIType::RandomPosFX, summonPoolOf<RandomPosFX>());
  EventSys::AddHandler(EEventType::Dungeon_End, bind(this, &SummonItemManager::HandleStop));
  EventSys::AddHandler(EEventType::UI_Msg_BaiHuaTeamChange, bind(this, &SummonItemManager::HandleStop));
  EventSys::AddHandler(EEventType::ActorOutSight, bind(this, &SummonItemManager::HandleActorOutSight1));
}

void SummonItemManager::Release() {
  // Clear has to come before the pools go, since Drain looks up the pool of each ended item.
  Clear(/*recycleModels=*/false);
  m_summonItemPoolDic.clear();
  if (EventSys::InstanceIfExists()) EventSys::RemoveHander(this);
}

// ---- Coming and going

Ptr<SummonItem> SummonItemManager::AddSummonControll(SummonAIType type, const SummonConfig& config) {
  const auto pool = m_summonItemPoolDic.find(type);
  if (pool == m_summonItemPoolDic.end() || !config.m_actor) return nullptr;
  // Checked before the fetch, so a refused bullet takes no item out of the pool.
  if (type == SummonAIType::FlyBullet && !FlyBullet::CanBeMade(config)) return nullptr;
  const Ptr<SummonItem> item = pool->second.Fetch();
  item->Init(config);
  OnCreateSummonItem(item, config);
  return item;
}

void SummonItemManager::OnCreateSummonItem(const Ptr<SummonItem>& item, const SummonConfig& config) {
  m_allSummons.add(item);
  if (const auto key = tagKeyOf(*item)) m_summonTapDic[*key].add(item);
  if (config.m_groupID == 0) return;
  // Only the first member of a volley raises the counter. If it stands at 4 and three bullets
  // arrive with group 5, the first makes it 5 and the other two find the group and leave it.
  if (!m_groupBullets.contains(config.m_groupID)) ++m_groupID;
  m_groupBullets[config.m_groupID].add(item);
}

void SummonItemManager::OnDestroySummonItem(SummonItem& item) {
  // Only queued here: the item may still be in the middle of its own step, so Drain stores it
  // later.
  m_needDeleteSummons.add(&item);
  RemoveSumItemFromGroup(item);
}

void SummonItemManager::RemoveSumItemFromGroup(SummonItem& item) {
  const int groupID = item.m_ai->m_config.m_groupID;
  Items* group = m_groupBullets.get(groupID);
  if (!group) return;
  group->remove(&item);
  if (group->empty()) m_groupBullets.remove(groupID);
}

void SummonItemManager::RemoveBulletFromTapDic(SummonItem& item) {
  const auto key = tagKeyOf(item);
  const auto tagged = key ? m_summonTapDic.find(*key) : m_summonTapDic.end();
  if (tagged == m_summonTapDic.end()) return;
  tagged->second.remove(&item);
  if (tagged->second.empty()) m_summonTapDic.erase(tagged);
}

void SummonItemManager::StopSummonItem() {
  // Ending an item does not take it out of the list, so the indices hold. The count is taken
  // first, so a summon added by one of these ends is not visited.
  for (int i = 0, count = m_allSummons.count(); i < count; ++i) m_allSummons[i]->BaseLiefEnd(true);
}

void SummonItemManager::HandleStop(const Ptr<Object>&, const Ptr<Object>&) { StopSummonItem(); }

void SummonItemManager::HandleActorOutSight1(const Ptr<Object>& actor, const Ptr<Object>&) {
  const Ptr<SceneActor> summoner = as<SceneActor>(actor);
  if (!summoner) return;
  for (int i = 0, count = m_allSummons.count(); i < count; ++i) {
    SummonItem& item = *m_allSummons[i];
    // The alive check comes first because an ended item may no longer have its AI. Summons with a
    // limited life go on and run out by themselves.
    if (item.IsAlive() && item.m_ai->SummonerID() == summoner->m_SerialID && item.m_ai->IsEndless())
      item.BaseLiefEnd(true);
  }
}

void SummonItemManager::Clear(bool recycleModels) {
  if (!recycleModels) {
    // The models must be forgotten before the stop, because BaseLiefEnd(true) would recycle them.
    for (const auto& item : m_allSummons) item->ForgetModel();
  }
  StopSummonItem();
  Drain();
  m_groupBullets.clear();
  m_summonTapDic.clear();
  if (const auto& hits = BulletDamageMgr::InstanceIfExists()) hits->Clear();
}

// ---- Steps

void SummonItemManager::Drain() {
  // Ended items leave the list before they return to their pools. One that stayed listed would
  // come alive again when fetched and then be in the list twice.
  std::erase_if(m_allSummons, [](const Ptr<SummonItem>& item) { return !item->IsAlive(); });
  for (const auto& item : m_needDeleteSummons) m_summonItemPoolDic.at(item->m_type()).Store(item);
  m_needDeleteSummons.clear();
}

void SummonItemManager::BeginStep() {
  BulletDamageMgr::Instance()->UpdateLogic();
  Drain();
}

void SummonItemManager::UpdateLogic(VInt deltaTime, int frame) {
  BeginStep();
  // The first bound keeps out what is summoned during this step. The second holds if the list
  // shrinks meanwhile, as when a summon's step leads to Clear.
  for (int i = 0, count = m_allSummons.count(); i < count && i < m_allSummons.count(); ++i)
    m_allSummons[i]->UpdateLogic(deltaTime, frame);
}

void SummonItemManager::Update() {
  if (m_allSummons.empty()) return;
  // In lockstep battles UpdateLogic has begun the step already, and this pass only calls the
  // per-frame Update.
  if (!LockStep::IsOn()) BeginStep();
  for (int i = 0, count = m_allSummons.count(); i < count && i < m_allSummons.count(); ++i)
    m_allSummons[i]->Update(Clock::delta());
}

// ---- Volleys and tags

Ptr<SummonItem> SummonItemManager::GetSummonByGroupID(int groupID) const {
  const Items* group = GetSummonGroupByID(groupID);
  return group ? group->front() : nullptr;
}

const SummonItemManager::Items* SummonItemManager::GetAllBulletByTag(int64_t serialID, int tag) const {
  const auto found = m_summonTapDic.find({serialID, tag});
  return found == m_summonTapDic.end() ? nullptr : &found->second;
}

Ptr<FlyBullet> SummonItemManager::GetBulletByTag(int64_t serialID, int tag) const {
  const Items* bullets = GetAllBulletByTag(serialID, tag);
  return bullets ? as<FlyBullet>(bullets->front()) : nullptr;
}

bool SummonItemManager::CheckCanAddBullet(const ResBulletEffect& row, SceneActor* shooter) {
  // A tag of 0 or a limit of 0 means that there is no limit.
  if (row.bulletTag == 0 || row.bulletTagTopLimit == 0) return true;
  const Items* bullets = GetAllBulletByTag(shooter->m_SerialID, row.bulletTag);
  if (!bullets || bullets->count() < row.bulletTagTopLimit) return true;
  return TopLimitTagEffect(*bullets, TapTopLimitEffect{row.bulletTagStack}, row.bulletTagTopLimit);
}

// The list is taken by value because each end removes a bullet from the stored list and may erase
// that list altogether.
bool SummonItemManager::TopLimitTagEffect(Items bullets, TapTopLimitEffect stack, int topLimit) {
  switch (stack) {
    case TapTopLimitEffect::StopAdd:
      return false;
    case TapTopLimitEffect::RemoveOldBullet:
      // Oldest bullets stand first, and enough of them end to leave room for one more. With a
      // limit of 3 and 5 bullets, i runs from 2 to 0 and two stay; with 3 bullets only the oldest
      // ends. The lower bound of 1 keeps the first index inside the list for a negative limit.
      for (int i = bullets.count() - std::max(topLimit, 1); i >= 0; --i) bullets[i]->BaseLiefEnd(true);
      return true;
    case TapTopLimitEffect::RefreshLifeTime:
      for (const auto& bullet : bullets) bullet->RefreshLifeTime();
      return false;
  }
  // A stacking number outside the enum does not hold the bullet back.
  return true;
}

}  // namespace brelm
