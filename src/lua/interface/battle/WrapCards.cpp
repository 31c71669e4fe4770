#include "actors/GameActorMgrHelper.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/script/ScriptTable.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/Families.h"
#include "lua/interface/WrapInstances.h"
#include "lua/interface/battle/ClearBattle.h"
#include "lua/interface/battle/Hero.h"
#include "map/MapTools.h"
#include "map/props/ScenePropComponent.h"
#include "resources/ResourceMgr.h"
#include "resources/textures/TextureManager.h"
#include "schema/wire/battle.h"
#include "schema/wire/shared_cards.h"
#include "ui/BrelmUITools.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/input/FightInput.h"

/// The cards of a battle: who is in which team, switching, teams made in its course, cards that only stand about.
namespace brelm {
namespace {

constexpr int64_t kOwn = BattleTeamMgr::kLocalPlayer;

BattleTeamMgr& teams() { return *BattleTeamMgr::Instance(); }
int64_t ownIfZero(int64_t rid) { return rid == 0 ? ownRid() : rid; }
bool hasTeam(int64_t rid) { return teams().GetTeamData(rid < 0 ? ownRid() : rid) != nullptr; }
int cardIdOf(const CardActor* card) { return card ? card->m_cardID : -1; }
CardActor* cardOrMain(int64_t rid, int cardID) {
  return cardID < 1 ? teams().GetMainCard(rid) : teams().GetCardByCardID(cardID, rid);
}

// ---- Queries

Value GetFightTeamIDByRid(int64_t rid) { return hasTeam(rid) ? toValue(teams().GetFightCardIDList(rid)) : Value(); }
Value GetPVPCardsByRid(int64_t rid) { return hasTeam(rid) ? toValue(teams().GetFightCards(rid)) : Value(); }

SceneActor* GetActorByCardID(int cardID) {
  for (BaseSceneActor* actor : GameActorMgr::Instance()->GetActorByType(ActorType::Player)) {
    if (auto* card = dynamic_cast<CardActor*>(actor); card && card->m_cardID == cardID) return card;
  }
  return nullptr;
}

int GetTeammatesCount() {
  const bool areAllMates = CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE);
  return (areAllMates ? teams().GetAllPlayerMainCards() : teams().GetCampPlayerMainCards(CampType::GreenCamp)).count();
}

List<SceneActor*> GetFriendsWithoutAssist() {
  List<SceneActor*> friends = GameActorMgr::Instance()->GetFriends(CampType::GreenCamp);
  for (CardActor* assist : teams().GetAssistCards()) friends.remove(assist);
  return friends;
}

int GetPlayerCardC1SkillID(int64_t rid, int cardID) {
  const CardActor* card = cardOrMain(rid, cardID);
  return card ? card->m_c1skillID : 0;
}
Ptr<CardWeaponInfo> GetPlayerCardWeaponInfo(int64_t rid, int cardID) {
  const CardActor* card = cardOrMain(rid, cardID);
  return card ? card->GetMonsterData()->m_weaponInfo : nullptr;
}

float FeatureResRatioOf(CardActor* card) {
  // A dead card shows a gauge that is as good as full, and no effect of a full one.
  constexpr float kNearlyFull = 0.99999f;
  if (!card || card->GetState() == EnumActorState::EAS_HasDestory) return -1;
  const CreatureData& data = *card->GetCreatureData();
  if (data.m_currentHP() < 1) return kNearlyFull;
  if (card->attributeComponent->FeatureRes().CurrentType == 0 || data.m_featureResMax() == VInt::zero) return -1;
  return (data.m_featureResCurrent() / data.m_featureResMax()).scalar();
}

void registerCardQueries(WrapBuilder& wrapSys) {
  wrapSys.function(
             "CCardCurrentTeam", +[] { return GetFightTeamIDByRid(kOwn); })
      .function("GetFightTeamIDByRid", &GetFightTeamIDByRid)
      .function(
          "GetTeamListByActiveTeamType", +[](bool) { return GetFightTeamIDByRid(kOwn); })
      .function(
          "GetCardActorList", +[] { return GetPVPCardsByRid(kOwn); })
      .function("GetPVPCardsByRid", &GetPVPCardsByRid)
      .function(
          "GetCardActorByCardID", +[](int cardID) { return teams().GetCardByCardID(cardID); })
      .function(
          "GetPlayerCard", +[](int64_t rid, int cardID) { return teams().GetCardByCardID(cardID, rid); })
      .function(
          "CCardCurrentCard", +[] { return cardIdOf(teams().GetMainCard()); })
      .function("GetCurHeroActorByRID", forwarded<&BattleTeamMgr::GetMainCard>)
      .function(
          "GetCurrentCardId", +[] { return cardIdOf(heroPlayer()); })
      .function("GetActorByCardID", &GetActorByCardID)
      .function(
          "GetMainCityCard", +[] { return CAccMgr::Instance()->MainCard->id; })
      .function(
          "GetCardIdx",
          +[](int cardID, int64_t rid) { return rid < 0 ? -1 : teams().GetCardIdx(ownIfZero(rid), cardID); })
      .function(
          "IsAssistCard",
          +[](int64_t rid, int cardID) { return BattleContextMgr::Instance()->GetAssistTeamIDs(rid).contains(cardID); })
      .function("GetPlayerRIDBySerialID", forwarded<&BattleTeamMgr::GetPlayerRIDByCard>)
      .function("GetAreaDetailInfoByRID", forwarded<&BattleContextMgr::GetPlayerNetData>)
      .function("GetTeammatesCount", &GetTeammatesCount)
      .function("GetFriendsWithoutAssist", &GetFriendsWithoutAssist)
      .function(
          "GetCardSwitchCD", +[](int cardID) { return teams().GetSwitchCardCD(cardID).scalar(); })
      .function("GetPlayerCardC1SkillID", &GetPlayerCardC1SkillID)
      .function("GetPlayerCardWeaponInfo", &GetPlayerCardWeaponInfo)
      .function("GetPlayCardFeatureResRatio", &FeatureResRatioOf)
      .function(
          "GetPlayCardFeatureResRatio",
          +[](int64_t rid, int cardID) { return FeatureResRatioOf(teams().GetCardByCardID(cardID, rid)); });
}

// ---- Switching

bool CheckCanSwitchFightCard() {
  if (!FollowCamera::Shared().m_isFollowActor && required(hero()).m_isPendant) return false;
  return !CacheLuaVariable::GetMapTypeState(MapKind::PVP3V3);
}

bool ChangeFightCard(int cardID, int /*teamType*/) {
  const int64_t rid = ownRid();
  if (!LockStep::IsOn()) return teams().CallCard(cardID);
  if (!teams().CheckCanSwitchCard(rid, cardID, /*ignoreCD=*/false)) return false;
  FightInput::Instance()->LockStepSwitchCard(std::max(teams().GetCardIdx(rid, cardID), 1), "C");
  return true;
}

void registerCardSwitches(WrapBuilder& wrapSys) {
  wrapSys.function("CheckCanSwitchFightCard", &CheckCanSwitchFightCard)
      .function(
          "TrySwitchCard", +[](int cardID, bool ignoreCD) { return teams().TrySwitchCard(ownRid(), cardID, ignoreCD); })
      .function("ChangeFightCard", &ChangeFightCard)
      .function(
          "TrySwitchToSpecialCard", +[](int cardID) { return teams().TrySwitchToSpecialCard(ownRid(), cardID); })
      .function("TrySwitchCardForce", forwarded<&BattleTeamMgr::TrySwitchCardForce>)
      .function(
          "ClearSwitchCD", +[](int cardID, int64_t rid) { teams().ClearSwitchCD(ownIfZero(rid), cardID); })
      .function("SetMainCardToBornPos", forwarded<&BattleTeamMgr::SetMainCardToBornPos>);
}

// ---- Teams

void CreateCardActorTeam(CardTeamType teamType, int64_t rid, bool isOther) {
  GameActorMgrHelper::Instance()->InitCardActorTeam(teamType, /*useTemplate=*/false, nullptr, isOther, rid);
}

void BaiHuaInBattleChangeTeam(CardTeamType teamType) {
  teams().Clear();
  ClearPlayerAndFightInfo();
  CFightInfoSys::Instance()->SetGameStartTime(GameActorMgr::m_fActorTime().scalar());
  EventSys::AddEventNow(EEventType::UI_Msg_HideComboPopup);
  const auto bringInTheRest = [] { teams().MultiActorFightInScenes(ownRid(), /*resetForceHide=*/true); };
  GameActorMgrHelper::Instance()->InitCardActorTeam(teamType, /*useTemplate=*/false, bringInTheRest, /*isOther=*/true);
}

// ---- Cards that are only shown

void CreateStationCard(int cardID, const Vector3& at, const Vector3& turn) {
  CacheLuaVariable::Shared().m_propComponent->CreateStationCard(cardID, at.x, at.y, at.z, turn.x, turn.y, turn.z);
}

void UpSuit(int cardID, int /*suitID*/) {
  const auto& mainCard = CAccMgr::Instance()->MainCard;
  if (mainCard && mainCard->id == cardID) MapTools::UpdateMainPlayModel();
}

using SoulCallback = Delegate<void(const Ptr<SceneObject>&)>;

void PlaceCardSoul(const Ptr<SceneObject>& soul, const Ptr<Transform>& parent, const Ptr<Texture>& portrait) {
  ShowCardAtRest(soul, parent);
  const Ptr<Transform> head = BrelmUITools::GetTrans(parent, "head_hero");
  if (!head) return;
  BrelmTools::SetActive(head, true);
  const Ptr<SceneObject> picture = BrelmUITools::GetTrans(parent, "lihui")->object();
  picture->component<MeshRenderer>()->material()->setTexture("_MainTex", portrait);
}

void LoadCardSoulModel(const Ptr<Transform>& parent, int quality, const std::string& soulIcon,
                       const SoulCallback& callback) {
  const std::string path = concat("Assets/Morva/Resources/Prefab/SkillItem/fx_diaoluo_buff_", quality, ".prefab");
  TextureManager::Instance()->LoadTextureAsync(soulIcon, [=](const Ptr<Object>& loaded, auto&&...) {
    const Ptr<Texture> portrait = as<Texture>(loaded);
    if (!portrait) return;
    ResourceMgr::CreateInstanceAsync(path, [=](const Ptr<SceneObject>& soul, const Ptr<Object>&) {
      // The window may have closed meanwhile.
      if (!parent) return ResourceMgr::DestroyInstance(soul);
      PlaceCardSoul(soul, parent, portrait);
      if (callback) callback(soul);
    });
  });
}

}  // namespace

void registerWrapCards(WrapBuilder& wrapSys) {
  registerCardQueries(wrapSys);
  registerCardSwitches(wrapSys);
  wrapSys.function("CreateCardActorTeam", &CreateCardActorTeam)
      .function("CreateMoreCardActorTeam", forwarded<&GameActorMgrHelper::InitMoreCardActorTeam>)
      .function("SwitchMoreCardActorTeam", forwarded<&BattleTeamMgr::SwitchMoreCardActorTeam>)
      .function("BaiHuaInBattleChangeTeam", &BaiHuaInBattleChangeTeam)
      .function("CreateStationCard", &CreateStationCard)
      .function(
          "RemoveStationCard",
          +[](int cardID) { CacheLuaVariable::Shared().m_propComponent->RemoveStationCard(cardID); })
      .function("UpSuit", &UpSuit)
      .function("LoadCardSoulModel", &LoadCardSoulModel);
}

}  // namespace brelm
