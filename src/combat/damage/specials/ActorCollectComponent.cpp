/*
 * Keeps a list of the cards that touch the owner, each with the time it has stood still.
 * HandleCollideActors brings the list up to date with each new set of touching actors, and
 * UpdateLogic counts the time and picks the winner. ReportHero turns the hero's part into
 * interface events, while ShowCollectable and Update handle the look of the object. Without a
 * table row nothing is counted, reported or shown.
 */
#include "combat/damage/specials/ActorCollectComponent.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/CollectionData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "combat/damage/Fighter.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepObjRefreshManager.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/MapKind.h"
#include "schema/tables/items.h"

namespace brelm {
namespace {

/// The row's `canCollectEffect`.
enum class CollectLook { Marker = 1, RimLight = 2 };

// Null both for an owner that is no CollectionActor and for one without collection data. Row
// relies on this, and the other methods ask Row before they use the result.
const CollectionData* collectionOf(SceneActor* owner) {
  const auto* collection = dynamic_cast<CollectionActor*>(owner);
  return collection ? collection->m_collection.get() : nullptr;
}

}  // namespace

Ptr<ResCollectionItem> ActorCollectComponent::Row() {
  return collectionOf(GetOwner()) ? collectionOf(GetOwner())->m_collectionTable : nullptr;
}

void ActorCollectComponent::Initialize() { m_collectingActors.clear(); }
// The flags drop without an event. A hero who still stands there counts as a change at the next
// ReportHero and is announced again.
void ActorCollectComponent::OnActorInSight() { m_heroCollecting = m_showBreath = false; }
void ActorCollectComponent::OnActorOutSight() { m_heroCollecting = m_showBreath = false; }

void ActorCollectComponent::HandleCollideActors(const List<SceneActor*>& actors) {
  // The old list is taken out whole. Cards met again move back with the time they had, new ones
  // start at zero, and what is still in `gone` after the loop has left.
  List<ActorCollectData> gone = std::exchange(m_collectingActors, {});
  const bool wasTouched = !gone.empty();
  for (SceneActor* actor : actors) {
    CardActor* card = Fighter::AsCard(actor);
    if (!card) continue;
    const auto known =
        std::ranges::find_if(gone, [card](const ActorCollectData& one) { return one.m_sceneActor.get() == card; });
    if (known != gone.end()) {
      m_collectingActors.add(*known);
      gone.erase(known);
    } else {
      m_collectingActors.add({card, VInt::zero});
      LockStep::Log(GetOwner()->m_uniqueID, " ActorStartCollect collectActor:", card->m_uniqueID);
    }
  }
  for (const ActorCollectData& left : gone) {
    if (left.m_sceneActor)
      LockStep::Log(GetOwner()->m_uniqueID, " ActorStopCollect collectActor:", left.m_sceneActor->m_uniqueID);
    // The interface hears of the hero's leaving at once, not at the next logic tick.
    if (Fighter::IsHero(left.m_sceneActor)) ReportHero(false, VInt::zero);
  }
  // The look changes only when touching as a whole begins or ends. From no card to one it is
  // switched on, from one to none it is switched off; a second card that comes or goes changes
  // nothing.
  if (wasTouched == m_collectingActors.empty()) ShowCollectable(!wasTouched);
}

void ActorCollectComponent::UpdateLogic(VInt deltaTime) {
  if (!Row()) return;
  const VInt need = Row()->collectingTime;
  // Outside a race the time is never added to, because the sum below stands behind this flag. The
  // hero is then reported with a time of zero.
  const bool isRace = LockStep::IsOn() && !CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE);
  std::optional<VInt> heroTime;
  for (int i = 0; i < m_collectingActors.count(); ++i) {
    CardActor* card = m_collectingActors[i].m_sceneActor;
    if (!card || !card->moveComponent) continue;
    // A step costs all the time gathered: with a need of 3, a card that moves after 2 starts again
    // at 0. Where no time is needed, movement does not matter and the first card in line wins at
    // once.
    if (need > VInt::zero && !card->moveComponent->PositionComponent->IsStopMoveLogic()) {
      // Who moves goes to the end of the line; the one that moves up waits for the next tick.
      m_collectingActors.removeAt(i);
      m_collectingActors.add({card, VInt::zero});
      continue;
    }
    VInt& time = m_collectingActors[i].m_collectTime;
    // The sum is written back into the list through the reference. If two cards would be ready in
    // the same tick, the one earlier in the list wins, since the loop ends here.
    if (isRace && (time += deltaTime) >= need) {
      m_showBreath = false;
      // First: the success is the end of this actor.
      ReportHero(false, VInt::zero);
      return LockStepManager::Instance()->m_objRefresh->OnPvpCollectSuccess(card,
                                                                            static_cast<int>(GetOwner()->m_SerialID));
    }
    if (Fighter::IsHero(card)) heroTime = time;
  }
  // Runs every tick, so that the slider follows the time. A hero who is absent or has just moved
  // is reported as not collecting.
  ReportHero(heroTime.has_value(), heroTime.value_or(VInt::zero));
}

