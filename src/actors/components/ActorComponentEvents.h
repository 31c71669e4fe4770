#pragma once
#include "actors/components/IActorComponentEvent.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"

namespace brelm_resource {
struct ResSkillSlowFrameEffect;
}

namespace brelm {

class CCombo;
class CDamageInfo;
class SceneActor;

// The payloads that actors' components exchange. `Default` of the small ones is a fresh value. That of the frequent
// ones is one shared instance, of which only some fields are reset: fill it and pass it on at once.

/// A payload whose `Default` is a value of its own.
template <class T>
struct ValueComponentEvent : IActorComponentEvent {
  static T Default() { return {}; }
};

/// A payload whose `Default` is the shared instance, after its `Reset`.
template <class T>
struct SharedComponentEvent : IActorComponentEvent {
  static T& Default() {
    T& shared = processState<T>();
    shared.Reset();
    return shared;
  }
  void Reset() {}
};

// ---- Light and materials

struct HighLightEvent : SharedComponentEvent<HighLightEvent> {
  enum class HighLightEventCauseType { None, Buff, Attack };
  /// The bits of `m_target`.
  static constexpr int Body = 1, Weapon = 2;

  void Reset() {
    m_target = 0;
    m_type = 1;
    m_priority = 0;
  }

  int m_target = 0;
  /// The kind of highlight.
  int m_type = 0;
  float m_time = 0;
  int m_priority = 0;
  LifePtr<SceneActor> m_attacker;
  int m_hitType = -1;
  HighLightEventCauseType m_causeType = HighLightEventCauseType::None;
  int m_causeBuffId = 0;
};

struct RemoveHighLightEvent : IActorComponentEvent {
  enum class RemoveHighLightCauseType { None, Buff, Attack };
};

struct CustomMaterialEvent : SharedComponentEvent<CustomMaterialEvent> {
  float m_time = 0;
  Color m_color;
  float m_scale = 0, m_power = 0;
  int m_priority = 0, m_causeBuffId = 0;
};

// ---- Effects

enum class FxType { Normal, DyingFx, WeaknessFX };

/// Lets the sender of an effect withdraw it while it is still loading.
class AddFxEventInfo : public Object {
 public:
  AddFxEventInfo() = default;
  AddFxEventInfo(std::string keyword, Ptr<brelm_resource::ResSkillSlowFrameEffect> effect)
      : m_keyword(std::move(keyword)), m_effect(std::move(effect)) {}

  bool m_released = false;
  std::string m_keyword;
  Ptr<brelm_resource::ResSkillSlowFrameEffect> m_effect;
};

/// Asks for a named effect on an actor.
struct AddFxEvent : IActorComponentEvent {
  bool isControl = false, isFollow = false, lockSpeed = false;
  FxType fxType = FxType::Normal;
  float speed = 0, lifeTime = 0;
  Vector3 position, offsetPos, localEuler;
  std::string fxName, parentName, keyWord;
  Delegate<void()> cb;
  LifePtr<SceneActor> attacker;
  Ptr<CDamageInfo> damageInfo;
  Ptr<AddFxEventInfo> info;
  int64_t rid = 0;
  bool setGray = false;
};

struct AddHitFxEvent : SharedComponentEvent<AddHitFxEvent> {
  void Reset() { *this = {}; }

  bool m_forceAdd = false;
  Vector3 m_attackerPos;
  std::string m_name;
  Ptr<CDamageInfo> m_dmgInfo;
};

// ---- Riding

struct ActorRideMountEvent : SharedComponentEvent<ActorRideMountEvent> {
  void Reset() {
    m_change = false;
    m_mountID = 0;
    m_skillID = -1;
    m_playEffect = true;
  }

  int m_mountID = 0;
  List<int> m_geneList;
  bool m_change = false;
  int m_skillID = -1;
  bool m_playEffect = true;
  int m_suitId = 0;
};

// ---- On the bus

struct NPCSelectedEvent : ValueComponentEvent<NPCSelectedEvent> {
  bool m_Selected = false;
};

struct ActorClickEvent : ValueComponentEvent<ActorClickEvent> {};

struct ActorEnterComboEvent : ValueComponentEvent<ActorEnterComboEvent> {
  Ptr<CCombo> m_combo;
};

struct ActorShieldBrokenEvent : ValueComponentEvent<ActorShieldBrokenEvent> {
  int m_shieldID = 0;
};

}  // namespace brelm
