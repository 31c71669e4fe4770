#include "engine/device/NativeBridge.h"

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/base/Threads.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

struct Installed {
  Ptr<NativePlatform> platform;
};

Ptr<NativeObject> required(Ptr<NativeObject> found, const std::string& className) {
  if (!found) throw KeyMissing(concat("there is no native class ", className));
  return found;
}

}  // namespace

Ptr<NativeObject> NativeBridge::classOf(const std::string& name) {
  const auto& platform = processState<Installed>().platform;
  return required(platform ? platform->findClass(name) : nullptr, name);
}

Ptr<NativeObject> NativeBridge::createWith(const std::string& className, std::span<const Value> arguments) {
  const auto& platform = processState<Installed>().platform;
  return required(platform ? platform->create(className, arguments) : nullptr, className);
}

void NativeBridge::sendMessage(const std::string& object, const std::string& method, const std::string& text) {
  MainThread::post([=] { SceneObject::sendMessage(object, method, text); });
}

void NativeBridge::setPlatform(const Ptr<NativePlatform>& platform) { processState<Installed>().platform = platform; }

}  // namespace engine
