#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace engine {
class Material;
class UiPanel;
}  // namespace engine

namespace brelm {

// Components that change a value of their own renderer's materials in every frame.

/// Dissolves over and over.
class BrelmDissolveController : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  float m_fDestruktionSpeed = 0.1f;

 private:
  Ptr<Material> m_Mat;
  float m_fTime = 0;
};

/// Holds the materials at a place in the order of drawing, counted from that of the panel above it.
class BrelmRenderQueueController : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  /// Outside panels -1 is the shader's own.
  int m_rendererQueue = -1;
  /// What was applied last.
  int m_lastQueue = 0;

 private:
  List<Ptr<Material>> m_materials;
  Ptr<UiPanel> m_panel;
};

/// Plays a sheet of pictures by the clock, and rests at the end of each row.
class BrelmSpriteAnimator : public Component {
 public:
  void onStart() override;
  void onEnable() override { waitForPlay = hasPlayOnce = false; }
  void onFrame() override;

  /// Pictures a second.
  float scrollSpeed = 0;
  int countX = 1, countY = 1;
  /// Seconds of rest.
  int invertalTime = 0;

 private:
  Routine DelayForInvertalTime();

  Ptr<Material> m_material;
  bool waitForPlay = false, hasPlayOnce = false;
};

/// Scrolls the textures of one of the renderer's materials.
class UVScroller : public Component {
 public:
  int targetMaterialSlot = 0;
  /// Of the main texture, and of the cut-out.
  float speedX = 0.5f, speedY = 0, speedX2 = 0.5f, speedY2 = 0;
  Vector2 _MainTexVector, _CutoutVector;

 protected:
  /// Takes the material at the slot, or none.
  void TakeMaterial(bool shared);
  bool HasSlotChanged() const { return targetMaterialSlot != _priTargetMaterialSlot; }

  Ptr<Material> _materia;

 private:
  int _priTargetMaterialSlot = 0;
};

/// The main texture, on devices of the shared material: all who use that scroll together, and no copy is made.
class BrelmUVController : public UVScroller {
 public:
  void onWake() override;
  void onEnable() override;
  void onDisable() override;
  void onFrame() override;
};

/// Main texture and cut-out of the renderer's own material.
class BrelmBadUVController : public UVScroller {
 public:
  void onWake() override { TakeMaterial(/*shared=*/false); }
  void onFrame() override;
};

/// Lets the shared material glow in changing colours, in another rhythm at each use.
class ColorAnimation : public Component {
 public:
  void onEnable() override;
  void onFrame() override;

  /// The present colour.
  float X = 0, Y = 0, Z = 0;
  /// How fast the phase runs, and the phase.
  float _ColorSpeed = 6, ColorSpeed = 0;
  Vector3 RandomRangeXYZ;
  float Intensity = 8;
};

}  // namespace brelm
