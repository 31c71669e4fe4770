#include "actors/CCard.h"
#include "actors/GameActorMgr.h"
#include "actors/MonsterWeaponRule.h"
#include "actors/SceneActor.h"
#include "actors/presentation/ActorLodController.h"
#include "engine/script/ScriptTable.h"

namespace brelm {

void ActorLodController::UpdateIsEnableCSM() { pending("ActorLodController::UpdateIsEnableCSM"); }

CCard::CCard(const Ptr<ScriptTable>&) { pending("CCard::CCard"); }

void GameActorMgr::Init() { pending("GameActorMgr::Init"); }
void GameActorMgr::ClearAll(bool) { pending("GameActorMgr::ClearAll"); }
void GameActorMgr::EnableAI(bool) { pending("GameActorMgr::EnableAI"); }
Ptr<BaseSceneActor> GameActorMgr::GetActorByGameObject(const Ptr<SceneObject>&) {
  pending("GameActorMgr::GetActorByGameObject");
  return nullptr;
}

void MonsterWeaponRule::ClearContorllerNameCache() { pending("MonsterWeaponRule::ClearContorllerNameCache"); }

Vector3 BaseSceneActor::GetPosition(bool) const {
  pending("BaseSceneActor::GetPosition");
  return {};
}

}  // namespace brelm
