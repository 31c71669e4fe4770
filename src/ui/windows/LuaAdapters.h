#pragma once
#include "ui/windows/BrWindow.h"
#include "ui/windows/LuaViewScript.h"

namespace brelm {

/// Hands what a view or window goes through on to its script. Clicks are the script's alone: it closes itself.
template <class Base>
class LuaAdapter : public Base {
 public:
  const Ptr<ScriptTable>& m_scriptEnv() const { return m_script.m_scriptEnv; }
  void SetScriptEnv(const Ptr<ScriptTable>& table) { m_script.m_scriptEnv = table; }
  /// Its window asks this for every click while it is shown.
  bool CanClickFunc() const { return m_script.CanClick(); }

  using Widget = const Ptr<SceneObject>&;
  using Data = const Ptr<UIEventData>&;
  void HandleWidgetClick(Widget gb, Data data) override { m_script.Click(gb, data); }
  void HandleWidgetPressed(Widget gb, Data data) override { m_script.Press(true, gb, data); }
  void HandleWidgetReleased(Widget gb, Data data) override { m_script.Press(false, gb, data); }
  void HandleWidgetHOver(Widget gb, Data data) override { m_script.Hover(true, gb, data); }
  void HandleWidgetHOverOut(Widget gb, Data data) override { m_script.Hover(false, gb, data); }

 protected:
  void PrepareCreate() override;
  void OnCreate() override { m_script.Bridge("OnCreate"); }
  void InitView(const Ptr<Object>& parameters) override;
  void OnDisableView() override;

  LuaViewScript m_script;
};
extern template class LuaAdapter<BaseUIViewComponent>;
extern template class LuaAdapter<BrWindow>;

/// A view of a window that has no class of its own name.
class LuaViewAdapter : public LuaAdapter<BaseUIViewComponent> {
 public:
  /// Shows another view of the same window.
  void BrWindow_EnableNewView(const std::string& viewName);
  void Release() override;
  /// A change of scenes may take it from a window that stays.
  void onDestroy() override;

 protected:
  void Close(bool bImmediate, const ViewCallback& callBack) override;
};

/// A window that has no class of its own name.
class LuaWindowAdapter : public LuaAdapter<BrWindow> {
 public:
  void OnFocuse() override { m_script.Call("OnFocuse"); }
  void Release() override;
  void onDisable() override { m_script.Bridge("OnDisable"); }
  void onApplicationQuit() override { m_excuteDisableViewFunc = true; }
  void onDestroy() override;

 protected:
  void OnCreate() override;
  void InitView(const Ptr<Object>& parameters) override;
  void OnDisableView() override;

 private:
  void AddNewViewByTable();

  /// The script has heard of the end of its last showing.
  bool m_excuteDisableViewFunc = true;
  /// The windows that its tabs open; they close with it.
  List<std::string> m_commonTabs;
};

}  // namespace brelm
