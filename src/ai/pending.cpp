#include "ai/BehaviorUpdateManager.h"

namespace brelm {

void BehaviorUpdateManager::Init() { pending("BehaviorUpdateManager::Init"); }
void BehaviorUpdateManager::OnRelease() { pending("BehaviorUpdateManager::OnRelease"); }
void BehaviorUpdateManager::LeaveScene() { pending("BehaviorUpdateManager::LeaveScene"); }

}  // namespace brelm