void ActorCollectComponent::ReportHero(bool isCollecting, VInt time) {
  if (!Row()) return;
  const VInt need = Row()->collectingTime;
  // Stores the new state and compares it with the old one in one step. The two collection events
  // go out only on a change, the slider value on every call while the hero collects.
  const bool hasChanged = std::exchange(m_heroCollecting, isCollecting) != isCollecting;
  if (const int place = collectionOf(GetOwner())->m_pos; hasChanged) {
    EventSys::AddEventNow(EEventType::CollectionPos, GetOwner());
    EventSys::AddEventNow(EEventType::HeroHitCollection, box(isCollecting), box(place));
  }
  if (!LockStep::IsOn()) return;
  if (isCollecting) {
    // The slider takes a share from 0 to 1: a time of 1 with a need of 4 gives 0.25.
    EventSys::AddEventNow(EEventType::UI_Msg_UpdatePvpCollectSlider, box(true),
                          box(VInt::Clamp01(time / need).scalar()));
  } else if (hasChanged) {
    EventSys::AddEventNow(EEventType::UI_Msg_UpdatePvpCollectSlider, box(false), box(0));
  }
}

void ActorCollectComponent::ShowCollectable(bool show) {
  const ActorDisplayComponent* view = GetOwner()->viewComponent.get();
  if (!view || !Row()) return;
  // Any value other than the two named looks falls through both branches and shows nothing.
  const CollectLook look{Row()->canCollectEffect};
  if (look == CollectLook::RimLight) {
    m_showBreath = show;
    // Each breath begins at its faint end, whatever phase the last one stopped in.
    m_showBreathTime = 0;
    view->m_shaderComponent->EnableRimlight(show);
  } else if (const Ptr<Transform> marker =
                 look == CollectLook::Marker ? view->m_mainModelComponent->GetTrans("select") : nullptr) {
    marker->object()->setActive(show);
  }
}

void ActorCollectComponent::Update(float deltaTime) {
  constexpr float kBreathsPerSecond = 1.3f;
  if (!m_showBreath || !GetOwner()->viewComponent) return;
  m_showBreathTime += deltaTime * kBreathsPerSecond;
  // A wave that rises and falls in straight lines: a time of 0 gives 0, 0.5 gives 0.5, 1 gives 1
  // and 2 gives 0 again. At 0.5 the rim light gets 0.425 and 0.415, halfway between its two ends.
  const float depth = 1 - std::abs(std::fmod(m_showBreathTime, 2.f) - 1);
  GetOwner()->viewComponent->m_shaderComponent->SetRimlightParam(std::lerp(0.4f, 0.45f, depth),
                                                                 std::lerp(0.6f, 0.23f, depth));
}

}  // namespace brelm
