/*
 * Runs the sand table from entry to exit: its views, countries, heroes, cells and weather. Init
 * builds the views and listens for events; OnEnter collects the scene's parts, reads the cells
 * from the scripts and opens the first view. While `m_bEnter` is set, Update drives flags, camera
 * clips, heroes, reveals and fades, and ChangeState passes control from one view to the next.
 * Cells unlocked by the last level are first shown as locked, then revealed one after another once
 * the played cell's flag unfurls. OnExit undoes the changes to fog, quality and light, but keeps
 * the heroes.
 */
#include "battle/sandtable/ScenarioManager.h"

#include "actors/presentation/animation/AnimationContext.h"
#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioCardModel.h"
#include "battle/sandtable/ScenarioFlagManager.h"
#include "battle/sandtable/ScenarioHexagonInfo.h"
#include "battle/sandtable/ScenarioStateBase.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/text/FormatText.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/Clock.h"
#include "lua/calls/ScenarioCalls.h"
#include "lua/calls/WindowCalls.h"
#include "lua/interface/WrapSys.h"
#include "ui/BrelmUITools.h"
#include "update/Version.h"
#include "view/camera/maps/ScenarioCamera.h"
#include "view/lighting/EnviorenmentSettings.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

// Keys, not values: the first row is looked up in TextData, where even the fog colour is a text to
// be parsed, the second in ConstantsData.
constexpr int kSandTableSceneText = 1015175, kCountryClosedText = 1015177, kFogColorText = 11041121;
constexpr int kTableFieldOfView = 2171017, kCloudAlpha = 2003859, kFadeSpeed = 2003860, kMapViewDelay = 2003861,
              kFogStart = 2003862, kFogEnd = 2003863;

constexpr char SCENE_ROOT_NAME[] = "Scene_MainRoot", PREFAB_ROOT_NAME[] = "CameraAndModelRoot_Prefab",
               CAMERA_ANIMATOR_ROOT_NAME[] = "CameraRoot", CAMERA_DRAG_ROOT_NAME[] = "CameraDragRoot",
               MODEL_ROOT_NAME[] = "ModelRoot", FX_ROOT_NAME[] = "FXRoot",
               HEXGON_PROJECTOR_ROOT_NAME[] = "hexgonProjector", HEXGON_MESH_ROOT[] = "hexgonMeshRoot",
               CLOUD_NAME[] = "ZhuXianBaoZhuang_yun";

// Card id and the anchor under the model root where that hero stands.
constexpr std::pair<int, const char*> kCountryHeroes[] = {
    {1004, "Model_Center"}, {1003, "Model_Left"}, {1032, "Model_Right"}};

constexpr float kFirstRevealWait = 0.5f, kRevealStep = 0.2f, kRevealEffectTime = 0.5f;

/// What is missing is logged.
Ptr<Transform> partOfTable(const Ptr<Transform>& parent, std::string_view name) {
  const Ptr<Transform> part = BrelmUITools::GetTrans(parent, name);
  if (!part) Log::error(concat("ScenarioManager::OnEnter  ", name, " is Null"));
  return part;
}

// Switches the direct children and leaves the root itself as it is.
void activateChildren(const Ptr<SceneObject>& root, bool active) {
  if (!root) return;
  for (const auto& child : root->transform()->children()) BrelmTools::SetActive(child, active);
}

bool isInState(const ScenarioHexagonInfo& cell, EnumHexagonState state) {
  return cell.state == static_cast<int>(state);
}

}  // namespace

// ---- Life

