#pragma once
#include "sdk/QVSDKMgr.h"

namespace brelm {

/// The SDK of the publisher abroad.
class OverSeaSDKMgr {
 public:
  /// Of the payment that is under way, or none.
  static const PayCallBackDelegate& GetPayCallBack() { return Current().payCallBack; }
  static void SetPayCallBack(const PayCallBackDelegate& callBack) { Current().payCallBack = callBack; }

 private:
  struct State {
    PayCallBackDelegate payCallBack;
  };
  static State& Current() { return processState<State>(); }
};

}  // namespace brelm
