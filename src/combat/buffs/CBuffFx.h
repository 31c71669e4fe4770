#pragma once
#include <string>

#include "combat/buffs/BuffKinds.h"
#include "math/VInt.h"
#include "records/Record.h"
#include "schema/enums/EEventType.h"

namespace brelm_resource {
struct ResBuff;
struct ResBuffFx;
}  // namespace brelm_resource

namespace brelm {

/// An effect on the carrier of a buff, or a line between carrier and source.
struct CBuffFx {
  enum class Target { Carrier = 0, LineToSource = 1, LineFromSource = 2 };

  explicit CBuffFx(const ResBuffFx& row);
  /// Below 0: until it is removed.
  VInt LifeTime() const;

  int m_ID;
  std::string m_fxName;
  Target m_target;
  VInt m_startTime, m_endTime;
  BuffDisplayPos m_pos;
  /// Of a line: the source's bone, a comma, the carrier's.
  std::string m_boneName;
  /// 3: only where the hero is involved.
  int m_fxsign;
  /// Actors up to this shape show it only with this chance in thousandths.
  int m_limitShape, m_limitRate;
};

/// Whose buffs may raise an effect on the screen; any other number stands for everybody's.
struct CBuffUISourceFilterType {
  static constexpr int HeroOnly = 0;
};

/// An effect of a buff on the screen.
struct CBuffUIFx {
  static constexpr EEventType ms_posToEventMap[] = {EEventType::UI_Msg_ShowFeatureResFx, EEventType::UI_ShowScreenFx};

  explicit CBuffUIFx(const ResBuffFx& row);

  std::string m_fxName;
  int m_pos;
  /// See CBuffUISourceFilterType.
  int m_filter;
};

/// All that the buffs of one id show.
struct BuffFxCacheData : Object {
  explicit BuffFxCacheData(const ResBuff& row);

  List<CBuffFx> m_buffFxList;
  List<CBuffUIFx> m_buffUIFxList;
};

}  // namespace brelm
