#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

/// One row that stands for a whole sequence of triggers, each waiting for what the one before brings about.
class TriggerStreamTrigger : public BaseSceneTrigger {
 protected:
  struct Step {
    int kind, delay;
    List<int> numbers;
    List<std::string> texts;
    Ptr<SceneTriggerConditionConfig> condition;
  };

  /// Steps that wait for nothing run at once.
  bool Execute() override;
  /// The steps have at least as many parameters as the row; those that are not given are 0 or empty.
  void SetSteps(const List<Step>& steps);

 private:
  List<Ptr<SceneTriggerConfig>> m_listTriggers;
};

/// The way into a dungeon: the battle waits while the camera shows its gate opening. The last step is a trigger of the
/// same kind, which lets the battle begin. Texts: the gate's state, its child and its tag.
class DungeonEntranceStream : public TriggerStreamTrigger {
 protected:
  static constexpr int kLastStep = -999;

  bool Prepare() override;
  bool Execute() override;
  /// Up to the step that moves the camera to the gate.
  virtual List<Step> Approach() const = 0;
  /// What opens the gate.
  virtual Ptr<SceneTriggerConditionConfig> Cue() const = 0;
  virtual List<int> CameraReturn() const { return {-1}; }
};

/// Numbers: the collider before the gate, the plot that plays there, and the one whose end opens it.
class EnterDungeonTrigger : public DungeonEntranceStream {
  List<Step> Approach() const override;
  Ptr<SceneTriggerConditionConfig> Cue() const override;
};

/// Number: the talk that opens the gate.
class EnterDungeonByTalkTrigger : public DungeonEntranceStream {
  bool Execute() override;
  List<Step> Approach() const override;
  Ptr<SceneTriggerConditionConfig> Cue() const override;
  List<int> CameraReturn() const override { return {-1, 1}; }
};

}  // namespace brelm
