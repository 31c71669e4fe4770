#pragma once
#include <string>

#include "Ground.h"
#include "engine/math/Bounds.h"
#include "engine/render/surfaces/PixelFormat.h"

namespace engine {
class Camera;
class Renderer;
class SceneObject;
class Shader;
class Texture;
class Transform;
}  // namespace engine

namespace brelm {

/// What rendering, tables and effects ask of the game without knowing it. The window manager puts the answers in when
/// it is created; until then, and where it puts none, each question has a plain answer.
struct M2Util {
  static M2Util& Shared() { return processState<M2Util>(); }

  /// By name alone, unless the game knows more shaders.
  static Ptr<Shader> FindShader(const std::string& shadername);
  static Ptr<Shader> FindByName(const std::string& shadername);
  static bool IsHeroInCombineSkill();
  static bool IsInLoginState();
  static Ptr<Transform> GetFollowCamera();
  /// The text of a JSON configuration file. Throws for a file that is missing or damaged.
  static std::string GetJsonStrByFileName(const std::string& name);

  /// The format of what post effects draw into.
  static PixelFormat GetLutFormat();
  /// In megabytes.
  static int SystemMemorySize();
  /// Less than 2500 megabytes, or, if asked for, a developer's editor.
  static bool IsLowMemoryDevice(bool includeEditor);
  static bool IsMemoryNotEnough();

  Delegate<Ptr<Shader>(const std::string& shadername)> m_getShaderCb = &FindByName;
  /// Gives the renderers in the camera's view within the distance; the static ones only when asked for.
  Delegate<void(const Ptr<Camera>& cullingCamera, List<Ptr<Renderer>>& staticObjects,
                List<Ptr<Renderer>>& dynamicObjects, float distance, bool cullStaticObjects)>
      m_cullingWithCameraCb;
  Delegate<bool(const Bounds& box, const Vector3& start, const Vector3& end, const Vector3& startToEnd,
                const Vector3& oneOverStartToEnd)>
      m_lineBoxIntersectionCb;
  Delegate<bool()> m_isHeroInCombineSkillCb, m_isInLoginStateCb;
  Delegate<std::string(const std::string& name)> m_getJsonStrByFileName;
  Delegate<Ptr<Texture>(const std::string& path)> m_loadTextureCb;
  Delegate<bool()> IsMemoryNotEnoughFunc;
  Delegate<Ptr<Transform>()> GetFollowCameraFunc;
  /// The effect that lies at a path, for effects inside widgets.
  Delegate<Ptr<SceneObject>(const std::string& path)> m_getEffectObjectCb;
  /// Post effects use half floats even where the device has something shorter.
  bool SUseFP16Hdr = false;
};

}  // namespace brelm
