/*
 * Keeps the adjustments in force, by type and id with their stacks and formula value, and finds
 * those that may concern a skill or a damage. AddAdjust also files an id under the tags of its
 * row. The GetNeedCheck methods join the ids that a row names itself with those filed under its
 * tags and cache the result per row. Such a list only names candidates, which need not be in
 * force; GetAdjustData tells whether one is.
 */
#include "combat/skills/adjustments/SkillAdjustData.h"

#include "engine/base/Text.h"
#include "engine/script/ScriptTable.h"
#include "schema/tables/damage.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "schema/wire/shared_cards.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

void SkillAdjustData::Init(const Ptr<ScriptTable>& adjustments) {
  m_adjustTypeMap.clear();
  if (!adjustments) return;
  // A script's table has no order, and that of the tags decides who is rolled for first.
  std::map<std::pair<int, int>, int> sorted;
  // Sorting by type and then id gives the same order on each run: ids 7 and 3 of one type are
  // added as 3, then 7. Entries whose value is not a table are skipped.
  adjustments->each([&](const Value& type, const Value& ids) {
    const auto stacks = as<ScriptTable>(boxed(ids));
    if (!stacks) return;
    stacks->each([&](const Value& id, const Value& count) {
      sorted[{Convert<int>::from(type), Convert<int>::from(id)}] = Convert<int>::from(count);
    });
  });
  for (const auto& [key, count] : sorted) AddAdjust(key.first, key.second, count, 0);
}

// Unlike the other Init this one does not clear first, so it adds to what is there. Each item
// counts as one stack, and the order of the lists is kept.
void SkillAdjustData::Init(int, const List<Ptr<brelm::SkillAdjustItem>>& display,
                           const List<Ptr<DamageAdjustItem>>& damage) {
  for (const auto& item : display) AddAdjust(SkillAdjustType::SkillDisplay, item->id, 1, item->value);
  for (const auto& item : damage) AddAdjust(SkillAdjustType::SkillDamage, item->id, 1, item->value);
}

void SkillAdjustData::AddAdjust(int adjustType, int adjustID, int cnt, int value) {
  SkillAdjustTypeItem& type = m_adjustTypeMap[adjustType];
  type.m_adjustData.add(adjustID, {0, value});
  type.m_adjustData.at(adjustID).m_cnt += cnt;

  // Only displays and damages have rows with tags. An id without a row is still counted, but no
  // tag leads to it.
  const auto addTagsOf = [&](const auto& row) {
    if (row) AddAdjustExtend(type, adjustID, row->effecttag.str());
  };
  if (adjustType == SkillAdjustType::SkillDisplay)
    addTagsOf(TableLoader::Instance()->GetEntry<ResSkillDisplayAdjustList>(adjustID));
  if (adjustType == SkillAdjustType::SkillDamage)
    addTagsOf(TableLoader::Instance()->GetEntry<ResDamageAdjustList>(adjustID));
}

void SkillAdjustData::RemoveAdjust(int adjustType, int adjustID, int cnt) {
  SkillAdjustTypeItem* type = GetAdjustTypeData(adjustType, false);
  SkillAdjustItem* item = type ? type->m_adjustData.get(adjustID) : nullptr;
  // The id goes once its stacks are used up, also if more are removed than were there. Its tags
  // and the cached lists remain, so a list can still name it.
  if (item && (item->m_cnt -= cnt) <= 0) type->m_adjustData.remove(adjustID);
}

bool SkillAdjustData::GetAdjustData(int adjustType, int adjustID, int& cnt, int& formulaValue) const {
  const SkillAdjustTypeItem* type = m_adjustTypeMap.get(adjustType);
  const SkillAdjustItem* item = type ? type->m_adjustData.get(adjustID) : nullptr;
  // Both outputs are set to 0 if nothing is found, so a caller never reads old values.
  cnt = item ? item->m_cnt : 0;
  formulaValue = item ? item->m_value : 0;
  return item;
}

bool SkillAdjustData::ConstainsAdjustData(int adjustType, int adjustID) const {
  const SkillAdjustTypeItem* type = m_adjustTypeMap.get(adjustType);
  return type && type->m_adjustData.contains(adjustID);
}

