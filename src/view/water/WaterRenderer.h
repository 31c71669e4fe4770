#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class PropertyId;
class Texture;
}  // namespace engine

namespace brelm {

class WaterDepthRender;
class WaterReflection;

/// Gives a water surface its reflection and its depth whenever a camera is about to draw it. Both are dear, so how they
/// are made is one setting for all water: the quality level configures it, and power saving and the water's triggers
/// override it for a while.
class WaterRenderer : public Component {
 public:
  enum class ReflectMethod { cubemap = 0, realtimeMirror = 1 };
  enum class RenderDepthMethod { none = 0, customCamera = 1, targetDepthBuffer = 2 };
  /// Of the object that carries a scene's water.
  static constexpr char PlaneTag[] = "WaterPlane";

  struct State {
    /// What the passes follow.
    ReflectMethod CurReflectMethod = ReflectMethod::cubemap;
    RenderDepthMethod CurRenderDepthMethod = RenderDepthMethod::none;
    /// What was configured; see the setters.
    ReflectMethod _reflectMethod = ReflectMethod::cubemap;
    RenderDepthMethod _renderDepthMethod = RenderDepthMethod::none;
  };
  static State& Shared();
  // Configuring a method also makes it the current one.
  static ReflectMethod reflectMethod() { return Shared()._reflectMethod; }
  static void SetReflectMethod(ReflectMethod method);
  static RenderDepthMethod renderDepthMethod() { return Shared()._renderDepthMethod; }
  /// A device that cannot read its target's depth gets a camera for it.
  static void SetRenderDepthMethod(RenderDepthMethod method);

  /// On with the configured methods, or off with the cheapest.
  void SetRootActive(bool active);
  const List<Ptr<Material>>& Materials() const { return m_materials; }
  // On all of them, for the passes.
  void SetKeyword(const char* keyword, bool enabled) const;
  void SetTexture(PropertyId id, const Ptr<Texture>& texture) const;

  void onWake() override;
  void onDisable() override;
  void onWillBeDrawn(const Ptr<Camera>& camera) override;

  /// It works only while the hero is in one of its triggers.
  bool handleByTrigger = true;
  int reflecTexSize = 256;
  float reflectClipPlaneOffset = 0.07f;
  uint32_t reflectLayers = 0xffffffff;
  /// Those of the renderer unless set.
  List<Ptr<Material>> m_materials;

 private:
  bool m_bInited = false;
  Ptr<WaterReflection> m_reflectRender;
  Ptr<WaterDepthRender> m_depthRender;
};

}  // namespace brelm
