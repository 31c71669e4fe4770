#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/scene/Component.h"

namespace brelm {

class ImpostorData;
class ImpostorDrawCall;

/// Draws far actors as pictures: all that share a sheet with one mesh.
class ImpostorSys : public TCoreSystem<ImpostorSys>, public ILateUpdateable, public IResetable {
 public:
  /// Without its row, shader or sheet it stays undrawn.
  void AddImpostor(const Ptr<ImpostorData>& item);
  void UpdateImpostor(const Ptr<ImpostorData>& item);
  void RemoveImpostor(const Ptr<ImpostorData>& item);
  Ptr<ImpostorDrawCall> FindDrawCall(int impostorId, bool create);
  /// How far pictures are seen, in squared view radii. Later draw calls begin with the default.
  void SetViewCutDisCof(float coefficient);
  void RevertViewCutDisCof();
  void Clear();

  void Init() override {}
  void LateUpdate() override;
  void Reset() override { Clear(); }
  void Release() override { Clear(); }

 private:
  /// Without those that went with their scene.
  const List<Ptr<ImpostorDrawCall>>& DrawCalls();

  List<Ptr<ImpostorDrawCall>> m_drawCallList;
};

/// Changes how far pictures are seen for as long as it is enabled.
class ImpostorSetterMono : public Component {
 public:
  void onEnable() override;
  void onDisable() override;

  float m_disCutCof = 0;
};

}  // namespace brelm
