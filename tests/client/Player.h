#pragma once
#include "client/MapStage.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "core/events/EventSys.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/input/ThirdInputMgr.h"

namespace brelm {

/// Keeps the parameters of an event, each time that it is raised.
class Heard : public Object {
 public:
  static Ptr<Heard> of(EEventType event) {
    const auto heard = make<Heard>();
    EventSys::AddHandler(event, weakly(heard, &Heard::note));
    return heard;
  }
  List<Ptr<Object>> first, second;

 private:
  void note(const Ptr<Object>& one, const Ptr<Object>& other) { first.add(one), second.add(other); }
};

/// Somebody at the keyboard, in the yard.
struct Player : MapStage {
  void sitDown(int mapId = kYard) {
    enter(mapId);
    ThirdInputMgr::Instance()->SwitchInput(THIRD_INPUT_TYPE::KEYWORD);
    run(0.5);
  }

  /// The skill that the hero is in, or 0.
  static int playing() {
    const Ptr<CCombo> combo = SkillState::ComboOf(hero());
    return combo ? combo->m_skillID : 0;
  }
  bool rest() {
    return runUntil([] { return playing() == 0; }, 6);
  }

  static Camera& camera() { return *FollowCamera::Shared().m_Camera; }
  /// It is where the follow camera puts it, and no shot has it.
  static bool isCameraHome() {
    const Transform& place = *camera().transform();
    return place.parent() == FollowCamera::Shared().m_currentTrans && place.localPosition() == Vector3::zero;
  }
  /// From head to foot.
  static bool seesHero() {
    return std::ranges::all_of(std::array{0.1f, 1.7f}, [](float height) {
      const Vector3 seen = camera().worldToViewport(hero()->GetPosition() + Vector3::up * height);
      return seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
    });
  }
};

}  // namespace brelm
