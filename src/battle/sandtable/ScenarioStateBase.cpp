#include "battle/sandtable/ScenarioStateBase.h"

#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioHexagonInfo.h"
#include "battle/sandtable/ScenarioManager.h"
#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "lua/calls/ScenarioCalls.h"
#include "view/camera/maps/ScenarioCamera.h"

namespace brelm {

namespace {

using TableView = EScenarioStateType;

constexpr char ANIMATION_NAME_1[] = "shapan_camera_idle_01", ANIMATION_NAME_2[] = "shapan_camera_play01",
               ANIMATION_NAME_3[] = "shapan_camera_stand_01", ANIMATION_NAME_4[] = "shapan_camera_play02",
               ANIMATION_NAME_5[] = "shapan_goback01_camera", ANIMATION_NAME_6[] = "shapan_goback02_camera";

ScenarioManager& sandTable() { return *ScenarioManager::Instance(); }
CreateHexgonMeshSys& hexagons() { return *CreateHexgonMeshSys::Instance(); }

void announceView(EEventType event, TableView view) {
  EventSys::AddEventNow(event, box(static_cast<int>(view)), box(sandTable().nSelectCountry));
}

Delegate<void()> goingTo(TableView view) {
  return [view] { sandTable().ChangeState(view, false); };
}

CreateHexgonMeshSys::Cell newestCell() {
  CreateHexgonMeshSys::Cell cell{0, 0};
  CSCallLua::Scenario_GetNewOpen(sandTable().nSelectCountry, cell.x, cell.y);
  return cell;
}

// ---- Views in which a clip leads the camera

class ScenarioState_Led : public ScenarioStateBase {
 protected:
  void Play(const char* clip, const Action& atEnd = nullptr) const {
    announceView(EEventType::Scenario_EnterState, mType);
    // Whoever has heard that may have moved on.
    if (sandTable().GetCurStateID() == mType) sandTable().PlayAnimator(clip, atEnd, 1, 0, 0, 1);
  }
};

struct ScenarioState_HeroView : ScenarioState_Led {
  void OnEnter(TableView) override { Play(ANIMATION_NAME_1); }
};

struct ScenarioState_HeroForward : ScenarioState_Led {
  void OnEnter(TableView) override { Play(ANIMATION_NAME_2, goingTo(TableView::HeroIdle)); }
};

struct ScenarioState_HeroIdle : ScenarioState_Led {
  void OnEnter(TableView) override { Play(ANIMATION_NAME_3); }
  void ReturnWindow() override { sandTable().ChangeState(TableView::HeroBack, false); }
};

struct ScenarioState_HeroBack : ScenarioState_Led {
  void OnEnter(TableView) override {
    sandTable().SetFogAlpha(false, false);
    Play(ANIMATION_NAME_5, goingTo(TableView::HeroView));
  }
};

struct ScenarioState_MapForward : ScenarioState_Led {
  void OnEnter(TableView) override {
    sandTable().SetFogAlpha(true, false);
    Play(ANIMATION_NAME_4, [] {
      sandTable().HangCameraOnDrag();
      sandTable().ChangeState(TableView::MoveToState, false);
    });
  }
  void OnExit(const Action& exitCallback, TableView next) override {
    ScenarioStateBase::OnExit(exitCallback, next);
    sandTable().SetCloudToColorAlpha(true, false);
  }
};

struct ScenarioState_MapBack : ScenarioState_Led {
  void OnEnter(TableView) override {
    sandTable().SetFogAlpha(false, false);
    sandTable().SetCloudToColorAlpha(false, false);
    Play(ANIMATION_NAME_6, goingTo(TableView::HeroView));
  }
};

// ---- Views above the map

class ScenarioState_AboveMap : public ScenarioStateBase {
 public:
  bool HasCamera() const override { return m_ScenarioCamera != nullptr; }

 protected:
  /// Puts the camera's rest at the end of the flight to the map, and goes on in the next frame.
  void Settle(const Action& then) {
    m_ScenarioCamera = nullptr;
    sandTable().PlayAnimator(ANIMATION_NAME_4, weakly(this, then), 1, 1, 0, 1);
  }
  void QueueEnterEvent() const {
    EventSys::AddEvent(EEventType::Scenario_EnterState, box(static_cast<int>(mType)), box(sandTable().nSelectCountry));
  }
  void TakeCamera() {
    m_ScenarioCamera = sandTable().DragCamera();
    m_ScenarioCamera->OnEnter(sandTable().mCamera->transform(), mType);
  }

  Ptr<ScenarioCamera> m_ScenarioCamera;
};

struct ScenarioState_MoveToState : ScenarioState_AboveMap {
  void OnEnter(TableView) override {
    hexagons().OnlyShowStage();
    QueueEnterEvent();
    Settle([this] {
      TakeCamera();
      const auto [x, y] = newestCell();
      m_ScenarioCamera->MoveToCenter(x, y, false, false);
    });
  }
};

/// The three in which the fingers lead it.
class ScenarioState_Dragged : public ScenarioState_AboveMap {
 public:
  void MoveToCenter(int x, int y, bool isUIClick) override {
    if (m_ScenarioCamera) m_ScenarioCamera->MoveToCenter(x, y, false, isUIClick);
  }
  void ReturnWindow() override { sandTable().ChangeState(TableView::MapBack, false); }

