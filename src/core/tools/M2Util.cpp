/*
 * Passes questions on to hooks in one shared object and falls back to a plain answer where a hook
 * is empty, so that callers can ask before anything is installed. Shaders and JSON texts have
 * fallbacks that do real work, while formats and memory are asked of the device.
 */
#include "core/tools/M2Util.h"

#include "core/files/JsonMgr.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

// An empty hook gives the type's default: false for bool, null for a Ptr.
template <class R>
R answer(const Delegate<R()>& hook) {
  return hook ? hook() : R();
}

}  // namespace

Ptr<Shader> M2Util::FindShader(const std::string& shadername) {
  const auto& hook = Shared().m_getShaderCb;
  return hook ? hook(shadername) : FindByName(shadername);
}
// Goes straight to the engine and not through the hook, so a hook may call it without coming back
// to itself.
Ptr<Shader> M2Util::FindByName(const std::string& shadername) { return Shader::find(shadername); }

bool M2Util::IsHeroInCombineSkill() { return answer(Shared().m_isHeroInCombineSkillCb); }
bool M2Util::IsInLoginState() { return answer(Shared().m_isInLoginStateCb); }
bool M2Util::IsMemoryNotEnough() { return answer(Shared().IsMemoryNotEnoughFunc); }
Ptr<Transform> M2Util::GetFollowCamera() { return answer(Shared().GetFollowCameraFunc); }
std::string M2Util::GetJsonStrByFileName(const std::string& name) {
  // The tables' rules are read before there is a window manager.
  const auto& hook = Shared().m_getJsonStrByFileName;
  return hook ? hook(name) : JsonMgr::GetJsonStrByFileName(name);
}

PixelFormat M2Util::GetLutFormat() {
  const GraphicsDevice& device = GraphicsDevice::current();
  // The packed format takes half the memory of RgbaHalf but has no alpha. Rgba32 remains when the
  // device supports neither choice.
  if (!Shared().SUseFP16Hdr && device.supports(PixelFormat::R11G11B10Float)) return PixelFormat::R11G11B10Float;
  return device.supports(PixelFormat::RgbaHalf) ? PixelFormat::RgbaHalf : PixelFormat::Rgba32;
}

int M2Util::SystemMemorySize() { return DeviceFacts::current().systemMemory; }
bool M2Util::IsLowMemoryDevice(bool includeEditor) {
  // Exactly 2500 is not low. The editor counts as low whatever its memory, if asked for.
  return (includeEditor && DeviceFacts::current().platform == Platform::WindowsEditor) || SystemMemorySize() < 2500;
}

}  // namespace brelm
