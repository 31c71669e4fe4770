#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
class ScriptTable;
}  // namespace engine

namespace brelm {

class BaseUIViewComponent;
class UIEventData;

/// The script of one window or view: a table of its own, which looks into the module "Window.<path>" for whatever it
/// lacks, and holds the view as `csobj`.
///
/// A step for which the module has no function is passed over, and so are all steps without a table. An error in a
/// script is logged and ends here: the view goes on opening or closing.
class LuaViewScript {
 public:
  std::string m_luaFileName;
  Ptr<ScriptTable> m_scriptEnv;

  /// Builds the table, and has its `Update` and `UpdatePerSecond` known to the scripts' frame.
  void InitLuaFile(const std::string& filename, BaseUIViewComponent& view);

  /// Calls the function itself, or through the bridge of the scripts' game manager.
  void Call(const char* function) const;
  void Bridge(const char* function) const;

  void InitView(int state, const Ptr<Object>& parameters) const;
  void EnableUpdates() const;
  void OnDisableView() const;
  void RemoveUpdates();

  /// What "CanButtonClick" says; true without it.
  bool CanClick() const;
  void Click(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) const;
  void Press(bool pressed, const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) const;
  void Hover(bool hovered, const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) const;

 private:
  using Notice = void (*)(const Ptr<ScriptTable>& view);
  bool Has(const char* function) const;
  void TellUpdates(Notice perFrame, Notice perSecond) const;

  bool m_hasUpdate = false, m_hasUpdatePerSecond = false, m_hasClick = false;
};

}  // namespace brelm
