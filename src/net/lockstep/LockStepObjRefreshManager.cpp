#include "net/lockstep/LockStepObjRefreshManager.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/data/CollectionData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "battle/compete/ObjRefreshPolicy.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "engine/base/Log.h"
#include "engine/effects/RichTextMesh.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "math/random/RandomMgr.h"
#include "resources/ResourceMgr.h"
#include "schema/tables/battle_modes.h"
#include "schema/tables/items.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {
namespace {

constexpr char PVPBUFFTISHI[] = "fx_pvp_buff_tishi";
constexpr int kComingSoonText = 30000097;
/// What collecting does, in the table of collectibles.
constexpr int kCollectorBuffAction = 6, kTeamBuffAction = 7;
/// The table gives places in hundredths.
constexpr int64_t kRawPerHundredth = 100;

constexpr int kGuildBossArea = 2, kTeamPveArea = 4;
constexpr std::pair<MapKind, int> kRefreshAreaTypes[] = {{MapKind::PVP1V1, 1},
                                                         {MapKind::GUILDBOSS, kGuildBossArea},
                                                         {MapKind::PVP3V3, 12},
                                                         {MapKind::TEAMPVE_MJ, kTeamPveArea},
                                                         {MapKind::PVP_PK1V1, 7}};

/// None unless it gives a buff.
Ptr<ResCollectionItem> buffRowOf(const CollectionActor* actor) {
  const Ptr<ResCollectionItem> row = actor && actor->m_collection ? actor->m_collection->m_collectionTable : nullptr;
  return row && LockStepObjRefreshManager::IsAddBuffCollection(row->actionType) ? row : nullptr;
}

int buffOfCollectible(const ResCollectionItem& row) { return row.actionPar.empty() ? 0 : row.actionPar[0]; }

Ptr<RichTextMesh> labelBelow(const Ptr<SceneObject>& effect, std::string_view name) {
  const Ptr<Transform> node = BrelmUITools::GetTrans(effect->transform(), name);
  return node ? node->object()->component<RichTextMesh>() : nullptr;
}

}  // namespace

struct LockStepObjRefreshManager::ObjRefreshInfoData : Object {
  Ptr<ResObjRefresh> m_cfg;
  VInt3 m_pos;
  /// It counts only while it is above 0.
  VInt m_leftTime;
  /// What stands there, 0 for nothing, and its serial id.
  int m_curObjID = 0, m_actorSeq = 0;
  Ptr<SceneObject> m_CDFx;
  Ptr<RichTextMesh> m_CDFxLabel;
  int m_lastCDSec = -1;
};

LockStepObjRefreshManager::LockStepObjRefreshManager() = default;
LockStepObjRefreshManager::~LockStepObjRefreshManager() = default;

// ---- The points

int LockStepObjRefreshManager::GetAreaType() const {
  for (const auto& [kind, areaType] : kRefreshAreaTypes) {
    if (CacheLuaVariable::GetMapTypeState(kind)) return areaType;
  }
  return 0;
}

Ptr<BaseObjRefreshPolicy> LockStepObjRefreshManager::GetRefreashPolicy() const {
  const int areaType = GetAreaType();
  if (areaType == kGuildBossArea) return make<GuildBossObjRefreshPolicy>();
  if (areaType == kTeamPveArea) return make<TeamPVEObjRefreshPolicy>();
  return make<BaseObjRefreshPolicy>();
}

void LockStepObjRefreshManager::Init() {
  if (std::exchange(m_hasInit, true)) return;
  m_objRefreshPolicy = GetRefreashPolicy();
  m_objRefreshPolicy->Init(GetAreaType());
  m_curSeq = Constants::PVP_BEGIN_COLLECTION_UID;
  const auto rows = TableLoader::Instance()->GetTable<ResObjRefreshList>();
  if (!rows) return Log::error("找不到采集物刷新配置，表格:OBJrefresh");
  for (const Ptr<ResObjRefresh>& row : rows) {
    if (row->object.empty() || !m_objRefreshPolicy->CheckCfgValid(*row)) continue;
    for (const Ptr<ResObjRefreshPos>& place : row->pos) {
      const auto point = make<ObjRefreshInfoData>();
      point->m_cfg = row;
      point->m_leftTime = row->firstRefresh;
      point->m_pos = {VInt::Raw(place->X * kRawPerHundredth), VInt::Raw(place->Y * kRawPerHundredth),
                      VInt::Raw(place->Z * kRawPerHundredth)};
      if (m_objRefreshPolicy->NeedCoolDownFX()) InitCoolDownFX(*point);
      m_refreshInfoList.add(point);
    }
  }
  LockStep::Log("LockStepObjRefreshManager::Init()");
}

void LockStepObjRefreshManager::Clear() {
  m_hasInit = false;
  m_objRefreshPolicy = nullptr;
  m_needRemoveList.clear();
  m_canRefreshList.clear();
  for (const auto& point : std::exchange(m_refreshInfoList, {})) {
    if (point->m_CDFx) ResourceMgr::DestoryResource(point->m_CDFx);
  }
}

