#pragma once
#include "Ground.h"

namespace brelm {

/// Hears whether a payment went through.
using PayCallBackDelegate = Delegate<void(bool success)>;

/// The SDK of the QV channel.
class QVSDKMgr {
 public:
  static bool m_bInitSucess() { return Current().isInitialised; }
  static void SetInitSucess(bool success) {
    Current().isInitialised = success;
    Log::plain(concat(" _bInitSucess=", success));
  }
  /// Of the payment that is under way, or none.
  static const PayCallBackDelegate& GetPayCallBack() { return Current().payCallBack; }
  static void SetPayCallBack(const PayCallBackDelegate& callBack) { Current().payCallBack = callBack; }

 private:
  struct State {
    bool isInitialised = false;
    PayCallBackDelegate payCallBack;
  };
  static State& Current() { return processState<State>(); }
};

}  // namespace brelm
