#pragma once
#include "Ground.h"

namespace brelm {

/// Hears whether a payment went through.
using PayCallBackDelegate = Delegate<void(bool success)>;

/// The SDK of the QV channel.
class QVSDKMgr {
 public:
  static bool m_bInitSucess() { return Shared().isInitialised; }
  static void SetInitSucess(bool success) {
    Shared().isInitialised = success;
    Log::plain(concat(" _bInitSucess=", success));
  }
  /// Of the payment that is under way, or none.
  static const PayCallBackDelegate& GetPayCallBack() { return Shared().payCallBack; }
  static void SetPayCallBack(const PayCallBackDelegate& callBack) { Shared().payCallBack = callBack; }

 private:
  struct State {
    bool isInitialised = false;
    PayCallBackDelegate payCallBack;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
