#pragma once
#include <optional>

#include "engine/scene/Component.h"
#include "ui/windows/WindowTypes.h"

namespace engine {
class Tween;
class UiPanel;
}  // namespace engine

namespace brelm {

/// Beside a panel of a window: this part keeps its layer when the rest goes to that of the interface.
class DisableUILayerApply : public Component {};

/// The settings of a window or view, on the root of its template, and its tweens by the occasions on which they play.
/// Use types are those of `Tween::UseType`.
class BrelmUIAttr : public Component {
 public:
  using Tweens = List<Ptr<Tween>>;

  // ---- Set in the template
  std::string luaFilePath;
  /// It pauses the windows that it covers.
  bool isFullScreen = false;
  BrelmUIPriorityType priorityType = BrelmUIPriorityType::Prio_NormalLayer;
  BrelmUILayerType layerType = BrelmUILayerType::NormalLayer;
  BrelmUIStayType _StayStyle = BrelmUIStayType::Close;
  bool isAllwaysExists = false;
  bool bPlayOpenTween = true;
  bool needBlurEffect = false;
  bool m_isSyncLoadUI = false, m_isReleaseNow = false;
  /// Two-way lists play forward on the way in, and backward on the way out.
  Tweens openTweenerList, closeTweenerList, openCloseTweenerList;
  /// Played on request only.
  Tweens normalTweenerList;
  /// Seconds of the longest close tween that `AddTweeners` has seen.
  float closeTweenerTimer = 0;

  // ---- Filled by `AddTweeners`
  Tweens pauseTweenerList, resumeTweenerList, pauseResumeTweenerList;
  /// The normal ones by the instance id of their object.
  OrderedMap<int, Tweens> normalTweenerContainer;

  /// Sorts those that play once and by themselves into the lists of their use type.
  void AddTweeners(const Tweens& tweens);
  void CalcCloseTweenerDuration(const Ptr<Tween>& tween);
  void AddNormalTweenerHashInfo(const Ptr<SceneObject>& gb, const Ptr<Tween>& tween);
  /// Empties the lists that tweens of this use type go to.
  void ClearTweens(int useType);
  /// For opening, closing, pausing and resuming; false and empty lists for anything else.
  bool GetTweenerLists(int useType, Tweens& oneWay, Tweens& twoWay) const;

  /// Answers with the seconds until the last one is through.
  float PlayUITweenByType(int useType);
  /// Plays those that are active, play once and by themselves, and raises `longest` to their seconds.
  static void FilterTweens(const Tweens& tweens, bool forward, float& longest);
  /// From the beginning of that direction.
  static void PlayUITween(const Ptr<Tween>& tween, bool forward);
  /// The two-way lists play forward on this occasion.
  static bool IsWayIn(int useType);

  /// Notes the depths that the panels have in the template. Only the first call does.
  void CacheUIPanelDepth();
  /// Each noted panel gets its noted depth and this much more.
  void SetPanelDepth(int depth);

 private:
  List<Tweens*> ListsOf(int useType);

  std::optional<OrderedMap<Ptr<UiPanel>, int>> m_PanelDepthDic;
};

}  // namespace brelm
