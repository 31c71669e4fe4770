#include "sdk/account/CAccMgr.h"

#include "actors/GameActorMgr.h"
#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "core/systems/RegisterSystem.h"
#include "core/time/TimerSys.h"
#include "engine/base/TypeRegistry.h"
#include "engine/math/Scalars.h"
#include "engine/scene/Clock.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/CSCallLua.h"
#include "net/CNetSys.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "schema/wire/friends.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_basics.h"
#include "schema/wire/shared_cards.h"
#include "schema/wire/tasks.h"
#include "sdk/SDKManager.h"

namespace brelm {

constexpr int32_t kDay = 86400;

void CAccMgr::InitInfo(const SCLogicAccInfo& Info, bool onlyUserInfo, bool isTrueUserInfo) {
  SDKManager::SetTrevlyUserId(numberText(Info.rid));
  m_is_created = Info.is_created == 1;
  Name = Info.name;
  UID = Info.uid;
  RID = Info.rid;
  Level = Info.level;
  isRealUserInfo = isTrueUserInfo;
  Exp = Info.exp;
  MainCard = Info.main_card;
  Private_Key = Info.private_key;
  SLGSeasonID = Info.slgSeason;
  LastPos = Info.last_pos;
  SignDays = Info.sign_days;
  SignTotal = Info.sign_total;
  LoginDay = Info.online_day;
  LoginWeek = Info.online_week;
  SignTotalReward = Info.sign_total_reward;
  m_dayOnlineTime = Info.day_online_time;
  OnlineReward = Info.online_reward;
  DailyFreeReward = Info.daily_free_rewards;
  PkgReward = Info.rsc_pkg_reward;
  ServerLoginReward = Info.login_reward_15;
  PlayerFight = Info.fight;
  PlayerOverFight = Info.overall_fight;
  PlayerSendLikeTimes = Info.like_send;
  m_relation_chain = Info.relation_chain;
  m_free_supplement_sign_times = Info.free_supplement_sign_times;
  LastChangeTextTime = Info.last_change_text_time;
  PreCreateName = Info.pre_create_name;
  PlatformPower = Info.platform_power;

  CSCallLua::SetGuildID(Info.gid);
  CSCallLua::InitRankTypeMap();
  for (const auto& rank : Info.uFightRankMap) {
    CSCallLua::InitFightRankTypeMap(rank->cid, -1, rank->rank_type_global, rank->rank_type_top,
                                    rank->rank_type_zone_low, rank->rank_type_zone_high);
  }
  SetClock(Info);
  m_loginTime = TimerSys::Instance()->GetCurrentDateTimeLong();
  m_isKickedOff = false;
  m_registTime = Info.rtime;
  openServerTime = static_cast<int32_t>(Info.open_date);
  m_lastLvUpTime = Info.last_up_level_time;
  Debugger::Log(concat("server m_lastLvUpTime ", m_lastLvUpTime));

  if (!onlyUserInfo) {
    UpdatePlayerExp();
    HandleFightChange();
  }
  EventSys::AddEvent(EEventType::Refresh_CMD_GET_ACC_Finish);
  if (onlyUserInfo) return;
  EventSys::AddEvent(EEventType::GET_CS_LOGIC_CMD_GET_ACC);
  // The next main city places the hero where this account left it, not where the one before was.
  if (const auto& actors = GameActorMgr::InstanceIfExists()) actors->m_hasLastHeroMainCityPos = false;
}

void CAccMgr::SetClock(const SCLogicAccInfo& info) {
  TimerSys& clock = *TimerSys::Instance();
  clock.UpdateCurrentDataTime(info.smtime != 0 ? info.smtime : clock.GetCurrentDateMTimes());
  clock.Add5AMEvent();
  clock.SetUTCZone(-info.timezone);
  clock.SetOpenServerTime(info.open_date);
}

void CAccMgr::UpdatePlayerExp() {
  CNetSys::RegisterMsgHandler(static_cast<int32_t>(CS_CMD::CS_LOGIC_CMD_ROLE_LEVEL_CHANGE),
                              bind(this, &CAccMgr::OnLevelPush), false, true);
}
void CAccMgr::HandleFightChange() {
  CNetSys::RegisterMsgHandler(static_cast<int32_t>(CS_CMD::SC_LOGIC_CMD_ROLE_FIGHT_PUSH),
                              bind(this, &CAccMgr::OnFightPush), false, true);
}

void CAccMgr::OnLevelPush(const Ptr<SCPackage>& msg) {
  const SCRoleLevelChange& push = *msg->body->roleLevelChange;
  Exp = push.exp;
  if (push.level != Level) {
    // Whoever shows the rise may still read the old level.
    if (Level < push.level) HandleAttrChange(Level, push.level);
    OldLevel = Level;
    Level = push.level;
    SetLastLvUpTime();
    EventSys::AddEvent(EEventType::PlayerLevelUp, box(OldLevel), box(Level));
  }
  EventSys::AddEvent(EEventType::PlayerExpUp);
}

void CAccMgr::HandleAttrChange(int32_t oldLevel, int32_t newLevel) {
  const Ptr<ScriptTable> levels = CLuaSys::Instance()->NewLuaTable();
  levels->set("oldLevel", oldLevel);
  levels->set("newLevel", newLevel);
  EventSys::AddEventNow(EEventType::UI_Msg_ShowRoleLevelUpUIWindow, levels);
}

void CAccMgr::OnFightPush(const Ptr<SCPackage>& msg) {
  const SCRoleFightPush& push = *msg->body->roleFightPush;
  // Zero stands for unchanged.
  if (push.fight != 0) PlayerFight = push.fight;
  if (push.overall_fight != 0) PlayerOverFight = push.overall_fight;
  EventSys::AddEvent(EEventType::PlayerFightChange);
}

void CAccMgr::SetLastLvUpTime() {
  m_lastLvUpTime = engine::truncateTo<int32_t>(TimerSys::GetLocalTime());
  Debugger::Log(concat("SetLastLvUpTime m_lastLvUpTime = ", m_lastLvUpTime));
}

Vector3 CAccMgr::LastPosition() const {
  if (!LastPos) return {};
  return {static_cast<float>(LastPos->x), static_cast<float>(LastPos->y), static_cast<float>(LastPos->z)};
}

int32_t CAccMgr::DayOnlineTime() const {
  // The server may have set its clock back since.
  const int64_t passed = std::max<int64_t>(0, TimerSys::Instance()->GetCurrentDateTimeLong() - m_loginTime);
  return m_dayOnlineTime + static_cast<int32_t>(passed % kDay);
}

void CAccMgr::UpdateMainCard(int32_t _id, int32_t _level, int32_t, int32_t _weaponSeq, bool otheParam) {
  if (!MainCard) MainCard = make<cardItem>();
  const bool isOther = MainCard->id != _id || (_weaponSeq != 0 && _weaponSeq != MainCard->weapon);
  if (!isOther && !otheParam) return;
  MainCard->id = _id;
  MainCard->level = _level;
  MainCard->weapon = _weaponSeq;
  EventSys::AddEvent(EEventType::MainCardTeamUpdate);
}

void CAccMgr::AddSignItem(int32_t day, int32_t type, int32_t pos) {
  const auto item = make<SignItem>();
  item->day = day;
  item->type = type;
  SignDays.insertAt(pos == -1 ? SignDays.count() : pos, item);
}

bool CAccMgr::CheckIsSignin(int32_t curDay) const {
  return std::any_of(SignDays.begin(), SignDays.end(), [&](const auto& item) { return item->day == curDay; });
}

int32_t CAccMgr::GetMaxOnlineRewardId() const {
  int32_t greatest = 0;
  for (const int32_t id : OnlineReward) greatest = std::max(greatest, id);
  return greatest;
}

RelationChainReward& CAccMgr::RelationChain() {
  if (!m_relation_chain) m_relation_chain = make<RelationChainReward>();
  return *m_relation_chain;
}
int32_t CAccMgr::GetRelationChainNum() const { return m_relation_chain ? m_relation_chain->num_sended : 0; }
void CAccMgr::SetRelationChainNum(int32_t num) { RelationChain().num_sended = num; }
List<int32_t> CAccMgr::GetPickRewardList() const {
  return m_relation_chain ? m_relation_chain->pick_reward : List<int32_t>();
}
void CAccMgr::SetPickRewardList(int32_t index) {
  List<int32_t>& rewards = RelationChain().pick_reward;
  if (!rewards.contains(index)) rewards.add(index);
}

bool CAccMgr::platform_Is_power() const { return PlatformPower && PlatformPower->is_power; }
void CAccMgr::Setplatform_Is_power(bool isPower) {
  if (!PlatformPower) PlatformPower = make<PlatormPower>();
  PlatformPower->is_power = isPower;
}
int32_t CAccMgr::platform_user_level() const { return PlatformPower ? PlatformPower->user_level : 0; }

int64_t CAccMgr::GetChinaLocalUnixTimeStampSeconds() {
  return DateTime(engine::Clock::localTicks()).SecondsSince(DateTime::Epoch());
}

void CAccMgr::Init() {
  if (std::exchange(m_hasInit, true)) return;
  DefaultNickName.clear();
}

void CAccMgr::Reset() {
  UID.clear();
  RID = 0;
  Name.clear();
  Level = 1;
  OldLevel = 0;
  Exp = 0;
  m_isKickedOff = false;
  m_registTime = 0;
  m_hasInit = false;
  SLGSeasonID = 0;
  m_lastLvUpTime = 0;
  DefaultNickName.clear();
}

void CAccMgr::Register() {
  RegisterSystem<CAccMgr>();
  TypeBuilder<CAccMgr>("CAccMgr")
      .staticProperty("Instance", &CAccMgr::Instance)
      .field("Name", &CAccMgr::Name)
      .field("DefaultNickName", &CAccMgr::DefaultNickName)
      .readOnly("PreCreateName", &CAccMgr::PreCreateName)
      .field("UID", &CAccMgr::UID)
      .field("RID", &CAccMgr::RID)
      .readOnly("Sex", &CAccMgr::Sex)
      .readOnly("isRealUserInfo", &CAccMgr::isRealUserInfo)
      .field("Level", &CAccMgr::Level)
      .field("Exp", &CAccMgr::Exp)
      .readOnly("PlayerFight", &CAccMgr::PlayerFight)
      .readOnly("PlayerOverFight", &CAccMgr::PlayerOverFight)
      .field("PlayerSendLikeTimes", &CAccMgr::PlayerSendLikeTimes)
      .sharedList("LastChangeTextTime", &CAccMgr::LastChangeTextTime)
      .field("Camp", &CAccMgr::Camp)
      .field("AreaType", &CAccMgr::AreaType)
      .field("AreaId", &CAccMgr::AreaId)
      .field("IsForceReEnterPvp", &CAccMgr::IsForceReEnterPvp)
      .readOnly("openServerTime", &CAccMgr::openServerTime)
      // Written through the first of the two, read in place through the last.
      .field("SignDays", &CAccMgr::SignDays)
      .sharedList("SignDays", &CAccMgr::SignDays)
      .field("SignTotal", &CAccMgr::SignTotal)
      .field("LoginDay", &CAccMgr::LoginDay)
      .field("LoginWeek", &CAccMgr::LoginWeek)
      .field("SignTotalReward", &CAccMgr::SignTotalReward)
      .readOnly("OnlineReward", &CAccMgr::OnlineReward)
      .readOnly("DailyFreeReward", &CAccMgr::DailyFreeReward)
      .field("ServerLoginReward", &CAccMgr::ServerLoginReward)
      .field("PkgReward", &CAccMgr::PkgReward)
      .property("LastPosition", &CAccMgr::LastPosition)
      .property("DayOnlineTime", &CAccMgr::DayOnlineTime)
      .method("UpdateMainCard", &CAccMgr::UpdateMainCard)
      .method("AddSignItem", &CAccMgr::AddSignItem)
      .method("SetSigninFreeTimes", &CAccMgr::SetSigninFreeTimes)
      .method("GetSigninFreeTimes", &CAccMgr::GetSigninFreeTimes)
      .method("SetRelationChainNum", &CAccMgr::SetRelationChainNum)
      .method("GetRelationChainNum", &CAccMgr::GetRelationChainNum)
      .method("SetPickRewardList", &CAccMgr::SetPickRewardList)
      .method("GetPickRewardList", &CAccMgr::GetPickRewardList)
      .method("IsCreateRole", &CAccMgr::IsCreateRole)
      .method("GetMaxOnlineRewardId", &CAccMgr::GetMaxOnlineRewardId)
      .method("CheckIsSignin", &CAccMgr::CheckIsSignin)
      .method("GetRegisterRoleTime", &CAccMgr::GetRegisterRoleTime)
      .method("GetLastLvUpTime", &CAccMgr::GetLastLvUpTime)
      .method("SetLastLvUpTime", &CAccMgr::SetLastLvUpTime);
}

}  // namespace brelm
