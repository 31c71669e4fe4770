#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/ProcessState.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "ui/events/TrackedTouches.h"

namespace engine {
class Animator;
}  // namespace engine

namespace brelm {

class UIEventData;

enum class CDragRotateType { Player, Monster, Weapon };

/// Lets the model of a view answer to the finger; it sits on the view's widget. A drag turns a player about his axis
/// and a weapon about two; a click plays one of a list of animations; two fingers or the wheel zoom a weapon.
///
/// Each set-up takes the place of the one before.
class CDragRotate : public Component {
 public:
  static constexpr char CONST_UISTAND[] = "idle";

  CDragRotate();
  ~CDragRotate() override;

  /// Without a node to turn its own object is turned. The callback hears of every click.
  void Init(const Ptr<Transform>& trans, const Ptr<Transform>& rotationTrans, const Delegate<void()>& initCallback);
  void InitPlayerModel(const Ptr<Transform>& trans, const Ptr<Transform>& rotationTrans,
                       const std::string& modelPathStr, const List<std::string>& animList,
                       const Delegate<void()>& callBack, const MaybeText& exterDefaultAniName);
  /// A monster is not turned.
  void InitMonsterModel(const Ptr<Transform>& trans, const Ptr<Camera>& camera, int monsterID);
  /// Throws KeyMissing when it is to zoom and the row of show models gives no bounds.
  void InitWeaponModel(const Ptr<Transform>& trans, const Ptr<Transform>& rotationTrans,
                       const Ptr<Transform>& dragBoxRoot, bool isScale, const Ptr<Transform>& scaleTrans,
                       bool needDouble, const Ptr<Transform>& scaleSecondTrans, int weaponId, int viewId);
  /// Lets go of the model: the finger does nothing until the next set-up.
  void Release();

  void AddRandomAnim(const std::string& name);
  void PlayDefaultAnim(const std::string& modelStr);
  /// The first of the list only when forced or alone, and of the others never the same twice running. A new one begins
  /// only from "idle", or at the end of the animation that the model came with.
  void RandomAnim(bool force);
  /// Degrees beyond 180 as negative ones.
  static float CheckAngle(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }
  void OnTouchPress(const Ptr<SceneObject>& box, bool pressed);

  void onLateFrame() override;
  void onDisable() override;

  /// It plays along, if a template names one.
  Ptr<Animator> m_weaponAnimator;
  /// Pixels for a degree of a player, degrees for a pixel of a weapon.
  float m_rotationSpeed = 2;
  std::string defaultAniName;

 private:
  struct State {
    std::string m_lastModelStr;
  };
  static State& Shared() { return processState<State>(); }

  /// A holder that is zoomed, and the bounds of its scale.
  struct Zoomed {
    void Apply(float ratio) const;

    Ptr<Transform> holder;
    float min = 1, max = 1;
  };

  void ReadZoomBounds(int weaponId, int viewId, bool needDouble);
  void OnDrag(const Ptr<SceneObject>&, const Vector2& delta, const Ptr<UIEventData>&);
  void OnClick(const Ptr<SceneObject>&, const Ptr<UIEventData>&);
  void TurnWeapon(const Vector2& delta) const;
  int ChooseAnim(bool force) const;
  void Zoom(float ratio) const;

  CDragRotateType m_dragType = CDragRotateType::Player;
  Ptr<Transform> m_currentTrans, m_rotationTrans;
  Vector3 m_originalRotate;
  Delegate<void()> m_clickCallback;

  Ptr<Animator> m_animator, m_shadowAnimator;
  List<std::string> m_randomAninLs;
  int m_lastRandomIndex = -1;
  /// No click has played anything yet; the last one is less than half a second ago.
  bool m_stop = true, m_clickProtect = false;

  float m_verticalMin = 0, m_verticalMax = 0;
  bool m_isScale = false;
  float m_scaleSpeed = 0.25f;
  Ptr<Transform> m_dragBoxRoot;
  Zoomed m_first, m_second;
  TrackedTouches m_touches;
};

}  // namespace brelm
