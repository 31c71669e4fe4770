/*
 * Gives tests of the AI a monster whose agent is ready, and lets them swap its tree for a small
 * one written in YAML. A test calls spawnReady, changes what it likes while the tree stands still,
 * and then either enables the AI or calls give, which does so itself.
 */
#pragma once
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/agent/BrBehaviorTree.h"
#include "client/MapStage.h"
#include "engine/data/Yaml.h"
#include "engine/trees/TreeRuntime.h"
#include "engine/trees/TreeTemplate.h"

namespace brelm {

/// The yard, with monsters that have begun to think.
struct AiStage : MapStage {
  static BrBehaviorTree* agentOf(const SceneActor* actor) { return actor->behaviorComponent->AIAgent(); }
  static float distance(const SceneActor* one, const SceneActor* other) {
    return VInt3::Distance(one->GetLogicPosition(), other->GetLogicPosition()).scalar();
  }
  // Sets both the shown and the logical place. distance reads the logical one, so moving only the
  // other would not count.
  static void put(SceneActor* actor, const Vector3& place) {
    actor->SetPosition(place);
    actor->SetLogicPosition(VInt3(place), false);
  }
  static void makeTough(SceneActor* actor) {
    actor->GetCreatureData()->SetMaxHP(1000000);
    actor->GetCreatureData()->SetCurrentHP(1000000);
  }

  /// It has its agent, and its tree stands still until `SetAIEnable`.
  SceneActor* spawnReady(int monsterId, const Vector3& fromHero) {
    SceneActor* monster = spawn(monsterId, fromHero);
    if (!runUntil([&] { return agentOf(monster); })) throw InvalidOperation("the monster has got no agent");
    return monster;
  }

  /// In the place of the monster's own tree.
  void give(SceneActor* monster, const std::string& root) {
    // A new key for each tree, from 9001 up, so that one given earlier is not taken instead.
    const int key = ++lastKey;
    TreeRuntime& runtime = TreeRuntime::get();
    runtime.preload(TreeTemplate::read(parseYaml("tree: test\nroot: " + root, "test")), key, false);
    BrBehaviorTree& agent = *agentOf(monster);
    // The old tree is stopped while the agent still has its old key. The new key goes to both
    // agent and component before the behaviour starts again.
    runtime.disable(agent);
    agent.treeKey = monster->behaviorComponent->AINumber = key;
    monster->behaviorComponent->OnStartBehavior();
    monster->SetAIEnable(true);
  }

  int lastKey = 9000;
};

}  // namespace brelm
