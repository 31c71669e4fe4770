#pragma once
#include <string>

#include "Ground.h"
#include "engine/math/Ray.h"

namespace engine {
class Camera;
class Shader;
}  // namespace engine

namespace brelm {

/// What the widgets ask of the game without knowing it. The window manager puts the answers in when it is created.
struct BrUtil {
  static BrUtil& Shared() { return processState<BrUtil>(); }

  /// By name alone, unless the game knows more shaders.
  static Ptr<Shader> FindShader(const std::string& shadername);
  static Ptr<Shader> FindByName(const std::string& shadername);
  /// The texts of the objects, one behind the other; an absent object is no text.
  static std::string LinkString(const List<Ptr<Object>>& objs);
  /// The point is in pixels of the screen, whatever part of it the camera fills.
  static Ray ScreenPointToRay(const Ptr<Camera>& cam, const Vector3& point);

  Delegate<Ptr<Shader>(const std::string& shadername)> m_getShaderCb = &FindByName;
  Delegate<std::string(const List<Ptr<Object>>& objs)> m_linkStringCb;
};

}  // namespace brelm
