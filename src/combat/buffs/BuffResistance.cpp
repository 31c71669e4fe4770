#include <array>
#include <string>

#include "actors/SceneActor.h"
#include "actors/data/CreatureData.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/text/TextData.h"
#include "math/VInt.h"
#include "ui/hud/DamagePopupMgr.h"

namespace brelm {

// How an actor shortens, or shrugs off, the buffs that would control it.
namespace {

struct ResistanceClass {
  ResistanceClass(int index)
      : buffTypes(NumbersIn(TextData::GetText(11014000 + index))),
        refusal(TextData::GetText(11014010 + index)),
        shortestTime(ConstantsData::GetThousandthsVInt(2008120 + index)) {}

  static List<int> NumbersIn(const std::string& text) {
    List<int> numbers;
    for (const std::string& part : splitText(text, ";")) {
      if (int number = 0; parseNumber(part, number)) numbers.add(number);
    }
    return numbers;
  }

  List<int> buffTypes;
  std::string refusal;
  VInt shortestTime;
};

const ResistanceClass& resistanceClassOf(BuffKangXingType type) {
  struct Classes {
    std::array<ResistanceClass, 3> all{0, 1, 2};
  };
  return processState<Classes>().all.at(static_cast<size_t>(type) - 1);
}

}  // namespace

BuffKangXingType ActorBuffComponent::GetBuffKangXingTypeByBuff(const List<int>& buffTypes) {
  using enum BuffKangXingType;
  for (const BuffKangXingType type : {BEF_ElectricRes, BEF_VertigoRes, BEF_Disability}) {
    if (SharesAny(buffTypes, resistanceClassOf(type).buffTypes)) return type;
  }
  return BEF_None;
}

VInt ActorBuffComponent::GetBuffKangXingValueByEnumType(BuffKangXingType type) const {
  CreatureData* data = GetOwner()->GetCreatureData().get();
  if (!data) return VInt::One;
  const auto share = [](VInt resistance, VInt reduction) {
    return VInt::Clamp01(VInt::One - resistance * Constants::VALUE_RATIO_VINT - reduction);
  };
  if (type == BuffKangXingType::BEF_Disability)
    return share(data->m_vnStrDisabilityRes(), data->m_vnStrDisabilityReduce());
  if (type == BuffKangXingType::BEF_VertigoRes) return share(data->m_vnVertigoRes(), data->m_vnVertigoReduce());
  if (type == BuffKangXingType::BEF_ElectricRes) return share(data->m_vnElectricRes(), data->m_vnElectricReduce());
  return VInt::One;
}

VInt ActorBuffComponent::GetLastTimeByTime(VInt time, BuffKangXingType type) {
  if (type == BuffKangXingType::BEF_None || time < VInt::zero) return time;
  const ResistanceClass& resisted = resistanceClassOf(type);
  time *= GetBuffKangXingValueByEnumType(type);
  m_isCanBuffEffect = time > resisted.shortestTime;
  return time;
}

void ActorBuffComponent::TellResistance(BuffKangXingType type) const {
  const std::string& refusal = resistanceClassOf(type).refusal;
  if (!refusal.empty() && Fighter::WantsPopups(GetOwner()) &&
      DamagePopupMgr::Instance()->CheckDamagePopupEnable(GetOwner()))
    FightRecords::PopUp(GetOwner(), FightRecords::TextPopup(refusal));
}

}  // namespace brelm
