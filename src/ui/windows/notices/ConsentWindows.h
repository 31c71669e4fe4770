#pragma once
#include "ui/windows/BrWindow.h"

namespace brelm_resource {
struct ResPrivate;
}

namespace brelm {

/// Asks for the player's consent; without it the game quits. It is opened with what is to happen afterwards: a function
/// of a script, or a boxed `Delegate<void()>`.
class ConsentWindow : public BrWindow {
 public:
  void HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) override;
  void Release() override;

 protected:
  void InitView(const Ptr<Object>& parameters) override;
  virtual void SetCurWindowInfo() = 0;
  virtual bool IsRefusal(const std::string& button) const = 0;
  /// The window has closed.
  virtual void OnClickBtnOk(const Delegate<void()>& action) = 0;

 private:
  Delegate<void()> m_action;
};

/// The first of the two: the user agreement. The second follows until it has been accepted once.
class UserProtocolPrivacyUIWindow : public ConsentWindow {
 protected:
  void SetCurWindowInfo() override;
  bool IsRefusal(const std::string& button) const override { return button == "btn_close" || button == "btn_Refuse"; }
  void OnClickBtnOk(const Delegate<void()>& action) override;
};

/// What the game uses of this kind of device, and why.
class UserAgreementPrivacyProtectionUIWindow : public ConsentWindow {
 protected:
  void SetCurWindowInfo() override;
  bool IsRefusal(const std::string& button) const override { return button == "Close"; }
  void OnClickBtnOk(const Delegate<void()>& action) override;

 private:
  static List<Ptr<brelm_resource::ResPrivate>> GetPrivateData();
  void SetPrivateInfo(const Node& grid);
  void InitItemCall(const Node& trans, const brelm_resource::ResPrivate& row);
};

}  // namespace brelm
