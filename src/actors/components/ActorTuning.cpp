#include "actors/components/ActorTuning.h"

#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "engine/math/Trigonometry.h"

namespace brelm {
namespace {

VInt tunedUnits(auto id) { return VInt(ConstantsData::GetValue(id)); }
VInt tunedCosine(float radians) {
  return VInt(static_cast<float>(sinCosOfDegrees(radians / static_cast<double>(kDegreesToRadians)).cos));
}

}  // namespace

ActorTuning::ActorTuning()
    : m_initBlockBeatBackSpeed(ConstantsData::GetThousandthsVInt(2003908)),
      m_initBlockRangeCosin(tunedCosine(ConstantsData::GetValue(2003907) * kDegreesToRadians)),
      m_initBlockRecoverRatio(tunedUnits(2008015)),
      m_nRecoveryTime(ConstantsData::GetThousandthsVInt(2003909)),
      m_minAntiSkillNeedBlock(ConstantsData::GetIntValue(2003917)),
      m_nAntiBlockValue(ConstantsData::GetIntValue(2003911)),
      m_nBlockMoveValue(ConstantsData::GetThousandthsVInt(2003912)),
      // With four decimals a degree is 0.0175: the angle comes out a little wide.
      MoveStateJudgeVal(tunedCosine((tunedUnits(2003904) * VInt(kDegreesToRadians)).scalar())),
      m_floatingDamageReduce(ConstantsData::GetThousandthsVInt(70006) - VInt::One),
      m_positionDamageAdd(ConstantsData::GetThousandthsVInt(70008) - VInt::One),
      m_floatingDamageIdx(ConstantsData::GetIntValue(70007)),
      m_positionDamageIdx(ConstantsData::GetIntValue(70009)),
      m_initWalkSpeedAdd(tunedUnits(2000033)),
      m_initWalkAnimSpeed(tunedUnits(2000034)),
      m_initSprintSpeedAdd(tunedUnits(2000155)),
      m_normalSpeedUpTime(ConstantsData::GetThousandthsVInt(2000018)),
      m_windSpeedAdd(ConstantsData::GetThousandthsVInt(2015000)),
      stepVolume(ConstantsData::GetValue(EnumConstants::Voice_StepVolume)),
      jumpTurnSpeed(tunedUnits(EnumConstants::Actor_LookSpeed)),
      climbSpeed(ConstantsData::GetValue(2000159)),
      roll{.m_rollMoveSpeed = ConstantsData::GetThousandthsVInt(2008152),
           .m_rollDuration = ConstantsData::GetThousandthsVInt(2008151),
           .m_rollLoopMoveSpeed = ConstantsData::GetThousandthsVInt(2008155),
           .m_upMoveSpeed = ConstantsData::GetThousandthsVInt(2008153),
           .m_gravity = ConstantsData::GetThousandthsVInt(2008154),
           .m_addBuffID = ConstantsData::GetIntValue(2008156),
           .m_addBuffDuration = ConstantsData::GetThousandthsVInt(2008157),
           .m_rollEndDuration = ConstantsData::GetThousandthsVInt(2008159)},
      dizzyMoveSpeed(ConstantsData::GetThousandthsVInt(2008162)),
      dizzyMoveTime(ConstantsData::GetThousandthsVInt(2008161) / dizzyMoveSpeed),
      FLOAT_DOWN_TIME(ConstantsData::GetThousandthsVInt(2008070)) {}

}  // namespace brelm
