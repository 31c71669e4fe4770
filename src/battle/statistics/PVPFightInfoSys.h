#pragma once
#include "core/systems/TSingleton.h"
#include "schema/enums/EEventType.h"

namespace brelm {

/// Where on the screen a notice goes.
enum class PVPNoticeChannelEnum { RightUp = 1, RightDown = 2, CenterDown = 3 };

enum class PVPNoticeEnum {
  Kill,
  GetBuff,
  MultiKill,
  MultiKillData,
  DestroyBuilding,
  PureText,
  Collection,
  TeamBuff,
  KillAndAssitInfo,
};

/// The notices of a fight between players. Each channel lets one out at a time, in the order in which they came, so
/// that a burst of kills does not flood the screen.
class PVPFightInfoSys : public TSingleton<PVPFightInfoSys> {
 public:
  struct NoticeInfo {
    PVPNoticeEnum type;
    /// Queued with the two parameters when its turn has come.
    EEventType eventType;
    Ptr<Object> param1, param2;
  };
  struct NoticeChannel {
    /// Seconds of real time.
    float m_pushInterval = 0;
    double m_nextPushTime = 0;
    List<NoticeInfo> m_noticeList;
  };

  void Init() { Clear(); }
  /// Drops what waits; the channels there are go on at one notice a second.
  void Clear();
  void Update();

  void KillInfo(int64_t killerId, int64_t killedId);
  void BuffInfo(int64_t id, int64_t collectionId);
  void MultiKill(int64_t id, int times);
  void MultiKillData(const std::string& idData, int times);
  void DestroyBuilding(int64_t rid, int buildingGid);
  void AddPureText(const std::string& text, PVPNoticeChannelEnum channel, bool pushImmediately);
  void CollectionInfo(int64_t id, int64_t buffId);
  void TeamBuffInfo(int64_t id, int collectionId);
  void KillAndAssitInfo(const List<int64_t>& list1, const List<int>& list2);

  /// `pushImmediate` ends the channel's pause.
  void AddToNoticeInfoQueue(NoticeInfo notice, PVPNoticeChannelEnum channel, bool pushImmediate = false);
  /// Lets it out now, past all channels.
  static void HandleMsg(const NoticeInfo& notice);
  NoticeChannel& GetNoticeChannel(PVPNoticeChannelEnum channel);
  void SetPushInteval(float interval, PVPNoticeChannelEnum channel);

 private:
  OrderedMap<PVPNoticeChannelEnum, NoticeChannel> m_NoticeInfoDic;
};

}  // namespace brelm
