/*
 * Lets a test build scene triggers by hand, set them off and count how often they fire. After
 * `enter`, a test makes a row, gives it conditions, adds it at a point and sends events. The
 * stage's `Ear` listens to the client's events and keeps them as text, and `firings` finds the
 * trigger's own execute events among them. `sweep` clears actors, triggers and notes, so that many
 * cases can share one map.
 */
#pragma once
#include "battle/Fight.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "client/MapStage.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

/// Writes down every event of the client, each as its two parameters: "3 true".
class Ear : public Object {
 public:
  void listen() {
    constexpr uint32_t kEvents = 1500;
    for (uint32_t event = 0; event < kEvents; ++event) {
      // The handler is given only the two parameters, so it captures the event's number to file
      // them under. Trimming removes the space that a missing parameter leaves: a lone 4 is kept
      // as "4".
      EventSys::AddHandler(event, weakly(this, [this, event](EventArg first, EventArg second) {
                             m_heard[static_cast<EEventType>(event)].add(trimText(shown(first) + " " + shown(second)));
                           }));
    }
  }
  List<std::string> operator[](EEventType event) const { return m_heard.valueOr(event, {}); }
  bool has(EEventType event, const std::string& parameters) const { return (*this)[event].contains(parameters); }
  void forget() { m_heard.clear(); }

 private:
  // Flags are tried before other boxes so that they appear as words. An actor becomes "#" and its
  // monster ID, for instance "#201", and an object with no better text becomes "*". Expected texts
  // must follow these forms.
  static std::string shown(EventArg parameter) {
    if (const auto flag = argFlag(parameter)) return *flag ? "true" : "false";
    if (const Box* value = argAs<Box>(parameter); value && value->content() != Box::Content::Struct)
      return value->toText();
    if (const auto* actor = argAs<BaseSceneActor>(parameter)) return concat("#", Fight::MonsterID(actor));
    return parameter ? "*" : "";
  }

  OrderedMap<EEventType, List<std::string>> m_heard;
};

/// The client on a map, with an ear and with the means to script the map.
struct BattleStage : MapStage {
  using Cue = SceneTriggerConditionType;
  using Kind = SceneTriggerExecuteType;
  static constexpr int kBell = 777;

  void enter(int mapId = kYard) {
    // Only the first call starts the client and attaches the ear. A later call just changes the
    // map and keeps what has been heard. A failed assertion leaves this method only, so the
    // calling test still goes on.
    if (state() == EGameStateType::StateNone) {
      ASSERT_TRUE(start());
      script("Account.PlayAlone()");
      ear->listen();
    }
    MapStage::enter(mapId);
  }

  static SceneTriggerComponent& triggers() { return *Fight::Map().m_triggerComponent; }
  static BattleTeamMgr& teams() { return *BattleTeamMgr::Instance(); }
  static std::string dungeonState() { return concat(Fight::State()->pass, ",", Fight::State()->batch); }

  static Ptr<TriggerCondition> when(Cue kind, List<int> numbers = {}, List<std::string> texts = {}) {
    const auto condition = make<TriggerCondition>();
    condition->type = static_cast<int>(kind);
    condition->NumParam = std::move(numbers);
    condition->StrParam = std::move(texts);
    return condition;
  }
  /// Until it is given other conditions it waits for `ring`.
  Ptr<ResSceneTrigger> row(Kind kind, List<int> numbers = {}, List<std::string> texts = {}) {
    const auto made = make<ResSceneTrigger>();
    // A fresh ID for each row, from 9001 upwards, is what lets `firings` tell the rows apart.
    made->ID = ++lastRow;
    made->type = static_cast<int>(kind);
    made->numParam = std::move(numbers);
    made->strParam = std::move(texts);
    made->condition = {when(Cue::CheckCollider, {kBell})};
    made->m_RemoveType = 1;
    return made;
  }
  /// A point that counts in every state.
  static Ptr<ReqMapItem> point(const Vector3& fromHero = {0, 0, 5}) {
    const auto made = make<ReqMapItem>();
    made->m_pointType = static_cast<int>(PointType::SceneTriggerId);
    made->m_pass = made->m_batch = -1;
    made->m_level = 1;
    made->m_position = make<ReqVector3>(hero()->GetPosition() + fromHero);
    made->m_rotation = make<ReqVector3>(0, 180, 0);
    made->m_scale = make<ReqVector3>(Vector3::one);
    return made;
  }
  static void add(const Ptr<ResSceneTrigger>& row, const Ptr<ReqMapItem>& at = nullptr) {
    triggers().AddSceneTrigger(row, at, 0);
  }
  static void ring(const BaseSceneActor* who = hero()) {
    EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(kBell), box(who->m_SerialID));
  }
  int firings(const Ptr<ResSceneTrigger>& row) const {
    // Compares the whole text, so only events that carry the ID and nothing else are counted.
    return static_cast<int>(std::ranges::count(heard(EEventType::SceneTriggerExecute), concat(row->ID)));
  }
  List<std::string> heard(EEventType event) const { return (*ear)[event]; }

  /// Without a blow, so nobody gets the credit.
  static void slay(SceneActor* actor) {
    actor->GetCreatureData()->SetCurrentHP(0);
    Fight::ForceDeath(actor);
  }
  /// No monsters, no triggers, nothing heard.
  void sweep() {
    // The triggers leave first, so that the clearing below can't set them off, and enter again on
    // the empty map. The short run lets late events arrive, and forgetting comes last so that
    // these are dropped too.
    triggers().Leave();
    // The loop walks over a copy, because destroying an actor may change the list it came from.
    for (const BaseSceneActor* npc : List(Fight::Actors().GetActorByType(ActorType::NPC)))
      Fight::Creator().Destroy(npc->m_SerialID, true);
    // A case may have changed the level state or switched the AI off, so both are set back for the
    // next one.
    Fight::SetLevel(ELevelStateType::Level_Normal);
    Fight::EnableAI(true);
    triggers().Enter();
    run(0.1);
    ear->forget();
  }

  const Ptr<Ear> ear = make<Ear>();
  int lastRow = 9000;
};

}  // namespace brelm