void ScenarioManager::Init() {
  m_flagManager = make<ScenarioFlagManager>();
  m_animationText = make<AnimationContext>();
  // ChangeState uses the type as an index into this list, so the order must be that of the enum,
  // with one entry for each value.
  for (int type = 0; type < static_cast<int>(EScenarioStateType::Max); ++type)
    m_stateList.add(ScenarioStateBase::Create(static_cast<EScenarioStateType>(type)));
  m_cameraFov = ConstantsData::GetValue(kTableFieldOfView);

  using enum EEventType;
  using Arg = const Ptr<Object>&;
  const auto on = [this](EEventType event, auto handler) { EventSys::AddHandler(event, weakly(this, handler)); };
  on(UI_Msg_GotoOtherSys, [this](Arg, Arg) {
    if (m_bEnter) CSCallLua::ScenarioSys_ExitScenario();
  });
  on(ReleaseAdditiveScene, [this](Arg name, Arg) {
    if (!IsOwnScene(name)) return;
    // Otherwise the next map would stay without water, shadows and bloom, and the table could not be entered again.
    OnExit();
    // OnExit keeps the heroes for another visit, but here the scene that holds their anchors goes
    // away.
    ReleaseCardModel();
  });
  // The heroes are made anew at the next change to a view that calls InitModel.
  on(ManualChangeQuality, [this](Arg, Arg) { ReleaseCardModel(); });
  on(Scenario_ChangeCountry, [this](Arg country, Arg) { ChangeCountry(country, false); });
  on(UI_ScenarioRes_VisitePlayer, &ScenarioManager::VisitePlayer);
  on(UI_ScenarioRes_UnVisitePlayer, [this](Arg country, Arg) {
    m_visitePlayerID = -1;
    // Forced, because the country may be the one already shown, but with the cells of the visited
    // player.
    ChangeCountry(country, true);
  });
}

void ScenarioManager::Release() {
  ReleaseCardModel();
  m_flagManager->OnExit();
  m_animationText->Clear();
  EventSys::RemoveHander(this);
}

void ScenarioManager::Update() {
  if (!m_bEnter) return;
  m_flagManager->Update();
  m_animationText->Update(Clock::delta());
  // Set by UnlockCountryResult. While StateView is current, the change waits until that view has
  // its camera; the wish is cleared first so that it is carried out once.
  if (m_wantsMapBack && (GetCurStateID() != EScenarioStateType::StateView || m_curState->HasCamera())) {
    m_wantsMapBack = false;
    ChangeState(EScenarioStateType::MapBack, false);
  }
  if (m_cardModelArray) {
    for (const auto& model : *m_cardModelArray) model->Update();
  }
  CheckShowUnlockFX();
  // A fixed step for each frame, however long that is: the speed is tuned to it.
  const float step = Clock::fixedStep() * ConstantsData::GetValue(kFadeSpeed);
  m_cloud.Advance(step);
  m_fog.Advance(step);
}

std::string ScenarioManager::SceneName() { return TextData::GetText(kSandTableSceneText); }

bool ScenarioManager::IsOwnScene(const Ptr<Object>& sceneName) { return toText(sceneName) == SceneName(); }

void ScenarioManager::HideSceneMainRootChildren() { activateChildren(SceneObject::find(SCENE_ROOT_NAME), false); }

// ---- Entering and leaving

void ScenarioManager::OnEnter(int defalutCountry) {
  if (m_bEnter) return;
  nSelectCountry = defalutCountry;
  m_visitePlayerID = -1;
  // A fade from the last visit must not run on while FindSceneObjects takes the cloud's material
  // again.
  m_cloud.Stop();
  // The parts are looked up before effects, light or camera are touched, so a failed entry leaves
  // those alone; `m_bEnter` stays false and OnExit then does nothing.
  const Ptr<Transform> root = FindSceneObjects();
  if (!root) return;

  QualitySys::HideEffects(QualitySys::WATER | QualitySys::SHADOW);
  BrelmTools::SetActive(mCamera->object(), true);
  activateChildren(root->object(), true);
  WrapSys::CloseWeatherLight(true);
  const auto wanted = static_cast<EScenarioStateType>(CSCallLua::Scenario_GetEnterMapType(nSelectCountry));
  m_flagManager->OnEnter(root);
  SetCameraAnimatorByCountry(nSelectCountry);
  InitCamera();
  InitFX();
  // Has to be set before ChangeState below, which refuses to work while the table is not entered.
  m_bEnter = true;
  // Heroes kept from an earlier visit are thereby reset at the first view that needs them.
  m_bInitModel = false;
  ReadCells(std::nullopt);
  EventSys::AddEventNow(EEventType::RefreshCameraEffects);

  // May set some of the cells just read back to locked, so it comes after ReadCells and before the
  // grid is entered.
  const EScenarioStateType first = PrepareFirstView(wanted);
  CreateHexgonMeshSys::Instance()->OnEnter(nSelectCountry, m_hexgonMeshRoot);
  OnRenderSetting();
  ChangeState(first, false);
}

