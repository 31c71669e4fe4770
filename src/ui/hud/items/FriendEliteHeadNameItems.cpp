#include "ui/hud/items/FriendEliteHeadNameItems.h"

#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/text/TextData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/text/UiLabel.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "ui/BrelmUITools.h"

namespace brelm {
namespace {

constexpr int kMyCardColourConstant = 2171426;
constexpr int kMyCardNameText = 1015188;

bool isInReadyArea() { return CacheLuaVariable::Shared().m_isInWheelReadyArea || MapTools::IsInGBK3V3ReadyArea(); }

bool isDuel() { return isOnMap(MapKind::PVP1V1, MapKind::PVP_PK1V1); }

}  // namespace

void NewFriendEliteHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  NewEliteHeadNameItem::OnCreate(type, parent);
  m_nameLabel = NameLabel();
  m_hpSprite = BrelmUITools::GetComponentInChild<UiWidget>(BrelmUITools::GetTrans(m_hp, "progresshp"), "hp");
}

void NewFriendEliteHeadNameItem::Init(SceneActor& actor) {
  NewEliteHeadNameItem::Init(actor);
  if (!IsUnmarkedHero(actor)) return;
  ShowName(false);
  ShowHP(false);
}

bool NewFriendEliteHeadNameItem::MayShow() const {
  return m_actor && !IsUnmarkedHero(*m_actor) &&
         (!CacheLuaVariable::GetMapTypeState(MapKind::WORLDBOSS) || CacheLuaVariable::Shared().m_isWorldBossBattleArea);
}

void NewFriendEliteHeadNameItem::ShowName(bool show) { NewEliteHeadNameItem::ShowName(show && MayShow()); }

void NewFriendEliteHeadNameItem::ShowHP(bool show) {
  const bool isAtPeace = isInReadyArea() || (CacheLuaVariable::Shared().m_isInCity &&
                                             CacheLuaVariable::GetMapTypeState(MapKind::SINGLEDUNGEON));
  NewEliteHeadNameItem::ShowHP(show && MayShow() && !isAtPeace && m_actor->viewComponent &&
                               !m_actor->viewComponent->m_isDriving);
}

bool NewFriendEliteHeadNameItem::IsOneOfMyCards() const {
  return CacheLuaVariable::Shared().m_isMultiActorGame && m_actor->m_isMyCard;
}

std::string NewFriendEliteHeadNameItem::Name() const {
  if (IsOneOfMyCards()) return TextData::GetText(kMyCardNameText, {m_monsterData->m_name});
  const bool isAmongPlayers = CacheLuaVariable::Shared().m_isInSaftyArea || isInReadyArea() ||
                              CacheLuaVariable::GetMapTypeState(MapKind::NUMERICALPEAKEDNESS_READYAREA);
  return isAmongPlayers || m_actor->m_isPlayer() ? m_actor->name : m_monsterData->m_name;
}

std::string NewFriendEliteHeadNameItem::Colour() const {
  return ConstantsData::GetStringSymbol(IsOneOfMyCards() ? kMyCardColourConstant : kFriendColourConstant);
}

void NewFriendEliteHeadNameItem::UpdateName() {
  BrelmUITools::SetLabel(m_nameLabel, Name());
  m_curNameColor.Apply(m_nameLabel, Colour());
}

void NewFriendEliteHeadNameItem::UpdateHp() {
  NewEliteHeadNameItem::UpdateHp();
  m_curHPColor.Apply(m_hpSprite, Colour());
}

// ---- Against other players

const char* NewFriendPVPHeadNameItem::GetNameItemAssetName() const {
  return isDuel() ? nullptr : NewFriendEliteHeadNameItem::GetNameItemAssetName();
}

const char* NewFriendPVPHeadNameItem::GetHPItemAssetName() const {
  return isDuel() ? nullptr : "TopNameHpPVPFriendItem";
}

void NewFriendPVPHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  NewFriendEliteHeadNameItem::OnCreate(type, parent);
  m_pvpTitleTrans = AddExtra("PVPTItleItem");
  BrelmTools::SetActive(m_xpTrans, CacheLuaVariable::Shared().m_isPeakednessPVP);
}

void NewFriendPVPHeadNameItem::Init(SceneActor& actor) {
  NewFriendEliteHeadNameItem::Init(actor);
  ShowPvpTitle(m_pvpTitleTrans);
}

void NewFriendPVPHeadNameItem::Update() {
  if (m_actor && m_actor->PABodyComponent && m_hp && CacheLuaVariable::Shared().m_isPeakednessPVP) UpdateArmourBar();
}

}  // namespace brelm
