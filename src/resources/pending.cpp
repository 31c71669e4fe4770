#include "resources/ResourceMgr.h"

namespace brelm {

void InstanceObject::Recycle() { pending("InstanceObject::Recycle"); }

std::string ResourceMgr::GetRessTypePath(RessType, const std::string& name) {
  pending("ResourceMgr::GetRessTypePath");
  return name;
}
std::string ResourceMgr::GetRessTypePathWithoutSuffix(RessType, const std::string& name) {
  pending("ResourceMgr::GetRessTypePathWithoutSuffix");
  return name;
}
uint32_t ResourceMgr::CreateInstanceAsync(const std::string&, const InstanceCallback&, const Ptr<Object>&,
                                          const FailCallback&, RessStorgeType, const Ptr<Transform>&) {
  pending("ResourceMgr::CreateInstanceAsync");
  return 0;
}
void ResourceMgr::DestroyInstance(const Ptr<SceneObject>&) { pending("ResourceMgr::DestroyInstance"); }

}  // namespace brelm