/// Gives the root, or none when the table cannot do without something that is missing.
Ptr<Transform> ScenarioManager::FindSceneObjects() {
  const Ptr<SceneObject> scene = SceneObject::find(SCENE_ROOT_NAME);
  if (!scene) return Log::error("ScenarioManager::OnEnter  Scene_MainRoot is Null"), nullptr;
  const Ptr<Transform> root = scene->transform(), stage = partOfTable(root, PREFAB_ROOT_NAME);
  if (!stage) return nullptr;
  const Ptr<Transform> camera = partOfTable(stage, "Camera");
  mCamera = camera ? camera->object()->component<Camera>() : nullptr;
  mCameraAnimatorRoot = partOfTable(stage, CAMERA_ANIMATOR_ROOT_NAME);
  mCarmerDragRoot = partOfTable(stage, CAMERA_DRAG_ROOT_NAME);
  mModelRoot = partOfTable(stage, MODEL_ROOT_NAME);
  mFXRoot = partOfTable(stage, FX_ROOT_NAME);
  m_hexgonMeshRoot = partOfTable(root, HEXGON_MESH_ROOT);
  mMeshcollider = partOfTable(partOfTable(root, HEXGON_PROJECTOR_ROOT_NAME), "meshcollider");
  // The check comes after the lookups, so one failed entry logs several missing parts and not just
  // the first. The cloud below is optional: without it the table still opens.
  if (!mCamera || !mCameraAnimatorRoot || !mCarmerDragRoot || !mModelRoot || !mFXRoot || !m_hexgonMeshRoot ||
      !mMeshcollider || !partOfTable(mCarmerDragRoot, "CameraDrag"))
    return nullptr;

  const Ptr<Transform> cloud = BrelmUITools::GetTrans(root, CLOUD_NAME);
  const Ptr<MeshRenderer> renderer = cloud ? cloud->object()->component<MeshRenderer>() : nullptr;
  if ((m_cloud.material = renderer ? renderer->sharedMaterial() : nullptr)) {
    // Red, green and blue come from the material, but the full alpha comes from ConstantsData,
    // since the material is shared and its alpha is what the fades change.
    m_cloudColor = m_cloud.material->getColor("_TintColor");
    m_cloudColor.a = ConstantsData::GetValue(kCloudAlpha);
  }
  return root;
}

// The clips of a country hang on a child named by its number, so country 2 uses the child "2". If
// that is missing it is logged, and the clips of the country before stay in place.
void ScenarioManager::SetCameraAnimatorByCountry(int country) {
  const Ptr<Transform> own = partOfTable(mCameraAnimatorRoot, concat(country));
  if (const Ptr<Animator> clips = own ? own->object()->component<Animator>() : nullptr)
    BrelmTools::ReplaceAnimator(mCameraAnimatorRoot->object()->component<Animator>(), clips->controller());
}

void ScenarioManager::InitCamera() {
  m_animationText->SetAnimator(mCameraAnimatorRoot->object()->component<Animator>(), nullptr, false, false, "");
  HangCameraOnClips();
  mCamera->fieldOfView = m_cameraFov;
}

// The effects start hidden. Slots beyond the children of "Adjacent" become null, which SetFXActive
// accepts when it places an effect: with four children, slot 4 and later ones are empty.
void ScenarioManager::InitFX() {
  const auto hidden = [](const Ptr<Transform>& effect) {
    BrelmTools::SetActive(effect, false);
    return effect;
  };
  m_selectCellFX = hidden(BrelmUITools::GetTrans(mFXRoot, "Select"));
  m_unlockCellFX = hidden(BrelmUITools::GetTrans(mFXRoot, "UnLock"));
  const Ptr<Transform> around = BrelmUITools::GetTrans(mFXRoot, "Adjacent");
  for (int i = 0; i < std::ssize(m_adjacentCellFX); ++i)
    m_adjacentCellFX[i] = around && i < around->childCount() ? hidden(around->child(i)) : nullptr;
}

