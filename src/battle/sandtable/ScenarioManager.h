#pragma once
#include <array>
#include <optional>

#include "battle/sandtable/EScenarioStateType.h"
#include "battle/sandtable/MaterialFade.h"
#include "core/systems/TCoreSystem.h"

namespace engine {
class Camera;
class Transform;
}  // namespace engine

namespace brelm {

class AnimationContext;
class ScenarioCamera;
class ScenarioCardModel;
class ScenarioFlagManager;
class ScenarioStateBase;
struct ScenarioHexagonInfo;
struct ScenarioLastPlayLevelInfo;

/// The sand table of the story: a model of one country, cut into hexagons that are its levels, with the heroes of the
/// three countries before it. It lies hidden in a scene beside the main city, and has a camera of its own.
///
/// The event `Scenario_EnterOrExit` shows and hides it. The scripts say what is on it, and lead from view to view
/// together with the camera (ScenarioStateBase).
class ScenarioManager : public TCoreSystem<ScenarioManager>, public IUpdateable {
 public:
  using Cells = List<Ptr<ScenarioHexagonInfo>>;
  /// What `Scenario_FlagAnim` tells.
  static constexpr int kFlagOpened = 1, kCellsRevealed = 2;

  // ---- The scene
  static std::string SceneName();
  static bool IsOwnScene(const Ptr<Object>& sceneName);
  void HideSceneMainRootChildren();

  // ---- A visit. An object that the scene lacks is logged, and all stays as it was.
  void OnEnter(int defalutCountry);
  void OnExit();
  bool IsInScenario() const { return m_bEnter; }
  /// Whose table it is; -1 for the player's own.
  int64_t GetVisitePlayerID() const { return m_visitePlayerID; }
  const Cells& GetHexagonInfoList(int /*nCountryID*/) const { return m_curHexagonInfoList; }

  // ---- Views. While the table is hidden there is none, and none is entered.
  EScenarioStateType GetCurStateID() const;
  /// With `fromEmptyType` the view is entered as the first of a visit, also when it is the present one.
  void ChangeState(EScenarioStateType type, bool fromEmptyType);
  void EnterViewMap() { ChangeState(EScenarioStateType::MapForward, false); }
  /// One step back. False when the only one left is that out of the table.
  bool ReturnWindow();
  void MoveToCenter(int x, int y, bool isUIClick);
  /// The player has seen that another country is open: he goes back to the heroes, or on with this map.
  void UnlockCountryResult(bool bBack);
  /// Chooses the country if the player may, and tells him otherwise.
  bool ClickCardModel(int country);

  // ---- For the views
  /// The camera plays the clip, and the country's hero that of the view.
  void PlayAnimator(const std::string& animName, const Delegate<void()>& callback, float speed, float process,
                    float fade, float callBackProcess);
  void SetCloudToColorAlpha(bool show, bool bRightNow);
  void SetFogAlpha(bool show, bool bRightNow) { m_fog.Start(show ? 1 : 0, bRightNow); }

  /// The camera hangs either on what its clips move or on what the fingers move.
  void HangCameraOnClips() const;
  void HangCameraOnDrag() const;
  Ptr<ScenarioCamera> DragCamera() const;
  /// Seconds for which a visit that begins above the map shows it whole.
  static float MapViewDelay();

  // ---- On the cells
  void ShowFlag(int x, int y, bool bUnlock, int country, bool bShowUnlock, bool showAttackFX);
  void ShowShield(int x, int y);
  void HideShield(int x, int y);
  void UpdateFlagAlpha(float alpha);
  void UpdateGridAlpha(float alpha);
  void SelectCellFXActive(bool bActive, int x, int y) { SetFXActive(m_selectCellFX, bActive, x, y); }
  void AdjacentCellFXActive(bool bActive, int x, int y, int index) {
    SetFXActive(m_adjacentCellFX.at(index), bActive, x, y);
  }

  // ---- After a level, what it has unlocked looks locked until it is revealed, cell by cell
  /// The cell is the one that was played.
  void StartShowUnlockFX(int x, int y);
  /// The flag that was to begin it has gone: all at once.
  void SkipUnlockFX();

  void Init() override;
  void Update() override;
  void Release() override;

  /// -1 before the first visit.
  int nSelectCountry = -1;
  Ptr<ScenarioLastPlayLevelInfo> LastPlayLevelInfo;
  Ptr<Camera> mCamera;
  Ptr<Transform> mCameraAnimatorRoot, mCarmerDragRoot;
  /// Cells are placed from here.
  Ptr<Transform> mMeshcollider;

 private:
  // Entering
  Ptr<Transform> FindSceneObjects();
  void SetCameraAnimatorByCountry(int country);
  void InitCamera();
  void InitFX();
  EScenarioStateType PrepareFirstView(EScenarioStateType wanted);
  void HoldBackUnlocked();
  void OnRenderSetting();
  void After(float seconds, const Delegate<void()>& action);

  // Countries and their heroes
  /// Those of another player, or the own ones.
  void ReadCells(std::optional<int64_t> player);
  void ShowCountry(int country, std::optional<int64_t> player = std::nullopt);
  void ChangeCountry(const Ptr<Object>& country, bool isForce);
  void VisitePlayer(const Ptr<Object>& player, const Ptr<Object>& country);
  void SwitchCountry(int country, std::optional<int64_t> player = std::nullopt);
  bool InitModel();
  void ReleaseCardModel();

  // Reveals
  void CheckShowUnlockFX();
  static void Reveal(ScenarioHexagonInfo& cell);
  void EndUnlockFX();
  static void SetFXActive(const Ptr<Transform>& ts, bool bActive, int x, int y);

  bool m_bEnter = false;
  int64_t m_visitePlayerID = -1;
  Cells m_curHexagonInfoList;
  /// They end with the visit.
  List<int> m_timers;

  List<Ptr<ScenarioStateBase>> m_stateList;
  Ptr<ScenarioStateBase> m_curState;
  /// Back to the heroes as soon as the view has its camera.
  bool m_wantsMapBack = false;
  Ptr<AnimationContext> m_animationText;
  float m_cameraFov = 36;

  Ptr<Transform> mModelRoot, mFXRoot, m_hexgonMeshRoot;
  /// There from their first use until the scene goes.
  std::optional<List<Ptr<ScenarioCardModel>>> m_cardModelArray;
  bool m_bInitModel = false;
  Ptr<ScenarioFlagManager> m_flagManager;

  Ptr<Transform> m_selectCellFX, m_unlockCellFX;
  std::array<Ptr<Transform>, 6> m_adjacentCellFX;
  /// The cells that wait, in their order; and the one that was played, while it is shown as not passed.
  Cells m_unLockCellList;
  Ptr<ScenarioHexagonInfo> m_playedCell;
  bool m_showUnlockFx = false;
  float m_unlockFxTime = 0;

  /// The table has no fog of its own: it changes the city's for the visit.
  Delegate<void()> m_restoreFog;
  Color m_cloudColor;
  MaterialFade<Color> m_cloud{"_TintColor"};
  /// No material of the table is bound to it, so its fades change nothing.
  MaterialFade<float> m_fog{"_MistIndensity"};
};

}  // namespace brelm
