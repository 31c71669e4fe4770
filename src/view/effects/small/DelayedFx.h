#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace brelm {

/// A child of an effect, and the seconds after which it is shown.
struct DelayFxStruct {
  Ptr<Transform> trans;
  float delayTime = 0;
};

/// Times parts of an effect, anew each time that the effect is switched on: the listed children, or without a list
/// (`isNew` false) the first child alone. The effect's controller sets speed and pause.
class DelayedFx : public Component {
 public:
  /// Skips the shortest delay, once for each use of the effect.
  void SetIgnoreDelayTime();

  /// Of the first child.
  float delayShowTime = 0;
  List<DelayFxStruct> delayFxList;
  bool isNew = false;
  float m_speed = 1;
  bool isPause = false;

 protected:
  /// When a listed child is due, in `passTime`.
  virtual float DueTime(const DelayFxStruct& part) const { return part.delayTime; }

  Ptr<Transform> FirstChild() const;
  void SetListActive(bool active) const;
  void ShowWhatIsDue();
  void TakeIgnoreDelayTime();
  /// Lets the frame pass; tells whether the first child's time has come.
  bool Advance();

  /// The timing runs.
  bool isDelayShow = false;
  Ptr<Transform> trans;
  float passTime = 0;

 private:
  float ignoreDelayTime = 0;
};

/// Parts that are hidden at first, and come after their delays.
class BrelmDelayShowFx : public DelayedFx {
 public:
  /// One that is listed already keeps its delay.
  void AddDelayTrans(const Ptr<Transform>& child, float delay);
  void SetActive(const Ptr<Transform>& child, bool active) const;

  // ---- For tools that turn a first child into a list

  Ptr<Transform> GetCurOldDelayTrans() const { return FirstChild(); }
  float GetOldDelayTime() const { return delayShowTime; }
  void InitOldCfgs() {}

  void onWake() override;
  void onEnable() override;
  void onFrame() override;
};

/// The first child goes after its delay; listed ones come after theirs. The timing begins a frame late.
class BrelmDelayDeathFx : public DelayedFx {
 public:
  /// Ends the timing with all listed children shown, or hidden.
  void SetFxActive(bool active);

  void onWake() override;
  void onEnable() override;
  void onFrame() override;

 private:
  /// The speed counts twice: effects are authored for that.
  float DueTime(const DelayFxStruct& part) const override { return part.delayTime / m_speed; }
  void Prepare();
  Routine WaitForFxInit();
};

}  // namespace brelm