// Chooses the first view and its weather. If a country waits to be unlocked, MapView opens without
// cloud and fog, whatever was wanted, and UnlockCountryResult brings them in later. Back from a
// level, in MapDetail, they are there at once and the newly unlocked cells are held back. A wanted
// MapView starts clear and fades them in after the delay, so a delay of 1 s means 1.05 s. Other
// views start clear and stay so.
EScenarioStateType ScenarioManager::PrepareFirstView(EScenarioStateType wanted) {
  const bool awaitsCountry = CSCallLua::Scenario_CheckHaveCountryUnlock(/*showUI=*/false);
  const auto showWeather = [this](bool show, bool bRightNow) {
    SetCloudToColorAlpha(show, bRightNow);
    SetFogAlpha(show, bRightNow);
  };
  const bool isBackFromLevel = wanted == EScenarioStateType::MapDetail && !awaitsCountry;
  if (isBackFromLevel) HoldBackUnlocked();
  showWeather(isBackFromLevel, true);
  if (awaitsCountry) return EScenarioStateType::MapView;
  if (wanted == EScenarioStateType::MapView) After(MapViewDelay() + 0.05f, [=] { showWeather(true, false); });
  return wanted;
}

void ScenarioManager::OnRenderSetting() {
  Environment& environment = Environment::current();
  // The old settings are captured here, before the lines below overwrite them.
  m_restoreFog = [city = Ptr<Environment>(&environment), before = FogSettings::Of(environment)] {
    // Whether there is any is for the strategy map to say, which may be open as well.
    FogSettings fog = before;
    fog.fog = city->fog;
    fog.ApplyTo(*city);
  };
  Color::parse(TextData::GetText(kFogColorText), environment.fogColor);
  environment.fogStart = ConstantsData::GetValue(kFogStart);
  environment.fogEnd = ConstantsData::GetValue(kFogEnd);
}

// Keeps the timer's id so that OnExit can cancel it. An id stays in the list after its timer has
// fired, until that exit.
void ScenarioManager::After(float seconds, const Delegate<void()>& action) {
  m_timers.add(TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [action](int) { action(); }), seconds));
}

void ScenarioManager::OnExit() {
  // The flag falls first, so a second call made from within this one returns at once, and a view
  // change still under way finds the table closed.
  if (!std::exchange(m_bEnter, false)) return;
  QualitySys::ShowEffects();
  m_bInitModel = m_wantsMapBack = false;
  if (const auto restore = std::exchange(m_restoreFog, nullptr)) restore();
  WrapSys::CloseWeatherLight(false);
  EventSys::AddEventNow(EEventType::RefreshCameraEffects);
  // Without a callback the view leaves and no other is entered. The local pointer keeps it alive,
  // even if `m_curState` changes meanwhile.
  if (const auto state = m_curState) state->OnExit(nullptr, EScenarioStateType::HeroView);
  m_curState = nullptr;

  // Whatever was on its way must not reach into the next visit.
  for (const int timer : std::exchange(m_timers, {})) TimerSys::Instance()->RemoveTimerEvt(timer);
  m_animationText->Clear();
  if (mCarmerDragRoot) DragCamera()->Stop();
  // Comes before the grid's OnExit, since revealing the waiting cells still calls the grid.
  SkipUnlockFX();

  const Ptr<CreateHexgonMeshSys> grid = CreateHexgonMeshSys::Instance();
  grid->UnClickHexagon();
  grid->OnExit();
  HideSceneMainRootChildren();
  m_flagManager->OnExit();
  // The material outlives the visit, so the cloud gets its full colour back at once instead of
  // keeping a faded alpha.
  m_cloud.Start(m_cloudColor, true);
}

// ---- Views

EScenarioStateType ScenarioManager::GetCurStateID() const {
  return m_curState ? m_curState->mType : EScenarioStateType::Empty;
}

// Leaves the current view and enters the next when the old one calls back, so `m_curState` may
// remain the old view for a while. A change to the view already shown is ignored. `fromEmptyType`
// gets round that by treating the previous view as Empty: UnlockCountryResult uses it to enter
// MapView again when MapView is already current.
void ScenarioManager::ChangeState(EScenarioStateType type, bool fromEmptyType) {
  using enum EScenarioStateType;
  const EScenarioStateType previous = fromEmptyType ? Empty : GetCurStateID();
  if (!m_bEnter || type == previous || type < HeroView || type >= Max) return;
  const auto enter = weakly(this, [this, type, previous] {
    // Whoever has heard of the exit may have left the table.
    if (!m_bEnter) return;
    m_curState = m_stateList[static_cast<int>(type)];
    m_curState->OnEnter(previous);
  });
  const auto leaving = m_curState;
  // With no view to leave, the next one is entered at once.
  leaving ? leaving->OnExit(enter, type) : ScenarioStateBase::Action(enter)();
  // Asked again, because leaving the old view may have closed the table.
  if (m_bEnter && (type <= HeroBack || type == MapBack)) InitModel();
}

