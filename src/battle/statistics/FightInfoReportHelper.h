#pragma once
#include <optional>

#include "core/events/EventArg.h"
#include "core/systems/TCoreSystem.h"
#include "schema/enums/FightInfoKey.h"

namespace brelm {

class MonsterData;

/// Keys of the report that are followed by the number of a skill.
enum class FightInfoSpecialKey {
  MilitaryATKMax,
  MilitaryATKMin,
  MilitaryCritATKMax,
  MilitaryCritATKMin,
  MilitaryATKTag,
  MilitaryATKCount,
  MilitaryATKTotal,
  MilitarySkillType,
  MilitarySkillCount,
  MilitarySkillCD,
  MilitarySkillTime,
  MilitarySkillHitCount,
  MilitarySkillMax,
  MilitarySkillMin,
  MilitaryCritSkillMax,
  MilitaryCritSkillMin,
  MilitarySkillTag,
  MilitarySkillDPS,
};

/// A line of the report: `FightInfoKey::MonsterCount`, `{FightInfoSpecialKey::MilitaryATKMax, 3}` or any text.
class ReportKey {
 public:
  ReportKey(FightInfoKey key);
  /// "MilitaryATKMax_3"
  ReportKey(FightInfoSpecialKey key, int number);
  ReportKey(FightInfoSpecialKey key);
  ReportKey(std::string text) : m_text(std::move(text)) {}
  ReportKey(const char* text) : m_text(text) {}

  const std::string& Name() const { return m_text; }

 private:
  std::string m_text;
};

/// The report that the result screen reads: counts, totals, extremes and intervals, for the whole battle or for each
/// card. It begins anew when the local player's cards enter.
///
/// Numbers are kept to two decimals, and every sum goes on from the rounded value. Reading a missing value makes it 0.
class FightInfoReportHelper : public TCoreSystem<FightInfoReportHelper>, public IResetable {
 public:
  using Table = OrderedMap<std::string, std::string>;

  void Init() override;
  void Release() override;
  void Reset() override { ClearTable(); }
  void ClearTable();

  // ---- For the whole battle

  void SetReportDataValue(const ReportKey& key, const std::string& text);
  void SetReportDataValue(const ReportKey& key, double value);
  double GetReportDataDoubleValue(const ReportKey& key);
  void AddReportDataValue(const ReportKey& key, double value);
  void UpdateForMaxValue(const ReportKey& key, double value);
  void UpdateForMinValue(const ReportKey& key, double value);

  // ---- For a card

  void SetReportCardDataValue(const ReportKey& key, int cardID, const std::string& text);
  void SetReportCardDataValue(const ReportKey& key, int cardID, double value);
  double GetReportCardDataDoubleValue(const ReportKey& key, int cardID);
  void AddReportCardDataValue(const ReportKey& key, int cardID, double value);
  void UpdateCardForMaxValue(const ReportKey& key, int cardID, double value);
  void UpdateCardForMinValue(const ReportKey& key, int cardID, double value);
  /// The report shows the shortest interval between two of them.
  void SetCardTimePoint(const ReportKey& key, int cardID, int time);

  // ---- What it notes itself, of the local player's fight cards

  void SetFightCardIDList();
  void SetFightCardInitHP();
  /// Their rage.
  void SetFightCardInitMP();
  void SetFightCardFightTimeList();
  void SetFightCardEndHP();
  /// Their super armour.
  void SetFightCardEndMP();
  void SetFightCardC1Type();

  // ---- The report

  /// Notes how the local player's cards stand now.
  void HandleBeforeReport();
  /// Every FightInfoKey is in it. Values of cards read "101:2.00,102:1.00".
  const Table& GetReportDataTable();

 private:
  /// A value of the report. Every hit adds to a dozen of them, so a number is only written out when it is read.
  class Entry {
   public:
    void Set(std::string text) { m_text = std::move(text); }
    void Set(double value);
    /// Throws FormatError for a text that is no number.
    double Number();
    void Add(double value) { Set(Number() + value); }
    void Raise(double value);
    void Lower(double value);
    std::string Text() const;

   private:
    std::optional<std::string> m_text;
    std::optional<double> m_number;
  };
  struct timePointData {
    int m_currMinTimeDuration = 9999999;
    int m_lastTimePoint = 0;
  };

  void OnPlayerEnterOrLeave(EventArg rid, EventArg);
  void SetForFightCards(FightInfoKey key, double (*valueOf)(const MonsterData&));
  Entry& Of(const ReportKey& key) { return m_keyValueDic[key.Name()]; }
  Entry& Of(const ReportKey& key, int cardID) { return m_cardDataDic[key.Name()][cardID]; }

  OrderedMap<std::string, Entry> m_keyValueDic;
  OrderedMap<std::string, OrderedMap<int, Entry>> m_cardDataDic;
  OrderedMap<std::string, OrderedMap<int, timePointData>> m_timeDataDic;
  Table m_dataTable;
};

}  // namespace brelm