void LockStepObjRefreshManager::UpdateLogic(VInt deltaTime) {
  for (const auto& point : m_refreshInfoList) {
    if (point->m_leftTime > VInt::zero && (point->m_leftTime -= deltaTime) <= VInt::zero) OnCoolDown(*point);
    UpdateCoolDownFX(*point);
  }
  for (const int seq : std::exchange(m_needRemoveList, {})) {
    EventSys::AddEvent(EEventType::UI_Msg_DeleteCollection, box(seq));
    GameActorMgrHelper::Instance()->Destroy(seq, /*isImmediate=*/true);
  }
  for (const auto& point : std::exchange(m_canRefreshList, {})) CreateCollectible(*point);
}

void LockStepObjRefreshManager::OnCoolDown(ObjRefreshInfoData& point) {
  if (m_objRefreshPolicy->FixedRefreshTime()) point.m_leftTime = point.m_cfg->refreshCD;
  if (point.m_curObjID > 0) m_needRemoveList.add(point.m_actorSeq);
  const List<int>& choice = point.m_cfg->object;
  point.m_curObjID = choice[choice.count() > 1 ? RandomMgr::Instance()->GetRandom(0, choice.count(), true) : 0];
  point.m_actorSeq = --m_curSeq;
  m_canRefreshList.add(&point);
}

void LockStepObjRefreshManager::CreateCollectible(const ObjRefreshInfoData& point) {
  CollectionActor* actor = GameActorMgrHelper::Instance()->CreateBattleFieldCollection(
      point.m_curObjID, point.m_actorSeq, point.m_pos.vec3());
  if (const auto row = buffRowOf(actor)) {
    EventSys::AddEvent(EEventType::UI_Msg_PVPNoticeCollectionInfo, actor, box(buffOfCollectible(*row)));
  }
}

// ---- Collecting

bool LockStepObjRefreshManager::IsAddBuffCollection(int actionType) {
  return actionType == kCollectorBuffAction || actionType == kTeamBuffAction;
}

void LockStepObjRefreshManager::OnPvpCollectSuccess(CardActor* card, int seq) {
  for (const auto& point : m_refreshInfoList) {
    if (point->m_actorSeq != seq) continue;
    point->m_curObjID = 0;
    if (!m_objRefreshPolicy->FixedRefreshTime()) point->m_leftTime = point->m_cfg->refreshCD;
    break;
  }
  auto* collected = dynamic_cast<CollectionActor*>(GameActorMgr::Instance()->GetActorByID(seq));
  const auto row = buffRowOf(collected);
  if (!row || !card) return;
  if (row->actionType == kCollectorBuffAction) {
    AddBuffToActor(card, card, buffOfCollectible(*row), row->ID);
  } else {
    if (CacheLuaVariable::GetMapTypeState(MapKind::PVP3V3)) {
      const List<CardActor*> team = BattleTeamMgr::Instance()->GetCampPlayerFightCards(card->attrCompCamp());
      AddBuffToTeamMember(card, team, buffOfCollectible(*row), row->ID);
    }
    PVPFightInfoSys::Instance()->TeamBuffInfo(card->m_SerialID, row->ID);
  }
  EventSys::AddEvent(EEventType::UI_Msg_DeleteCollection, box(collected->m_SerialID));
  GameActorMgrHelper::Instance()->Destroy(seq);
  EventSys::AddEventNow(EEventType::OnPVPBattleCollect, card, collected);
}

void LockStepObjRefreshManager::AddBuffToTeamMember(SceneActor* source, const List<CardActor*>& cards, int buffID,
                                                    int collectionID) {
  for (CardActor* card : cards) AddBuffToActor(source, card, buffID, collectionID);
}

void LockStepObjRefreshManager::AddBuffToActor(SceneActor* source, SceneActor* target, int buffID, int collectionID) {
  target->HandleAddTargetBuff({.m_targetActor = target, .m_sourceActor = source, .m_buffId = buffID});
  PVPFightInfoSys::Instance()->BuffInfo(target->m_SerialID, collectionID);
}

// ---- The countdown

void LockStepObjRefreshManager::InitCoolDownFX(ObjRefreshInfoData& point) {
  const auto place = [&point](const Ptr<SceneObject>& effect) {
    effect->transform()->setPosition(point.m_pos.vec3());
    effect->transform()->setRotation(Rotation());
    point.m_CDFx = effect;
    point.m_CDFxLabel = labelBelow(effect, "shu");
    if (const auto caption = labelBelow(effect, "zi")) caption->setText(TextData::GetText(kComingSoonText));
  };
  ResourceMgr::CreateInstanceSync(ResourceMgr::GetRessTypePath(RessType::RT_Uifx, PVPBUFFTISHI),
                                  ResourceMgr::ObjectCallback(weakly(&point, place)));
}

void LockStepObjRefreshManager::UpdateCoolDownFX(ObjRefreshInfoData& point) {
  const bool isCounting = point.m_leftTime > VInt::zero && point.m_curObjID == 0;
  if (!point.m_CDFx) return;
  point.m_CDFx->setActive(isCounting);
  if (!isCounting) return;
  const int seconds = point.m_leftTime.ceilToInt();
  if (point.m_CDFxLabel && std::exchange(point.m_lastCDSec, seconds) != seconds)
    point.m_CDFxLabel->setText(concat(seconds));
  if (const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera) {
    point.m_CDFx->transform()->setRotation(Rotation::look(-camera->transform()->forward()));
  }
}

}  // namespace brelm