bool ScenarioManager::ReturnWindow() {
  if (GetCurStateID() <= EScenarioStateType::HeroView) return false;
  m_curState->ReturnWindow();
  return true;
}

void ScenarioManager::MoveToCenter(int x, int y, bool isUIClick) {
  if (m_curState) m_curState->MoveToCenter(x, y, isUIClick);
}

// On the way back, StateView comes first; 0.04 s later the wish for MapBack is noted, and Update
// carries it out when the camera is there. Otherwise the weather that PrepareFirstView withheld
// fades in and MapView is entered afresh.
void ScenarioManager::UnlockCountryResult(bool bBack) {
  if (!m_bEnter) return;
  if (bBack) {
    After(0.04f, [this] { m_wantsMapBack = true; });
    return ChangeState(EScenarioStateType::StateView, false);
  }
  SetCloudToColorAlpha(true, false);
  SetFogAlpha(true, false);
  ChangeState(EScenarioStateType::MapView, true);
}

void ScenarioManager::PlayAnimator(const std::string& animName, const Delegate<void()>& callback, float speed,
                                   float process, float fade, float callBackProcess) {
  if (m_cardModelArray) {
    for (const auto& model : *m_cardModelArray) {
      // A selection below 1 stands for no single country, so the heroes all play. Their clip
      // follows the current view, not `animName`.
      if (nSelectCountry < 1 || model->nCountry == nSelectCountry)
        model->PlayAnimator(GetCurStateID(), speed, process, fade, callBackProcess);
    }
  }
  // With an empty name just the heroes move, and the callback is not run.
  if (animName.empty()) return;
  m_animationText->PlayAnimator(
      animName, speed, {.process = process, .callback = callback, .fade = fade, .callBackProcess = callBackProcess});
}

void ScenarioManager::SetCloudToColorAlpha(bool show, bool bRightNow) {
  // Hiding changes the alpha alone; the colour stays, so the cloud does not shift its tint while
  // it fades.
  m_cloud.Start({m_cloudColor.r, m_cloudColor.g, m_cloudColor.b, show ? m_cloudColor.a : 0}, bRightNow);
}

void ScenarioManager::HangCameraOnClips() const {
  BrelmTools::SetParent(mCamera->transform(), mCameraAnimatorRoot->find("CameraInfo"));
}

void ScenarioManager::HangCameraOnDrag() const {
  const Ptr<Transform> camera = mCamera->transform(), node = DragCamera()->transform();
  // Both values are read before the node moves, because a camera already hanging on it would move
  // along. The node then takes the camera's place, so that the picture does not jump when the
  // parent changes.
  const Vector3 position = camera->position();
  const Rotation rotation = camera->rotation();
  node->setPosition(position);
  node->setRotation(rotation);
  BrelmTools::SetParent(camera, node);
}

Ptr<ScenarioCamera> ScenarioManager::DragCamera() const {
  return BrelmTools::GetOrAddComponent<ScenarioCamera>(BrelmUITools::GetTrans(mCarmerDragRoot, "CameraDrag")->object());
}

float ScenarioManager::MapViewDelay() { return ConstantsData::GetValue(kMapViewDelay); }

// ---- Countries and their heroes

void ScenarioManager::ReadCells(std::optional<int64_t> player) {
  // The list is emptied first, as the scripts fill it anew for `nSelectCountry`, which must
  // already be set. Without a player the country's own list is asked for.
  m_curHexagonInfoList.clear();
  if (!player) return CSCallLua::GetScenarioListByCountry(nSelectCountry, m_curHexagonInfoList);
  CSCallLua::GetScenarioListByCountryAndPlayerID(nSelectCountry, *player, m_curHexagonInfoList);
}

void ScenarioManager::ShowCountry(int country, std::optional<int64_t> player) {
  // The held-back cells belong to the country still shown, so they are settled before its list is
  // replaced and the grid is entered for the new one.
  SkipUnlockFX();
  SetCameraAnimatorByCountry(country);
  nSelectCountry = country;
  ReadCells(player);
  CreateHexgonMeshSys::Instance()->OnEnter(country, m_hexgonMeshRoot);
}