  void OnExit(const Action& exitCallback, TableView next) override {
    if (next != TableView::MapBack) return ScenarioStateBase::OnExit(exitCallback, next);
    announceView(EEventType::Scenario_ExitState, mType);
    FlyBack(exitCallback);
  }

 protected:
  /// The way to the heroes leads through the view of the whole country.
  virtual void FlyBack(const Action& /*exitCallback*/) {
    if (m_ScenarioCamera) m_ScenarioCamera->OnExit(goingTo(TableView::StateView));
  }
};

class ScenarioState_MapView : public ScenarioState_Dragged {
 public:
  void OnEnter(TableView previous) override {
    const bool isFirst = previous == TableView::Empty;
    const bool awaitsCountry = isFirst && CSCallLua::Scenario_CheckHaveCountryUnlock(/*showUI=*/true);
    Settle([=, this] {
      if (isFirst) sandTable().HangCameraOnDrag();
      if (awaitsCountry) return TakeCamera();
      m_ScenarioCamera = sandTable().DragCamera();
      m_TimeID = TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [=, this](int) { Begin(isFirst); }),
                                                               isFirst ? ScenarioManager::MapViewDelay() : 0);
    });
  }

  void OnExit(const Action& exitCallback, TableView next) override {
    if (m_TimeID > 0) TimerSys::Instance()->RemoveTimerEvt(std::exchange(m_TimeID, 0));
    ScenarioState_Dragged::OnExit(exitCallback, next);
  }

 private:
  void Begin(bool isFirst) {
    m_TimeID = 0;
    hexagons().OnlyShowStage();
    QueueEnterEvent();
    TakeCamera();
    if (!isFirst) return;
    const auto [x, y] = newestCell();
    MoveToCenter(x, y, false);
  }

  int m_TimeID = 0;
};

struct ScenarioState_MapDetail : ScenarioState_Dragged {
  void OnEnter(TableView previous) override {
    hexagons().ShowAllCell();
    QueueEnterEvent();
    Settle([this, previous] {
      if (previous != TableView::Empty) return TakeCamera();
      sandTable().HangCameraOnDrag();
      TakeCamera();
      const auto [x, y] = newestCell();
      m_ScenarioCamera->MoveToCenter(x, y, true, false);
      if (!sandTable().LastPlayLevelInfo) hexagons().ClickHexagon({static_cast<float>(x), static_cast<float>(y)}, true);
    });
  }
  void OnExit(const Action& exitCallback, TableView next) override {
    hexagons().UnClickHexagon();
    ScenarioState_Dragged::OnExit(exitCallback, next);
  }
  void FlyBack(const Action&) override {
    // Before the camera is taken, another clip would drop the callback that takes it.
    if (!m_ScenarioCamera) return;
    sandTable().PlayAnimator(ANIMATION_NAME_4, weakly(this, [this] { ScenarioState_Dragged::FlyBack(nullptr); }), 100,
                             1, 0, 1);
  }
};

struct ScenarioState_StateView : ScenarioState_Dragged {
  void OnEnter(TableView) override {
    hexagons().OnlyShowStage();
    QueueEnterEvent();
    Settle([this] { TakeCamera(); });
  }
  void OnExit(const Action& exitCallback, TableView next) override {
    hexagons().UnClickHexagon();
    ScenarioState_Dragged::OnExit(exitCallback, next);
  }
  void FlyBack(const Action& exitCallback) override {
    if (!m_ScenarioCamera) return;
    m_ScenarioCamera->OnExit([exitCallback] {
      sandTable().HangCameraOnClips();
      if (exitCallback) exitCallback();
    });
  }
};

template <class State>
Ptr<ScenarioStateBase> makeView() {
  return make<State>();
}

}  // namespace

Ptr<ScenarioStateBase> ScenarioStateBase::Create(EScenarioStateType type) {
  constexpr Ptr<ScenarioStateBase> (*kMakers[])() = {
      makeView<ScenarioState_HeroView>, makeView<ScenarioState_HeroForward>, makeView<ScenarioState_HeroIdle>,
      makeView<ScenarioState_HeroBack>, makeView<ScenarioState_MapForward>,  makeView<ScenarioState_MapView>,
      makeView<ScenarioState_MapBack>,  makeView<ScenarioState_MapDetail>,   makeView<ScenarioState_MoveToState>,
      makeView<ScenarioState_StateView>};
  const auto index = static_cast<size_t>(type);
  if (index >= std::size(kMakers)) return nullptr;
  const auto state = kMakers[index]();
  state->mType = type;
  return state;
}

void ScenarioStateBase::OnExit(const Action& exitCallback, EScenarioStateType) {
  announceView(EEventType::Scenario_ExitState, mType);
  if (exitCallback) exitCallback();
}

}  // namespace brelm