bool SkillAdjustData::HaveAdjust(int adjustType) const {
  const SkillAdjustTypeItem* type = m_adjustTypeMap.get(adjustType);
  // A type stays in the map after its last adjustment is removed, so being there is not enough.
  // IsEmpty looks inside each type for the same reason.
  return type && !type->m_adjustData.empty();
}

bool SkillAdjustData::IsEmpty() const {
  for (const auto& [number, type] : m_adjustTypeMap) {
    if (!type.m_adjustData.empty()) return false;
  }
  return true;
}

SkillAdjustData::SkillAdjustTypeItem* SkillAdjustData::GetAdjustTypeData(int adjustType, bool bCreate) {
  return bCreate ? &m_adjustTypeMap[adjustType] : m_adjustTypeMap.get(adjustType);
}

// ---- Which of them concern a row

template <class Row>
const List<int>* SkillAdjustData::GetNeedCheckIDList(int adjustType, int id, Ptr<Row> (*find)(int)) {
  SkillAdjustTypeItem* type = GetAdjustTypeData(adjustType, false);
  if (!type) return nullptr;
  // The row is looked up only on the first request. If there is none, the empty list is cached as
  // well and the search is not repeated. Displays and damages have separate caches, so equal ids
  // do not clash.
  const auto [cached, isNew] = type->m_needCheckIDListCache.try_emplace(id);
  List<int>& ids = cached->second;
  if (const Ptr<Row> row = isNew ? find(id) : nullptr) {
    for (const int listed : row->Adjust) {
      if (listed != 0) ids.add(listed);
    }
    // Ids are not compared with those already listed. If the row names 5 and its tag holds 5 and
    // 9, the list is 5, 5, 9.
    for (const int tagged : GetExtendAdjustIDList(*type, row->adjusttag.str())) ids.add(tagged);
  }
  // The pointer leads into the cache, so it must not be kept beyond the next Init or AddAdjust,
  // which may clear it.
  return &ids;
}

const List<int>* SkillAdjustData::GetNeedCheckDisplayAdjustIDList(int skillID) {
  return GetNeedCheckIDList(SkillAdjustType::SkillDisplay, skillID, &TableHelper::GetResSkillDisplay);
}

const List<int>* SkillAdjustData::GetNeedCheckDamageAdjustIDList(int damageID) {
  // The row type has to be named here, because it cannot be deduced from a lambda.
  return GetNeedCheckIDList<ResDamage>(SkillAdjustType::SkillDamage, damageID,
                                       [](int id) { return TableLoader::Instance()->GetEntry<ResDamageList>(id); });
}

List<int> SkillAdjustData::TagStrToList(const std::string& tagStr) {
  List<int> tags;
  for (const std::string& piece : splitText(tagStr, ",")) {
    // Pieces that are not numbers are skipped, and the rest keep their order.
    if (int tag = 0; parseNumber(piece, tag)) tags.add(tag);
  }
  return tags;
}

void SkillAdjustData::AddAdjustExtend(SkillAdjustTypeItem& item, int adjustId, const std::string& tagStr) {
  for (const int tag : TagStrToList(tagStr)) {
    if (item.m_extendData[tag].contains(adjustId)) continue;
    item.m_extendData[tag].add(adjustId);
    // Any cached row might carry this tag, so all lists of the type are dropped and built again on
    // request. An id already filed under the tag changes no list and leaves the cache alone.
    item.m_needCheckIDListCache.clear();
  }
}

List<int> SkillAdjustData::GetExtendAdjustIDList(const SkillAdjustTypeItem& item, const std::string& tagStr) {
  List<int> ids;
  for (const int tag : TagStrToList(tagStr)) {
    // Searching instead of indexing leaves the map unchanged for unknown tags. The ids come in the
    // order of the row's tags, and within a tag in the order they were added.
    if (const auto tagged = item.m_extendData.find(tag); tagged != item.m_extendData.end())
      ids.insert(ids.end(), tagged->second.begin(), tagged->second.end());
  }
  return ids;
}

}  // namespace brelm