void ScenarioManager::SwitchCountry(int country, std::optional<int64_t> player) {
  m_flagManager->OnClear();
  if (m_cardModelArray) {
    for (const auto& model : *m_cardModelArray) model->PlayAnimator(EScenarioStateType::HeroView, 1, /*process=*/1);
  }
  ShowCountry(country, player);
}

void ScenarioManager::ChangeCountry(const Ptr<Object>& country, bool isForce) {
  // Choosing the country already shown does nothing unless forced, and text that is no number is
  // ignored.
  if (int id = 0; m_bEnter && parseNumber(toText(country), id) && (isForce || id != nSelectCountry)) SwitchCountry(id);
}

// Does not compare countries as ChangeCountry does: the same country has other cells for another
// player.
void ScenarioManager::VisitePlayer(const Ptr<Object>& player, const Ptr<Object>& country) {
  if (int id = 0; m_bEnter && parseNumber(toText(country), id) && parseNumber(toText(player), m_visitePlayerID))
    SwitchCountry(id, m_visitePlayerID);
}

// Answers a click in HeroView and tells whether the country was entered. One that is open but not
// unlocked gives the unlock tip; one that is not open gives a hint with its name, or nothing in a
// pre-publish version. A country without a hero in the list is not held up here.
bool ScenarioManager::ClickCardModel(int country) {
  if (GetCurStateID() != EScenarioStateType::HeroView) return false;
  for (const auto& model : m_cardModelArray.value_or(List<Ptr<ScenarioCardModel>>())) {
    if (model->nCountry != country || (model->bOpen && model->bUnLock)) continue;
    if (model->bOpen) {
      CSCallLua::Scenario_ShowUnlockCountryTip(country);
    } else if (!Version::CheckIsPrePublish()) {
      CSCallLua::AddHintTips(FormatText(TextData::GetText(kCountryClosedText), model->mCountryName));
    }
    return false;
  }
  ShowCountry(country);
  ChangeState(EScenarioStateType::HeroForward, false);
  return true;
}

// Does its work once per visit: heroes that are still there are reset, otherwise they are made.
// One whose Init fails is left out and the others still appear.
bool ScenarioManager::InitModel() {
  if (m_bInitModel) return true;
  if (!mModelRoot) return Log::warning("ScenarioManager::InitModel mModelRoot is null."), false;
  if (m_cardModelArray) {
    for (const auto& model : *m_cardModelArray) model->ReSet();
  } else {
    m_cardModelArray.emplace();
    for (const auto& [card, anchor] : kCountryHeroes) {
      const auto model = make<ScenarioCardModel>();
      if (model->Init(card, BrelmUITools::GetTrans(mModelRoot, anchor))) m_cardModelArray->add(model);
    }
  }
  return m_bInitModel = true;
}

void ScenarioManager::ReleaseCardModel() {
  m_bInitModel = false;
  // The list is taken out of the member before the heroes are released, so nothing reached from
  // Release finds them there.
  if (const auto models = std::exchange(m_cardModelArray, std::nullopt)) {
    for (const auto& model : *models) model->Release();
  }
}

// ---- On the cells

void ScenarioManager::ShowFlag(int x, int y, bool bUnlock, int country, bool bShowUnlock, bool showAttackFX) {
  m_flagManager->ShowFlag(x, y, bUnlock, country, bShowUnlock, showAttackFX);
}

void ScenarioManager::ShowShield(int x, int y) { m_flagManager->ShowShield(x, y); }

void ScenarioManager::HideShield(int x, int y) { m_flagManager->HideShield(x, y); }

void ScenarioManager::UpdateFlagAlpha(float alpha) {
  m_flagManager->UpdateFlagAlpha(alpha);
  m_flagManager->UpdateShieldAlpha(alpha);
}

void ScenarioManager::UpdateGridAlpha(float alpha) { CreateHexgonMeshSys::Instance()->UpdateGridAlpha(alpha); }

void ScenarioManager::SetFXActive(const Ptr<Transform>& ts, bool bActive, int x, int y) {
  BrelmTools::SetActive(ts, bActive);
  if (!ts || !bActive) return;
  ts->setPosition(CreateHexgonMeshSys::Instance()->GridToWorldPosition(x, y));
  // The grid gives the position, but the height is then set to 0 relative to the effect's parent.
  BrelmTools::SetLocalPositionY(ts, 0);
}

