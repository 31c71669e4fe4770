/*
 * Paces the notices of a fight. Each method for a kind of notice packs its arguments and an event
 * type into a NoticeInfo and hands it to `AddToNoticeInfoQueue`, which appends it to a channel.
 * `Update` has to be called repeatedly, as it alone takes notices out of the queues, and passes
 * them to EventSys through `HandleMsg`. Channels are made on first use.
 */
#include "battle/statistics/PVPFightInfoSys.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "engine/scene/Clock.h"

namespace brelm {

namespace {

using NoticeKind = PVPNoticeEnum;
using NoticePlace = PVPNoticeChannelEnum;

// The key under which ConstantsData holds the pause, not the pause itself.
constexpr int kDefaultNoticePace = 2090014;

// Both ids are boxed as int64_t, so narrower arguments are widened first.
PVPFightInfoSys::NoticeInfo noticeOf(NoticeKind kind, EEventType event, int64_t id1, int64_t id2) {
  return {kind, event, box(id1), box(id2)};
}

}  // namespace

void PVPFightInfoSys::Clear() {
  // Also zeroes `m_nextPushTime`, so the next notice need not wait, and discards a pause set by
  // `SetPushInteval`.
  for (auto& [place, channel] : m_NoticeInfoDic) channel = {.m_pushInterval = 1, .m_noticeList = {}};
}

// With a pause of 1, three notices queued at time 10 leave at about 10, 11 and 12. The pause
// counts from the actual push, so a late call does not release several at once.
void PVPFightInfoSys::Update() {
  const double now = Clock::realTime();
  for (auto& [place, channel] : m_NoticeInfoDic) {
    if (channel.m_noticeList.empty() || now < channel.m_nextPushTime) continue;
    // Must precede the removal, because the notice is passed by reference to the list's front.
    HandleMsg(channel.m_noticeList.front());
    channel.m_noticeList.removeAt(0);
    channel.m_nextPushTime = now + channel.m_pushInterval;
  }
}

void PVPFightInfoSys::HandleMsg(const NoticeInfo& notice) {
  EventSys::AddEvent(notice.eventType, notice.param1, notice.param2);
}

void PVPFightInfoSys::AddToNoticeInfoQueue(NoticeInfo notice, NoticePlace place, bool pushImmediate) {
  NoticeChannel& channel = GetNoticeChannel(place);
  // Only the pause is cut short. The notice still joins the end, behind any that wait.
  if (pushImmediate) channel.m_nextPushTime = Clock::realTime();
  channel.m_noticeList.add(std::move(notice));
}

PVPFightInfoSys::NoticeChannel& PVPFightInfoSys::GetNoticeChannel(NoticePlace place) {
  // The default is loaded only for a new channel, so a pause set later is kept.
  if (!m_NoticeInfoDic.contains(place))
    m_NoticeInfoDic[place].m_pushInterval = ConstantsData::GetValue(kDefaultNoticePace);
  return m_NoticeInfoDic[place];
}

// Takes effect after the next push; a pause already running keeps its end.
void PVPFightInfoSys::SetPushInteval(float interval, NoticePlace place) {
  GetNoticeChannel(place).m_pushInterval = interval;
}

// ---- The kinds of notices

void PVPFightInfoSys::KillInfo(int64_t killerId, int64_t killedId) {
  AddToNoticeInfoQueue(noticeOf(NoticeKind::Kill, EEventType::UI_Msg_PVPNoticeKillInfo, killerId, killedId),
                       NoticePlace::RightUp);
}

void PVPFightInfoSys::BuffInfo(int64_t id, int64_t collectionId) {
  AddToNoticeInfoQueue(noticeOf(NoticeKind::GetBuff, EEventType::UI_Msg_PVPNoticeBuffInfo, id, collectionId),
                       NoticePlace::RightUp);
}

void PVPFightInfoSys::MultiKill(int64_t id, int times) {
  AddToNoticeInfoQueue(noticeOf(NoticeKind::MultiKill, EEventType::UI_Msg_ActorMultiKill, id, times),
                       NoticePlace::RightDown);
}

// Unlike `MultiKill`, carries its id data as text.
void PVPFightInfoSys::MultiKillData(const std::string& idData, int times) {
  AddToNoticeInfoQueue(
      {NoticeKind::MultiKillData, EEventType::UI_Msg_ActorMultiKillData, box(idData), box(int64_t{times})},
      NoticePlace::CenterDown);
}

void PVPFightInfoSys::DestroyBuilding(int64_t rid, int buildingGid) {
  AddToNoticeInfoQueue(noticeOf(NoticeKind::DestroyBuilding, EEventType::UI_Msg_DestroyBuilding, rid, buildingGid),
                       NoticePlace::RightUp);
}

void PVPFightInfoSys::AddPureText(const std::string& text, NoticePlace channel, bool pushImmediately) {
  // The text is the only parameter, so the second is null.
  AddToNoticeInfoQueue({NoticeKind::PureText, EEventType::UI_Msg_PureTextPush, box(text), nullptr}, channel,
                       pushImmediately);
}

void PVPFightInfoSys::CollectionInfo(int64_t id, int64_t buffId) {
  AddToNoticeInfoQueue(noticeOf(NoticeKind::Collection, EEventType::UI_Msg_PVPNoticeCollectionInfo, id, buffId),
                       NoticePlace::CenterDown);
}

void PVPFightInfoSys::TeamBuffInfo(int64_t id, int collectionId) {
  AddToNoticeInfoQueue(noticeOf(NoticeKind::TeamBuff, EEventType::UI_Msg_PVPNoticeTeamBuffInfo, id, collectionId),
                       NoticePlace::CenterDown);
}

void PVPFightInfoSys::KillAndAssitInfo(const List<int64_t>& list1, const List<int>& list2) {
  AddToNoticeInfoQueue(
      {NoticeKind::KillAndAssitInfo, EEventType::AssistKillAdd, toValue(list1).object(), toValue(list2).object()},
      NoticePlace::CenterDown);
}

}  // namespace brelm
