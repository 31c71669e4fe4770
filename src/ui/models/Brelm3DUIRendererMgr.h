#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class ScriptTable;
class Transform;
}  // namespace engine

namespace brelm {

/// The renderers that show models in windows, by the widget that each draws into.
class Brelm3DUIRendererMgr : public TCoreSystem<Brelm3DUIRendererMgr> {
 public:
  void ClearUIBgRender1(const Ptr<Transform>& texture);
  void SetUIRenderBackground(const Ptr<Transform>& texture, const Ptr<ScriptTable>& extraParams);
  void SetWeaponUIRenderBackground(const Ptr<Transform>& texture, const Ptr<ScriptTable>& extraParams);
  void ChangeUISuperWeaponShow(const Ptr<Transform>& texture, bool showSuperWeapon);
  void Init() override;
};

}  // namespace brelm