// ---- Reveals

void ScenarioManager::HoldBackUnlocked() {
  using enum EnumHexagonState;
  LastPlayLevelInfo = CSCallLua::Scenario_GetLastPlayInfo();
  if (!LastPlayLevelInfo) return;
  for (const int level : LastPlayLevelInfo->unlockScenarioIDs.value_or(List<int>())) {
    for (const auto& cell : m_curHexagonInfoList) {
      // The check for cells already held matters when a level is listed twice: the second pass
      // would save the locked state as `tmpState`, and the cell would stay locked after its
      // reveal.
      if (cell->scenarioID != level || isInState(*cell, EHS_Passed) || m_unLockCellList.contains(cell)) continue;
      cell->tmpState = std::exchange(cell->state, static_cast<int>(EHS_Lock));
      m_unLockCellList.add(cell);
    }
  }
  for (const auto& cell : m_curHexagonInfoList) {
    if (cell->scenarioID != LastPlayLevelInfo->scenarioID || !isInState(*cell, EHS_Passed)) continue;
    cell->tmpState = std::exchange(cell->state, static_cast<int>(EHS_UnPass));
    // Kept apart from the cells to unlock, because its own flag passes it in StartShowUnlockFX. If
    // that does not happen, SkipUnlockFX restores it.
    m_playedCell = cell;
  }
}

void ScenarioManager::StartShowUnlockFX(int x, int y) {
  // Starting below zero makes the first reveal wait longer: from -0.5 the clock needs 0.7 s to
  // reach the step of 0.2. Three cells thus appear at about 0.7, 0.9 and 1.1 s, and the end is
  // announced at about 1.3 s.
  m_unlockFxTime = -kFirstRevealWait;
  m_showUnlockFx = true;
  const auto played =
      std::ranges::find_if(m_curHexagonInfoList, [=](const auto& cell) { return cell->x == x && cell->y == y; });
  if (played != m_curHexagonInfoList.end()) (*played)->state = static_cast<int>(EnumHexagonState::EHS_Passed);
  CreateHexgonMeshSys::Instance()->PassCell(x, y);
}

void ScenarioManager::CheckShowUnlockFX() {
  m_unlockFxTime += Clock::delta();
  if (!m_showUnlockFx || m_unlockFxTime < kRevealStep) return;
  // The end comes one step after the last cell, not together with it.
  if (m_unLockCellList.empty()) return EndUnlockFX();
  m_unlockFxTime = 0;
  const auto cell = m_unLockCellList[0];
  m_unLockCellList.removeAt(0);
  if (m_unlockCellFX) {
    // Each cell gets a copy, as one effect lasts 0.5 s while the next cell follows after 0.2 s, so
    // up to three may be seen together. The original stays hidden.
    const Ptr<SceneObject> effect = m_unlockCellFX->object()->clone(mFXRoot);
    SetFXActive(effect->transform(), true, cell->x, cell->y);
    destroy(effect, kRevealEffectTime);
  }
  Reveal(*cell);
}

// Settles what is still held back, at once and without effects. With no reveal running or waiting
// it announces nothing, so it can be called at every change of view or country.
void ScenarioManager::SkipUnlockFX() {
  if (const auto played = std::exchange(m_playedCell, nullptr)) Reveal(*played);
  if (!m_showUnlockFx && m_unLockCellList.empty()) return;
  for (const auto& cell : std::exchange(m_unLockCellList, {})) Reveal(*cell);
  EndUnlockFX();
}

// Expects a cell that HoldBackUnlocked has treated; for others `tmpState` need not hold the real
// state.
void ScenarioManager::Reveal(ScenarioHexagonInfo& cell) {
  cell.state = cell.tmpState;
  CreateHexgonMeshSys::Instance()->UnlockCell(cell.x, cell.y, cell.state, cell.isMainLevel);
}

void ScenarioManager::EndUnlockFX() {
  m_showUnlockFx = false;
  // The same event also reports the opened flag; listeners tell the two apart by the value sent.
  EventSys::AddEvent(EEventType::Scenario_FlagAnim, box(kCellsRevealed));
}

}  // namespace brelm
