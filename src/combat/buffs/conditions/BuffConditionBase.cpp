#include "combat/buffs/conditions/BuffConditionBase.h"

#include <algorithm>
#include <string>

#include "actors/SceneActor.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "math/VInt.h"
#include "schema/tables/buffs.h"

namespace brelm {

BuffConditionBase::BuffConditionBase(const Buff& buff)
    : m_buff(buff),
      m_type(TriggerBuffType{Buff::ConditionTypeOf(buff.Row())}),
      m_defaultStackCount(std::max(0, ParseInt(8))) {}

void BuffConditionBase::Init() {
  m_targetActor = m_buff.m_targetActor;
  m_buffStackCount = 1;
}

int BuffConditionBase::ParameterCount() const { return m_buff.Row().condition[0]->value.count(); }

std::string BuffConditionBase::Text(int number) const {
  return number <= ParameterCount() ? m_buff.Row().condition[0]->value[number - 1] : std::string();
}

int BuffConditionBase::ParseInt(int number, int absent) const {
  int value = number <= ParameterCount() ? 0 : absent;
  parseNumber(Text(number), value);
  return value;
}

VInt BuffConditionBase::ParseFloat(int number) const {
  float value = 0;
  parseNumber(Text(number), value);
  return VInt(value);
}

List<int> BuffConditionBase::ParseIntList(int number) const {
  return Text(number).empty() ? List<int>() : NumbersOf(Text(number));
}

List<int> BuffConditionBase::AllInts() const {
  List<int> values;
  for (int number = 1; number <= ParameterCount(); ++number) values.add(ParseInt(number));
  return values;
}

int BuffConditionBase::Required(int number, bool isStrict) {
  int value = 0;
  if (!parseNumber(Text(number), value) && (isStrict || number > ParameterCount())) {
    Log::error(concat("The condition of buff ", m_buff.m_id, " needs a number as its parameter ", number));
    m_isUsable = false;
  }
  return value;
}

SceneActor& BuffConditionBase::Target() const {
  if (!m_targetActor) throw NullReference("The carrier of a buff has gone");
  return *m_targetActor;
}

bool BuffConditionBase::IsInState(int stateType) const { return Fighter::IsInState(m_targetActor, stateType); }

template <class Event>
void ListeningCondition<Event>::Init() {
  BuffConditionBase::Init();
  m_hasNoticed = false;
  Target().template RegisterComponentEvent<Event>(bind(this, &ListeningCondition::OnEvent));
}

template <class Event>
void ListeningCondition<Event>::Release() {
  if (m_targetActor) Target().template UnRegisterComponentEvent<Event>(bind(this, &ListeningCondition::OnEvent));
  BuffConditionBase::Release();
}

template <class Event>
void ListeningCondition<Event>::OnEvent(const Event& event) {
  if (Matches(event) && !m_buff.CheckIsInterval()) m_hasNoticed = true;
}

template class ListeningCondition<BuffTriggerEvent>;
template class ListeningCondition<ActorGetBuffTriggerEvent>;

}  // namespace brelm
