/*
 * Checks how the account manager takes over login data and server pushes, and how the server clock
 * follows heartbeats. Handlers write each event they hear into the notes of the TestStage as its
 * number and parameters. The account manager queues its events, so a test first calls events(),
 * which dispatches the queue and then takes the notes. TimerSys is shared by both fixtures and
 * supplies the time from which online seconds and server days are counted.
 */
#include "sdk/account/CAccMgr.h"

#include <gmock/gmock.h>

#include "actors/GameActorMgr.h"
#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "engine/scene/Clock.h"
#include "engine/script/ScriptTable.h"
#include "engine/testing/TestStage.h"
#include "lua/CLuaSystemManager.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "schema/wire/friends.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_cards.h"

using namespace brelm;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct CAccMgrTest : testing::Test {
  CAccMgrTest() {
    using enum EEventType;
    for (const EEventType type : {PlayerLevelUp, PlayerExpUp, PlayerFightChange, MainCardTeamUpdate,
                                  GET_CS_LOGIC_CMD_GET_ACC, Refresh_CMD_GET_ACC_Finish}) {
      // A note looks like "403:10,12": the number, then a colon and the first parameter, then a
      // comma and the second. Absent parameters leave out their sign as well.
      EventSys::AddHandler(type, [type](const Ptr<Object>& a, const Ptr<Object>& b) {
        TestStage::note(concat(static_cast<int>(type), a ? ":" : "", toText(a), a ? "," : "", toText(b)));
      });
    }
    make<CLuaSys>()->Init();
    make<CLuaSystemManager>();
    CLuaSys::Instance()->DoString("GuildSys, RankSys = {}, {}");
  }
  // Queued events reach the handlers only through UpdateLogic. Taking the notes also empties them,
  // so every expectation covers just what happened since the last call.
  std::string events() {
    EventSys::Instance()->UpdateLogic();
    return TestStage::takeCalls();
  }
  // The body is there but holds no part; a caller fills in only the one its push is about.
  static Ptr<SCPackage> message() {
    const auto msg = make<SCPackage>();
    msg->body = make<SCPackageBody>();
    return msg;
  }
  void pushLevel(int level, int exp) {
    const auto msg = message();
    msg->body->roleLevelChange = make<SCRoleLevelChange>();
    msg->body->roleLevelChange->level = level;
    msg->body->roleLevelChange->exp = exp;
    account->OnLevelPush(msg);
  }

  TestStage stage;
  // Declared after the stage, so the stage exists when the account is made and outlives it.
  Ptr<CAccMgr> account = make<CAccMgr>();
};

TEST_F(CAccMgrTest, TakesOverAnAccountInfo) {
  SCLogicAccInfo info;
  info.is_created = 1;
  info.rid = 42;
  info.name = "刘备";
  info.level = 7;
  // This is a midnight in UTC, in milliseconds. A zone of -9 means nine hours ahead of UTC, so the
  // server's clock shows 9 o'clock below.
  info.smtime = 1704499200000;
  info.timezone = -9;
  // In seconds, unlike smtime: 99200 before the server's time, a little over one day, hence one
  // open day.
  info.open_date = 1704400000;
  const auto actors = make<GameActorMgr>();
  // Both flags are set beforehand so that the check after InitInfo can see them cleared.
  actors->m_hasLastHeroMainCityPos = true;
  account->m_isKickedOff = true;
  account->InitInfo(info, true, true);
  EXPECT_EQ(events(), "1031");
  account->InitInfo(info, false, true);
  EXPECT_EQ(events(), "1031 609");
  EXPECT_FALSE(account->m_isKickedOff || actors->m_hasLastHeroMainCityPos);
  EXPECT_TRUE(account->IsCreateRole() && account->RID == 42 && account->Name == "刘备" && account->Level == 7);
  EXPECT_EQ(TimerSys::Instance()->GetCurrentDate().Hour(), 9);
  EXPECT_EQ(TimerSys::Instance()->GetOpenServerDays(), 1);

  // The area is the one value checked here that outlives Reset(); the level goes back to 1, not to
  // 0.
  account->AreaId = 3;
  account->Reset();
  EXPECT_TRUE(account->RID == 0 && account->Name.empty() && account->Level == 1 && account->AreaId == 3);
}

TEST_F(CAccMgrTest, FollowsThePushesOfTheServer) {
  account->Level = 10;
  // An unchanged level reports only the experience, event 402; event 403 with the old and new
  // level stays away.
  pushLevel(10, 5);
  EXPECT_EQ(events(), "402");
  // The time of the last level-up is read from this clock, so it has to be set before the push.
  Clock::setUtcTicks(DateTime::FromUnixTime(1704499200).Ticks());
  EventSys::AddHandler(EEventType::UI_Msg_ShowRoleLevelUpUIWindow, [&](const Ptr<Object>& levels, const Ptr<Object>&) {
    const auto table = as<ScriptTable>(levels);
    TestStage::note(concat(table->get("oldLevel").integer(), "->", table->get("newLevel").integer()));
    EXPECT_EQ(account->Level, 10) << "the window opens before the level changes";
  });
  pushLevel(12, 6);
  EXPECT_EQ(events(), "10->12 403:10,12 402");
  EXPECT_TRUE(account->OldLevel == 10 && account->Exp == 6 && account->GetLastLvUpTime() == 1704499200);
  // A falling level is still reported as 403 with both values, but the level-up window is not
  // asked for, or its handler would have added "12->11".
  pushLevel(11, 0);
  EXPECT_EQ(events(), "403:12,11 402");

  account->PlayerFight = 9;
  const auto msg = message();
  msg->body->roleFightPush = make<SCRoleFightPush>();
  msg->body->roleFightPush->overall_fight = 500;
  account->OnFightPush(msg);
  // The overall value has a field of its own; the push leaves PlayerFight as it was.
  EXPECT_TRUE(account->PlayerFight == 9 && account->PlayerOverFight == 500);
  EXPECT_EQ(events(), "799");
}

