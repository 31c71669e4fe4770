#include "ai/BehaviorUpdateManager.h"
#include "combat/summons/SummonItemManager.h"

namespace brelm {

BehaviorUpdateManager::BehaviorUpdateManager() = default;
BehaviorUpdateManager::~BehaviorUpdateManager() = default;
void BehaviorUpdateManager::Init() { pending("BehaviorUpdateManager::Init"); }
void BehaviorUpdateManager::OnRelease() { pending("BehaviorUpdateManager::OnRelease"); }
void BehaviorUpdateManager::LeaveScene() { pending("BehaviorUpdateManager::LeaveScene"); }
SummonItemManager::SummonItemManager() = default;
SummonItemManager::~SummonItemManager() = default;
void SummonItemManager::Init() {}
void SummonItemManager::Release() {}
void SummonItemManager::Update() {}
void SummonItemManager::Clear(bool) { pending("SummonItemManager::Clear"); }

}  // namespace brelm
