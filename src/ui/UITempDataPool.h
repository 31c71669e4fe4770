#pragma once
#include "Ground.h"

namespace brelm {

enum class EnumUITempData { ETD_FightInfo = 101, ETD_ChatInfo = 102, ETD_CardStateID = 103, ETD_PlotTalkID = 116 };

/// Where something is left for a window that is about to open.
class UITempDataPool {
 public:
  static void InsetData(EnumUITempData key, const Ptr<Object>& data) { Shared().m_tempDataDic[key] = data; }
  static Ptr<Object> GetData(EnumUITempData key) { return Shared().m_tempDataDic.valueOr(key, nullptr); }

 private:
  static UITempDataPool& Shared() { return processState<UITempDataPool>(); }

  OrderedMap<EnumUITempData, Ptr<Object>> m_tempDataDic;
};

}  // namespace brelm
