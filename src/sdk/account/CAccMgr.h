#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/base/LocalFact.h"
#include "engine/math/Vector3.h"
#include "schema/enums/PvpCamp.h"

namespace brelm {

struct LastChangeTextTime;
struct PlatormPower;
struct Possition;
struct RelationChainReward;
struct SCLogicAccInfo;
struct SCPackage;
struct SignItem;
struct cardItem;

/// The account and role of the logged-in player. The server's account info fills it, pushes keep it up to date, and
/// scripts read and write its fields: a write changes the field alone and tells nobody. Battle code asks it which role
/// is the own one.
///
/// Values are taken from the server as they come. Lists and records stay empty until the server has sent them.
class CAccMgr : public TCoreSystem<CAccMgr>, public IResetable {
 public:
  /// Enters the system and lets the scripts use it.
  static void Register();

  // ---- Who the player is
  std::string Name, DefaultNickName;
  /// The name that the server proposed before there was a role.
  std::string PreCreateName;
  /// The account.
  std::string UID;
  /// The role.
  LocalFact<int64_t> RID;
  int32_t Sex = 0;
  /// Sent by the server for the scripts. Never logged.
  int64_t Private_Key = 0;
  /// There was no role yet when the player logged in.
  bool m_isPlayerFirstLogin = false;
  /// The server has thrown this login out.
  bool m_isKickedOff = false;
  /// False while guide data stand in for the account's.
  bool isRealUserInfo = true;

  // ---- How far the player has come
  int32_t Level = 1;
  /// Before the last change of the level.
  int32_t OldLevel = 0;
  int32_t Exp = 0;
  int64_t PlayerFight = 0, PlayerOverFight = 0, m_momentum = 0, m_allCardFight = 0;
  /// The hero that the player shows; none until the server or a script names one.
  Ptr<cardItem> MainCard;
  int32_t SLGSeasonID = 0;
  Ptr<PlatormPower> PlatformPower;
  int32_t PlayerSendLikeTimes = 0;
  List<Ptr<brelm::LastChangeTextTime>> LastChangeTextTime;

  // ---- Where the player is
  /// In the main city, in hundredths of a unit.
  Ptr<Possition> LastPos;
  PvpCamp Camp = PvpCamp::None;
  /// The battle area; 0 is none.
  int32_t AreaType = 0, AreaId = 0;
  bool IsForceReEnterPvp = false;

  // ---- Days and rewards
  int32_t openServerTime = 0;
  List<Ptr<SignItem>> SignDays;
  int32_t SignTotal = 0, LoginDay = 0, LoginWeek = 0;
  List<int32_t> SignTotalReward, OnlineReward, DailyFreeReward, ServerLoginReward;
  bool PkgReward = false;

  // ---- From the server

  /// Takes over an account info. `onlyUserInfo` is a refresh of one that has been taken over before.
  void InitInfo(const SCLogicAccInfo& Info, bool onlyUserInfo, bool isTrueUserInfo);
  /// Observe the pushes of level and fighting power, which the two below take over.
  void UpdatePlayerExp();
  void HandleFightChange();
  void OnLevelPush(const Ptr<SCPackage>& msg);
  void OnFightPush(const Ptr<SCPackage>& msg);

  // ---- For everyone

  bool IsCreateRole() const { return m_is_created; }
  /// Seconds since 1970.
  int32_t GetRegisterRoleTime() const { return m_registTime; }
  int32_t GetLastLvUpTime() const { return m_lastLvUpTime; }
  void SetLastLvUpTime();
  void SetSex(int32_t sex) { Sex = sex; }
  void SetDefaultName(const std::string& nickName) { DefaultNickName = nickName; }

  /// `LastPos` as it is, or zero.
  Vector3 LastPosition() const;
  /// Seconds that the player has been online today.
  int32_t DayOnlineTime() const;
  /// Nothing changes, and nobody hears of it, when the main card is this one already, unless `otheParam` insists.
  void UpdateMainCard(int32_t _id, int32_t _level, int32_t _star, int32_t _weaponSeq, bool otheParam);

  /// At the end for -1. Another position outside the list throws IndexOutOfRange.
  void AddSignItem(int32_t day, int32_t type, int32_t pos);
  bool CheckIsSignin(int32_t curDay) const;
  int32_t GetSigninFreeTimes() const { return m_free_supplement_sign_times; }
  /// Adds to them.
  void SetSigninFreeTimes(int32_t times) { m_free_supplement_sign_times += times; }
  int32_t GetMaxOnlineRewardId() const;

  int32_t GetRelationChainNum() const;
  void SetRelationChainNum(int32_t num);
  List<int32_t> GetPickRewardList() const;
  /// Notes a reward, once.
  void SetPickRewardList(int32_t index);
  bool platform_Is_power() const;
  void Setplatform_Is_power(bool isPower);
  int32_t platform_user_level() const;

  /// Shows that the player has risen.
  static void HandleAttrChange(int32_t oldLevel, int32_t newLevel);
  /// Whole seconds of the device's local time since the beginning of 1970.
  static int64_t GetChinaLocalUnixTimeStampSeconds();

  // ---- Called by the system manager

  void Init() override;
  /// The player has logged out. What belongs to no role stays until the next account info.
  void Reset() override;
  void Release() override { Reset(); }

 private:
  void SetClock(const SCLogicAccInfo& info);
  RelationChainReward& RelationChain();

  bool m_hasInit = false;
  bool m_is_created = false;
  int32_t m_registTime = 0, m_lastLvUpTime = 0;
  /// Seconds online when the account info came, and the server's time at which it did, in seconds.
  int32_t m_dayOnlineTime = 0;
  int64_t m_loginTime = 0;
  int32_t m_free_supplement_sign_times = 0;
  Ptr<RelationChainReward> m_relation_chain;
};

}  // namespace brelm
