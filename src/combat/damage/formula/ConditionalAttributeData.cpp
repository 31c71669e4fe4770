/*
 * Keeps an actor's damage corrections as a list, along with a counted mask of types for each side.
 * Add takes the way of checking and the side from ConditionalAttributeHelper, and the id that it
 * returns is the handle for SetValue and RemoveValue. List and masks have to change together, or a
 * mask would promise items that are not there.
 */
#include "combat/damage/formula/ConditionalAttributeData.h"

#include <algorithm>
#include <utility>

#include "combat/damage/formula/ConditionalAttributeHelper.h"
#include "math/VInt.h"

namespace brelm {
namespace {

// Kept outside the data, so Clear does not restart the count and an old id cannot meet a newer
// item.
struct ConditionalInstanceIds {
  int ms_curInstID = 0;
};

}  // namespace

int ConditionalAttributeData::AddValue(ConditionalAttributeType type, int64_t param, int correctIdx, VInt value) {
  return Add({.m_type = type,
              .m_value = value,
              .m_conditionParam = param,
              .m_conditionParamList = {},
              .m_correctIdx = correctIdx});
}

// Types that are checked by Contains read only this list; the other overload leaves it empty.
int ConditionalAttributeData::AddValue(ConditionalAttributeType type, const List<int>& params, int correctIdx,
                                       VInt value) {
  return Add({.m_type = type, .m_value = value, .m_conditionParamList = params, .m_correctIdx = correctIdx});
}

int ConditionalAttributeData::Add(ConditionalAttributeItem item) {
  const int id = item.m_instanceID = ++processState<ConditionalInstanceIds>().ms_curInstID;
  item.m_checkType = ConditionalAttributeHelper::GetCheckType(item.m_type);
  if (item.m_checkType == ConditionalAttributeCheckType::None || item.m_correctIdx < 0 || item.m_correctIdx >= kSlots) {
    Log::error(concat("A damage correction of type ", item.m_type, " in slot ", item.m_correctIdx, " is ignored"));
    return id;
  }
  // The side must be known before MaskOf, which chooses the mask by it.
  item.m_atkerAttrib = ConditionalAttributeHelper::GetIsAttackerAttrib(item.m_type);
  MaskOf(item).AddFlag(static_cast<int>(item.m_type));
  m_itemList.add(std::move(item));
  return id;
}

void ConditionalAttributeData::RemoveValue(int instanceID) {
  const auto found = std::ranges::find(m_itemList, instanceID, &ConditionalAttributeItem::m_instanceID);
  if (found == m_itemList.end()) return;
  // The flag goes first, because erasing makes the iterator invalid.
  MaskOf(*found).RemoveFlag(static_cast<int>(found->m_type));
  m_itemList.erase(found);
}

void ConditionalAttributeData::RemoveValue(const List<int>& instanceIDs) {
  for (const int id : instanceIDs) RemoveValue(id);
}

// The type stays, so the masks need no change, even for a value of zero.
void ConditionalAttributeData::SetValue(int instanceID, VInt value) {
  const auto found = std::ranges::find(m_itemList, instanceID, &ConditionalAttributeItem::m_instanceID);
  if (found != m_itemList.end()) found->m_value = value;
}

}  // namespace brelm
