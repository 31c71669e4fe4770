#pragma once
#include <unordered_map>

#include "core/systems/TSingleton.h"
#include "math/VInt.h"

namespace brelm {

class CDamageInfoData;
class CSkillCommonData;

/// Remembers what skills and damage records read from the tables again and again.
class CSkillHelper : public TSingleton<CSkillHelper> {
 public:
  /// None, and an error in the log, for a skill that the table lacks.
  Ptr<CSkillCommonData> GetCSkillCommonData(int skillID);
  /// None, and an error in the log, for a damage that the table lacks.
  Ptr<CDamageInfoData> GetCDamageInfoData(int damageID);
  /// The factor on the damage of that type of skill at that level; 1 where the table is silent.
  VInt GetSkillRate(int skillType, int level);
  /// The factor on the damage of one skill of one card; 1 where the table is silent.
  VInt GetSkillRateCorret(int cardID, int skillNumber);

  void Clear();
  void Dispose() override;

 private:
  std::unordered_map<int64_t, VInt> m_skillRateDic, m_skillRateCorretDic;
  std::unordered_map<int, Ptr<CDamageInfoData>> m_damageInfoDataDic;
  std::unordered_map<int, Ptr<CSkillCommonData>> m_cSkillCommonDataDic;
};

}  // namespace brelm
