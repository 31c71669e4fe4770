#pragma once
#include "Ground.h"
#include "actors/data/MonsterTypeEnum.h"

namespace brelm {

class BaseSpecialAttr;
struct ReqMapItem;

/// The special attribute of each type of monster, from a pool for each class.
class SpecialAttrFactory {
 public:
  /// None for most monsters.
  static Ptr<BaseSpecialAttr> CreateAttr(MonsterTypeEnum type, const Ptr<ReqMapItem>& mapItem);
  static void StoreSpecialAttr(const Ptr<BaseSpecialAttr>& attr);
};

}  // namespace brelm
