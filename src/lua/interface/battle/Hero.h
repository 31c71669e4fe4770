#pragma once
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "sdk/account/CAccMgr.h"

/// Whom the functions of the interface mean when a script names nobody. Each may be none.
namespace brelm {

/// The actor that the player steers: a card, or the vehicle that it drives.
inline SceneActor* hero() { return GameActorMgr::Instance()->GetHero(); }
/// The same if it is a card.
inline CardActor* heroPlayer() { return GameActorMgr::Instance()->GetHeroPlayer(); }
inline ActorAttributeComponent* heroAttributes() { return hero() ? hero()->attributeComponent.get() : nullptr; }
inline int64_t ownRid() { return CAccMgr::Instance()->RID; }

/// Whom an argument names; `otherwise` for a function that means somebody else when a script names nobody. Nobody takes
/// the place of one who has gone.
inline SceneActor* named(const Value& who, SceneActor* otherwise) {
  return who.isNone() ? otherwise : dynamic_cast<SceneActor*>(who.objectOrNull());
}

inline SceneActor* sceneActorOf(int64_t serialID) {
  return dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetActorByID(serialID));
}

}  // namespace brelm
