#include "combat/damage/specials/SpecialAttrFactory.h"

#include <map>
#include <typeindex>
#include <utility>

#include "actors/data/MonsterTypeEnum.h"
#include "combat/damage/specials/BaseSpecialAttr.h"
#include "combat/damage/specials/DropAttribute.h"
#include "combat/damage/specials/ThingAttributes.h"
#include "combat/damage/specials/TroopAttributes.h"
#include "core/pools/ObjectPool.h"
#include "schema/map/map_file.h"
#include "schema/tables/shared_records.h"

namespace brelm {
namespace {

class SpecialAttrPools {
 public:
  SpecialAttrPools() {
    Add<RewardBoxAttribute>(5);
    Add<StoneAttribute>(50);
    Add<HingeDoorAttribute>(5);
    Add<CavalryAttribute>(20);
    Add<DropAttribute>(20);
    Add<AddMemberEliteAttribute>(5);
  }

  ObjectPool<BaseSpecialAttr>& Of(const std::type_info& type) { return m_specialAttrPoolDic.at(type); }

 private:
  template <class T>
  void Add(int size) {
    constexpr int kExpansionLimit = 50000;
    m_specialAttrPoolDic.try_emplace(typeid(T), size, kExpansionLimit,
                                     []() -> Ptr<BaseSpecialAttr> { return make<T>(); });
  }

  std::map<std::type_index, ObjectPool<BaseSpecialAttr>> m_specialAttrPoolDic;
};

}  // namespace

Ptr<BaseSpecialAttr> SpecialAttrFactory::CreateAttr(MonsterTypeEnum type, const Ptr<ReqMapItem>& mapItem) {
  static constexpr std::pair<MonsterTypeEnum, const std::type_info*> kClasses[] = {
      {MonsterTypeEnum::RewardBox, &typeid(RewardBoxAttribute)},
      {MonsterTypeEnum::Stone, &typeid(StoneAttribute)},
      {MonsterTypeEnum::Door, &typeid(StoneAttribute)},
      {MonsterTypeEnum::TriggerDamage, &typeid(StoneAttribute)},
      {MonsterTypeEnum::HingeDoor, &typeid(HingeDoorAttribute)},
      {MonsterTypeEnum::Cavalry, &typeid(CavalryAttribute)},
      {MonsterTypeEnum::Drop, &typeid(DropAttribute)},
  };
  for (const auto& [one, attribute] : kClasses) {
    if (one == type) return processState<SpecialAttrPools>().Of(*attribute).Fetch();
  }
  return mapItem && mapItem->IsAddMemElite
             ? processState<SpecialAttrPools>().Of(typeid(AddMemberEliteAttribute)).Fetch()
             : nullptr;
}

void SpecialAttrFactory::StoreSpecialAttr(const Ptr<BaseSpecialAttr>& attr) {
  if (const BaseSpecialAttr* stored = attr.get()) processState<SpecialAttrPools>().Of(typeid(*stored)).Store(attr);
}

}  // namespace brelm
