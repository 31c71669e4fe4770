#pragma once
#include "sdk/QVSDKMgr.h"

namespace brelm {

/// The SDK of the publisher abroad.
class OverSeaSDKMgr {
 public:
  /// Of the payment that is under way, or none.
  static const PayCallBackDelegate& GetPayCallBack() { return Shared().payCallBack; }
  static void SetPayCallBack(const PayCallBackDelegate& callBack) { Shared().payCallBack = callBack; }

 private:
  struct State {
    PayCallBackDelegate payCallBack;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
