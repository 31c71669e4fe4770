#include "core/tools/BrUtil.h"

#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Shader.h"

namespace brelm {

Ptr<Shader> BrUtil::FindShader(const std::string& shadername) {
  const auto& hook = Shared().m_getShaderCb;
  return hook ? hook(shadername) : FindByName(shadername);
}
Ptr<Shader> BrUtil::FindByName(const std::string& shadername) { return Shader::find(shadername); }

std::string BrUtil::LinkString(const List<Ptr<Object>>& objs) {
  if (const auto& hook = Shared().m_linkStringCb) return hook(objs);
  std::string text;
  for (const Ptr<Object>& object : objs) text += toText(object);
  return text;
}

Ray BrUtil::ScreenPointToRay(const Ptr<Camera>& cam, const Vector3& point) {
  const DeviceFacts& device = DeviceFacts::current();
  return cam->viewportRay(
      {point.x / static_cast<float>(device.screenWidth), point.y / static_cast<float>(device.screenHeight)});
}

}  // namespace brelm