TEST_F(CAccMgrTest, TellsOfAnotherMainCard) {
  account->UpdateMainCard(5, 1, 0, 8, false);
  EXPECT_EQ(events(), "225");
  // The same card 5 with another level is taken over silently. Only another card or the last
  // argument causes event 225, though the new values are stored either way.
  account->UpdateMainCard(5, 2, 0, 0, false);
  EXPECT_EQ(events(), "");
  account->UpdateMainCard(5, 2, 0, 0, true);
  EXPECT_EQ(events(), "225");
  EXPECT_TRUE(account->MainCard->level == 2 && account->MainCard->weapon == 0);
}

TEST_F(CAccMgrTest, KeepsSignInsAndRewards) {
  EXPECT_FALSE(account->CheckIsSignin(1));
  // The last number is a place in the list: -1 is accepted for none in particular, 0 lies within
  // the list, and 9 is beyond its end and throws.
  account->AddSignItem(1, 0, -1);
  account->AddSignItem(2, 0, 0);
  EXPECT_TRUE(account->CheckIsSignin(1));
  EXPECT_THROW(account->AddSignItem(3, 0, 9), IndexOutOfRange);
  // Despite its name it adds: 3 + 3 = 6. The picked rewards below, by contrast, hold a number only
  // once.
  account->SetSigninFreeTimes(3);
  account->SetSigninFreeTimes(3);
  EXPECT_EQ(account->GetSigninFreeTimes(), 6);
  account->SetPickRewardList(5);
  account->SetPickRewardList(5);
  EXPECT_THAT(account->GetPickRewardList(), ElementsAre(5));
  // The result does not go below 0, even if all the ids are negative.
  account->OnlineReward = {-2};
  EXPECT_EQ(account->GetMaxOnlineRewardId(), 0);
  account->OnlineReward = {3, 9, 4};
  EXPECT_EQ(account->GetMaxOnlineRewardId(), 9);
}

TEST_F(CAccMgrTest, CountsOnlineTimeAcrossMidnightByTheServersClockAndZone) {
  // Milliseconds at the given second of the server's day. Midnight there comes nine hours before
  // midnight UTC, hence the subtraction; the 64-bit factor keeps the product from overflowing.
  const auto secondOfDay = [](int second) { return (1704499200 - 9 * 3600 + second) * int64_t{1000}; };
  SCLogicAccInfo info;
  info.day_online_time = 100;
  info.smtime = secondOfDay(86000);
  info.timezone = -9;
  account->InitInfo(info, true, true);
  // From second 86000 to second 400 of the next day 800 seconds pass, and with the 100 already
  // counted that makes 900; midnight does not cut the count.
  TimerSys::Instance()->UpdateCurrentDataTime(secondOfDay(86400 + 400));
  EXPECT_EQ(account->DayOnlineTime(), 900);
  // The server has set its clock back.
  TimerSys::Instance()->UpdateCurrentDataTime(secondOfDay(85990));
  // Ten seconds backwards count as none, so the total does not fall below what the server sent.
  EXPECT_EQ(account->DayOnlineTime(), 100);
}

struct HeartbeatTest : testing::Test {
  HeartbeatTest() {
    EventSys::AddHandler(EEventType::ServerTimeCorrection,
                         [](const Ptr<Object>&, const Ptr<Object>&) { TestStage::note("corrected"); });
  }
  // With smtime 0 the reply has no heartbeat part at all, which is not the same as a part whose
  // time is 0.
  static Ptr<SCPackage> reply(int error, int64_t smtime) {
    const auto msg = CAccMgrTest::message();
    msg->head = make<SCPackageHead>();
    msg->head->errno_ = error;
    if (smtime != 0) {
      msg->body->heartbeat = make<SCHeartBeat>();
      msg->body->heartbeat->smtime = smtime;
    }
    return msg;
  }
  TestStage stage;
  TimerSys& timers = *TimerSys::Instance();
};

TEST_F(HeartbeatTest, SetsTheClockHalfTheTravelTimeAhead) {
  // Sent 200 ms ago, so the answer travelled about 100: the clock is set to 5000 + 100.
  timers.OnHeartbeat(reply(0, 5000), TimerSys::GetLocalMilliseconds() - 200);
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 5100);
  EXPECT_EQ(timers.NetDelayTime(), 100);
  EXPECT_EQ(TestStage::takeCalls(), "corrected");
  // Error 9 still sets the clock, but without any travel time; it keeps the old delay and
  // announces nothing. Error 1 sets it too, marks the delay as unknown with -1 and does announce
  // it.
  timers.OnHeartbeatFailed(reply(9, 7000));
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 7000);
  EXPECT_EQ(timers.NetDelayTime(), 100);
  EXPECT_EQ(TestStage::takeCalls(), "");
  timers.OnHeartbeatFailed(reply(1, 8000));
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 8000);
  EXPECT_EQ(timers.NetDelayTime(), -1);
  EXPECT_EQ(TestStage::takeCalls(), "corrected");
  // None of these four may touch the clock: another error, a reply without a heartbeat, no reply,
  // and a heartbeat with no time in it.
  timers.OnHeartbeatFailed(reply(19, 9000));
  timers.OnHeartbeatFailed(reply(1, 0));
  timers.OnHeartbeatFailed(nullptr);
  const auto timeless = reply(0, 1);
  timeless->body->heartbeat->smtime = 0;
  timers.OnHeartbeat(timeless, TimerSys::GetLocalMilliseconds());
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 8000);
}

}  // namespace
