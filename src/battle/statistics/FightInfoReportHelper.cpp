/*
 * Gathers battle figures under text keys and turns them into one table of strings. Values for the
 * battle or for a card go through `Of`, which finds or makes an Entry, and the Entry does the
 * rounding and comparing; time points are kept apart in `m_timeDataDic`. `Init` registers the
 * handler that wipes everything and notes the starting state when the local player's event comes.
 * `GetReportDataTable` then notes the closing state and merges the three maps.
 */
#include "battle/statistics/FightInfoReportHelper.h"
#include <cmath>
#include "actors/data/CCard.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "lua/calls/CardCalls.h"

namespace brelm {

namespace {

// Indexed by the value of FightInfoSpecialKey, so the names must stand in the order of the
// enumerators. The assertion below checks only how many there are.
constexpr const char* kSpecialKeyNames[] = {
    "MilitaryATKMax",       "MilitaryATKMin",        "MilitaryCritATKMax", "MilitaryCritATKMin", "MilitaryATKTag",
    "MilitaryATKCount",     "MilitaryATKTotal",      "MilitarySkillType",  "MilitarySkillCount", "MilitarySkillCD",
    "MilitarySkillTime",    "MilitarySkillHitCount", "MilitarySkillMax",   "MilitarySkillMin",   "MilitaryCritSkillMax",
    "MilitaryCritSkillMin", "MilitarySkillTag",      "MilitarySkillDPS",
};
static_assert(std::size(kSpecialKeyNames) == static_cast<size_t>(FightInfoSpecialKey::MilitarySkillDPS) + 1);

double reportedHealth(const MonsterData& data) { return static_cast<double>(data.m_currentHP()); }
double reportedRage(const MonsterData& data) { return data.m_currentPeerless().scalarD(); }
double reportedArmour(const MonsterData& data) { return data.m_currentPABodyValue().scalari(); }

// `textOf` may return text or a number, since `concat` takes either. Cards 101 and 102 with
// intervals 300 and 450 give "101:300,102:450".
template <class Values, class Text>
std::string joinByCard(const Values& values, Text textOf) {
  std::string joined;
  for (const auto& [cardID, value] : values) joined += concat(joined.empty() ? "" : ",", cardID, ':', textOf(value));
  return joined;
}

}  // namespace

ReportKey::ReportKey(FightInfoKey key) : m_text(nameOf(key)) {}
ReportKey::ReportKey(FightInfoSpecialKey key) : m_text(kSpecialKeyNames[static_cast<size_t>(key)]) {}
ReportKey::ReportKey(FightInfoSpecialKey key, int number) : m_text(concat(ReportKey(key).m_text, '_', number)) {}

// ---- One value

void FightInfoReportHelper::Entry::Set(double value) {
  // A text takes precedence over the number wherever the entry is read, so an old one must go or
  // it would hide the new number.
  m_text.reset();
  // Rounds to hundredths, with ties going to the even digit in the default rounding mode: 0.125
  // becomes 12.5, then 12, then 0.12. Adding 0.004 again and again therefore stays at 0.
  m_number = std::nearbyint(value * 100) / 100;
}

// A text is parsed at each reading until a number replaces it. A missing value is stored as the
// text "0", so it is reported as "0" and not "0.00".
double FightInfoReportHelper::Entry::Number() {
  if (!m_text && m_number) return *m_number;
  if (!m_text) m_text = "0";
  double number = 0;
  if (!parseNumber(*m_text, number)) throw FormatError("the report holds no number here: " + *m_text);
  return number;
}

// A missing value counts as 0 here, so a maximum of negative values alone stays 0.
void FightInfoReportHelper::Entry::Raise(double value) {
  if (value > Number()) Set(value);
}

// The first value is taken as it is; compared with a missing value read as 0, no positive minimum
// would ever get in. Lowering by 40, 25 and 30 leaves 25. Once `Number` has read the missing
// value, it is 0 and only negative values go below it.
void FightInfoReportHelper::Entry::Lower(double value) {
  if ((!m_text && !m_number) || value < Number()) Set(value);
}

std::string FightInfoReportHelper::Entry::Text() const { return m_text ? *m_text : fixedText(m_number.value_or(0), 2); }

// ---- Recording

void FightInfoReportHelper::SetReportDataValue(const ReportKey& key, const std::string& text) { Of(key).Set(text); }
void FightInfoReportHelper::SetReportDataValue(const ReportKey& key, double value) { Of(key).Set(value); }
double FightInfoReportHelper::GetReportDataDoubleValue(const ReportKey& key) { return Of(key).Number(); }
void FightInfoReportHelper::AddReportDataValue(const ReportKey& key, double value) { Of(key).Add(value); }
void FightInfoReportHelper::UpdateForMaxValue(const ReportKey& key, double value) { Of(key).Raise(value); }
void FightInfoReportHelper::UpdateForMinValue(const ReportKey& key, double value) { Of(key).Lower(value); }

void FightInfoReportHelper::SetReportCardDataValue(const ReportKey& key, int cardID, const std::string& text) {
  Of(key, cardID).Set(text);
}

void FightInfoReportHelper::SetReportCardDataValue(const ReportKey& key, int cardID, double value) {
  Of(key, cardID).Set(value);
}

double FightInfoReportHelper::GetReportCardDataDoubleValue(const ReportKey& key, int cardID) {
  return Of(key, cardID).Number();
}

void FightInfoReportHelper::AddReportCardDataValue(const ReportKey& key, int cardID, double value) {
  Of(key, cardID).Add(value);
}

void FightInfoReportHelper::UpdateCardForMaxValue(const ReportKey& key, int cardID, double value) {
  Of(key, cardID).Raise(value);
}

void FightInfoReportHelper::UpdateCardForMinValue(const ReportKey& key, int cardID, double value) {
  Of(key, cardID).Lower(value);
}

// Times 1000, 1400 and 1700 give intervals of 400 and 300, so 300 is kept. A card with a single
// time point keeps the starting value of `m_currMinTimeDuration`.
void FightInfoReportHelper::SetCardTimePoint(const ReportKey& key, int cardID, int time) {
  auto& cards = m_timeDataDic[key.Name()];
  // Looked up with `get` before the indexing below creates the record; otherwise the first time
  // point would be measured from 0.
  if (timePointData* known = cards.get(cardID))
    known->m_currMinTimeDuration = std::min(known->m_currMinTimeDuration, time - known->m_lastTimePoint);
  cards[cardID].m_lastTimePoint = time;
}

// ---- Beginning and end

void FightInfoReportHelper::Init() {
  EventSys::AddHandler(EEventType::OnBattlePlayerEnterOrLeave,
                       bind(this, &FightInfoReportHelper::OnPlayerEnterOrLeave));
}

void FightInfoReportHelper::Release() {
  EventSys::RemoveHander(this);
  ClearTable();
}

// Also empties the table that `GetReportDataTable` has handed out by reference.
void FightInfoReportHelper::ClearTable() {
  m_keyValueDic.clear();
  m_cardDataDic.clear();
  m_timeDataDic.clear();
  m_dataTable.clear();
}

// Other players' events leave the report alone. The wipe must come before the three notes, which
// it would otherwise erase.
void FightInfoReportHelper::OnPlayerEnterOrLeave(EventArg rid, EventArg) {
  if (argNumber(rid) != Fight::LocalRid()) return;
  ClearTable();
  SetFightCardIDList();
  SetFightCardInitHP();
  SetFightCardInitMP();
}

// These notes overwrite earlier ones, so asking for the report repeatedly is harmless to them and
// shows the latest state.
void FightInfoReportHelper::HandleBeforeReport() {
  SetFightCardFightTimeList();
  SetFightCardEndHP();
  SetFightCardEndMP();
  SetFightCardC1Type();
}

// A card without monster data gets no entry and is left out of the joined text.
void FightInfoReportHelper::SetForFightCards(FightInfoKey key, double (*valueOf)(const MonsterData&)) {
  for (const CardActor* card : BattleTeamMgr::Instance()->GetFightCards()) {
    if (const Ptr<MonsterData>& data = card->GetMonsterData()) Of(key, card->m_cardID).Set(valueOf(*data));
  }
}

void FightInfoReportHelper::SetFightCardIDList() {
  std::vector<std::string> ids;
  for (const int id : BattleTeamMgr::Instance()->GetFightCardIDList()) ids.push_back(concat(id));
  // With no cards the key stays unset, and the table shows an empty text for it.
  if (!ids.empty()) Of(FightInfoKey::MilitaryID).Set(joinText(ids, ","));
}

void FightInfoReportHelper::SetFightCardInitHP() { SetForFightCards(FightInfoKey::MilitaryInitHP, reportedHealth); }
void FightInfoReportHelper::SetFightCardInitMP() { SetForFightCards(FightInfoKey::MilitaryInitMP, reportedRage); }
void FightInfoReportHelper::SetFightCardEndHP() { SetForFightCards(FightInfoKey::MilitaryEndHP, reportedHealth); }
void FightInfoReportHelper::SetFightCardEndMP() { SetForFightCards(FightInfoKey::MilitaryEndMP, reportedArmour); }

void FightInfoReportHelper::SetFightCardFightTimeList() {
  // Passed as text, so the milliseconds appear without the two decimals that a number would get.
  for (const CardActor* card : BattleTeamMgr::Instance()->GetFightCards())
    Of(FightInfoKey::MilitatyFightTime, card->m_cardID).Set(concat(Fight::MillisecondsInSight(*card)));
}

void FightInfoReportHelper::SetFightCardC1Type() {
  for (const int id : BattleTeamMgr::Instance()->GetFightCardIDList()) {
    const Ptr<CCard> record = CSCallLua::CardSys_GetCardByID(id);
    // Cards with no record or a zero here are left out.
    if (record && record->m_c1 != 0) Of(FightInfoSpecialKey::MilitarySkillType, id).Set(record->m_c1);
  }
}

// Blanks every FightInfoKey first so that unused ones are present too. The maps are then written
// in turn, and where they share a key the later one wins: card values over battle values, time
// points over both. The reference stays tied to this object, and the next call rewrites the table.
const FightInfoReportHelper::Table& FightInfoReportHelper::GetReportDataTable() {
  HandleBeforeReport();
  for (int key = 0; key <= static_cast<int>(FightInfoKey::BOSSAttackTotal); ++key)
    m_dataTable[ReportKey(FightInfoKey(key)).Name()].clear();
  for (const auto& [key, value] : m_keyValueDic) m_dataTable[key] = value.Text();
  for (const auto& [key, cards] : m_cardDataDic)
    m_dataTable[key] = joinByCard(cards, [](const Entry& value) { return value.Text(); });
  for (const auto& [key, cards] : m_timeDataDic)
    m_dataTable[key] = joinByCard(cards, [](const timePointData& points) { return points.m_currMinTimeDuration; });
  return m_dataTable;
}

}  // namespace brelm
