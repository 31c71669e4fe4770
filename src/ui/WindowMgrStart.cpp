/*
 * Brings the window manager up, takes it down and answers questions about screen size. Init finds
 * the nodes under the interface root, sets up the camera, fills the callbacks of lower-level
 * helpers and reads the window configuration. Dispose undoes this from the windows inwards: close,
 * release, destroy the root, then dispose of the companion managers. m_InitDone ties the two ends
 * together, as it blocks a second Init until OnDispose has cleared it. Height and width are
 * measured on first request and then kept, and anchor positions are worked out from them.
 */
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "core/events/EventSys.h"
#include "core/files/JsonMgr.h"
#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "core/states/GameStateMgr.h"
#include "core/tools/BrUtil.h"
#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/widgets/UiRoot.h"
#include "math/geometry/MathUtil.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "resources/textures/TextureManager.h"
#include "schema/tables/interface.h"
#include "sdk/device/NativeUtils.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/WindowEventLister.h"
#include "ui/widgets/text/CreateUIScripts.h"
#include "ui/windows/BrWindow.h"
#include "view/camera/SubCameraOffsetMgr.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/shadows/CSM.h"

/// The window manager's start and end, and the measures of the screen.
namespace brelm {
namespace {

constexpr int kInitOrder = 1100;
constexpr int kSimulatedNotch = 66, kWidestNotch = 100;

/// That of the interface; without one it counts the screen's own pixels.
int uiActiveHeight(const Ptr<Transform>& node) {
  const Ptr<UiRoot> root = node ? node->object()->component<UiRoot>() : nullptr;
  return root ? root->activeHeight() : DeviceFacts::current().screenHeight;
}

}  // namespace

// Only initialization has a place of its own; every other module type gets 0.
int BrelmWindowMgr::GetExecuteOrder(SystemModuleType type) const {
  return type == SystemModuleType::Initializeable ? kInitOrder : 0;
}

// InitMgrCor sets m_InitDone before the configuration is read, so a failed reading does not make a
// later Init run the set-up again.
void BrelmWindowMgr::Init() {
  if (m_InitDone) return;
  InitMgrCor();
  guard([&] { InitWindowConfigList(); });
}

void BrelmWindowMgr::InitMgrCor() {
  if (const Ptr<SceneObject> root = SceneObject::find("_GameRoot/UIRoot")) m_uiRootTrans = root->transform();
  m_windowRootTrans = BrelmUITools::GetTrans(m_uiRootTrans, "window_root");
  m_uiCameraTrans = BrelmUITools::GetTrans(m_uiRootTrans, "UICamera");
  InitUICamera();
  SubCameraOffsetMgr::Instance()->Init();
  // The result is not used: the call is there so that the layer manager exists from now on.
  BrelmUILayerMgr::Instance();
  WindowEventLister::Instance()->Init();
  InitHooks();
  m_InitDone = true;
  // Only the first argument counts, a boxed bool. OnDispose takes the handler out again by its
  // owner.
  EventSys::AddHandler(EEventType::UI_Msg_HideAllUI, weakly(this, [this](const Ptr<Object>& hide, const Ptr<Object>&) {
                         OnHideAllUI(unbox<bool>(hide));
                       }));
  // Written at each start, so the stored setting follows the offset found this time.
  Preferences::set("SystemSetAdapUID", GetUIOffset());
}

void BrelmWindowMgr::InitUICamera() {
  m_uicamera = m_uiCameraTrans ? m_uiCameraTrans->object()->component<Camera>() : nullptr;
  // Without a camera the size and the root scale keep the values they had.
  if (!m_uicamera) return;
  // The mask has a single bit, so the camera draws that one layer and nothing else: a layer number
  // of 5 would give 32.
  m_uicamera->cullingMask = 1u << BrelmUILayerMgr::UILayer;
  m_uicamera->depth = UICameraDepth;
  if (const Ptr<UiCamera> touches = m_uicamera->object()->component<UiCamera>()) touches->hidesCursor = false;
  // Both heights are cast because whole numbers would lose the fraction: 900 over 720 has to give
  // 1.25, not 1. Without a UiRoot m_cameraSize stays as it was.
  if (const Ptr<UiRoot> root = m_uiRootTrans->object()->component<UiRoot>())
    m_cameraSize = static_cast<float>(root->activeHeight()) / static_cast<float>(root->designHeight());
  m_uiRootScale = m_uiRootTrans->localScale().x;
  m_uicamera->orthographicSize = m_cameraSize;
}

// Only the anchor callback at the end refers to this manager, and OnDispose clears it. The others
// capture nothing and stay installed.
void BrelmWindowMgr::InitHooks() {
  M2Util& m2 = M2Util::Shared();
  m2.GetFollowCameraFunc = [] { return FollowCamera::Shared().m_currentTrans; };
  m2.m_getShaderCb = BrUtil::Shared().m_getShaderCb = [](const std::string& name) {
    return MaterialLoadManager::Instance()->FindShader(name);
  };
  m2.m_getJsonStrByFileName = &JsonMgr::GetJsonStrByFileName;
  m2.m_loadTextureCb = [](const std::string& path) { return TextureLoaderManager::Instance()->LoadTexture(path); };
  m2.m_isInLoginStateCb = [] {
    // Asking must not create the state manager; while there is none the answer is false.
    const auto& states = GameStateMgr::InstanceIfExists();
    return states && states->GetCurStateType() == EGameStateType::LoginState;
  };
  m2.m_cullingWithCameraCb = &CSM::CullingWithCamera;
  m2.m_lineBoxIntersectionCb = &MathUtil::LineBoxIntersection;
  m2.m_isHeroInCombineSkillCb = [] {
    const SceneActor* hero = GameActorMgr::Instance() ? GameActorMgr::Instance()->GetHero() : nullptr;
    // No hero, or a hero without attributes yet, counts as not being in a combined skill.
    return hero && hero->attributeComponent && hero->attributeComponent->IsInCombineSkill;
  };
  BrUtil::Shared().m_linkStringCb = [](const List<Ptr<Object>>& pieces) {
    // The pieces are joined without a separator, so "ab" and "cd" become "abcd".
    std::string text;
    for (const Ptr<Object>& piece : pieces) text += toText(piece);
    return text;
  };
  UiLabel::setTextCallback(&CreateUIScripts::AutoSetLabelIDCB);
  // Bound weakly, as an anchor may still ask when this manager has gone.
  UiAnchor::setPositionCallback(weakly(this, [this](UiAnchor::Side side, const Ptr<Transform>& trans) {
    return GetAnchorPostion(static_cast<int>(side), trans);
  }));
}

void BrelmWindowMgr::InitWindowConfigList() {
  const Json config = JsonMgr::FindResourceJson("BrWindowConfig.json");
  if (!config.isObject()) return;
  for (const auto& [name, entry] : config.members()) {
    // An entry that is no list and counts fewer than two is skipped quietly. A list shorter than
    // three is an error, and entries after it are not read.
    if (!entry.isList() && entry.count() < 2) continue;
    if (!entry.isList() || entry.count() < 3)
      throw FormatError(concat("BrWindowConfig.json: ", name, " wants full screen, layer and priority"));
    // The entry is reset to defaults first, and a value of the wrong kind leaves its default:
    // [true, "x", 3] sets full screen and priority but not the layer.
    CWindowConfigInfo& info = m_windowConfigDic[name] = {};
    if (entry.items()[0].kind() == Json::Kind::Bool) info.isFullScreen = entry.items()[0].boolean();
    if (entry[1].kind() == Json::Kind::Integer) info.layerType = static_cast<BrelmUILayerType>(entry[1].integer());
    if (entry[2].kind() == Json::Kind::Integer) info.prioType = static_cast<BrelmUIPriorityType>(entry[2].integer());
  }
}

void BrelmWindowMgr::InitWindowConfigDic() {
  // Cleared so that a repeated call leaves no rows from an earlier table. If two rows share a
  // window name, the later one stays.
  m_winConfgDic.clear();
  for (const auto& row : TableLoader::Instance()->GetTable<ResWindowConfigList>()) m_winConfgDic[row->windowName] = row;
}

// ---- The end

void BrelmWindowMgr::Reset() {
  // A pause still running would otherwise keep touches switched off after the reset.
  StopWindowPauseTimer();
  // Whoever has hidden the interface has gone with his player.
  OnHideAllUI(false);
  for (const Ptr<BrWindow>& window : GetAllWindow()) {
    if (window) window->CheckWindowIsClosing();
  }
}

void BrelmWindowMgr::Dispose() {
  // Keeps the manager alive until endLife has run, even if the last other owner lets go during
  // disposal.
  const Ptr<BrelmWindowMgr> held(this);
  guard([&] { OnDispose(); });
  TCoreSystem::Dispose();
  // Loads and timers that are still under way reach nobody.
  endLife();
}

void BrelmWindowMgr::OnDispose() {
  // The frames have stopped: the timer would never let touches through again.
  StopWindowPauseTimer();
  ClearWindow(false);
  // ClearWindow spares SceneStay windows, so this second pass closes whatever is left, without
  // exception.
  CloseWindows([](const BrWindow&) { return true; });
  // Closing may only have put windows on the waiting list, or left them hidden for good. Here they
  // are released while the root they hang under still exists.
  for (const Ptr<BrWindow>& window : GetAllWindow()) ReleaseWindow(window);
  preCheckCameraWindowList.clear();
  if (m_uiRootTrans) destroy(m_uiRootTrans->object());
  m_uiRootTrans = m_windowRootTrans = m_uiCameraTrans = nullptr;
  m_uicamera = nullptr;

  UiAnchor::setPositionCallback(nullptr);
  // This and the following lines ask for existing instances only, so that shutting down does not
  // bring a manager back to life.
  if (EventSys::InstanceIfExists()) EventSys::RemoveHander(this);
  if (const auto cameras = SubCameraOffsetMgr::InstanceIfExists()) cameras->Dispose();
  if (const auto layers = BrelmUILayerMgr::InstanceIfExists()) layers->Dispose();
  if (const auto handlers = WindowEventLister::InstanceIfExists()) handlers->Dispose();
  if (const auto textures = TextureManager::InstanceIfExists()) textures->Clear();
  // From here on Init may run again.
  m_InitDone = false;
}

// ---- The screen

int BrelmWindowMgr::GetScreenHeight() const {
  // -1 stands for not measured yet. The first answer is kept, so later calls do not look at the
  // root again.
  if (m_screenHeight == -1) m_screenHeight = uiActiveHeight(m_uiRootTrans);
  return m_screenHeight;
}

int BrelmWindowMgr::GetScreenWidth() const {
  // The width is derived from the height, so both are in the same units, which need not be pixels.
  if (m_screenWidth == -1) m_screenWidth = CreateUIScripts::ScreenWidthAt(GetScreenHeight());
  return m_screenWidth;
}

// The simulated value is returned as it is, while a real one is capped: 44 stays 44, and 132
// becomes 100.
int BrelmWindowMgr::GetUIOffset() {
  if (Constants::GameStart_Instance().EditorRunIphoneX()) return kSimulatedNotch;
  return std::min(NativeUtils::GetWindowOffset(), kWidestNotch);
}

// GetAnchorPostion reads this offset back from UiRoot, so a change shows in the next position
// asked for.
void BrelmWindowMgr::SetUIWidthAdaptationValue(int offset) { UiRoot::setSafeAreaOffset(offset); }

Vector3 BrelmWindowMgr::GetAnchorPostion(int side, const Ptr<Transform>& trans) const {
  return GetAnchorPostion(side, trans, GetScreenWidth(), GetScreenHeight());
}

Vector3 BrelmWindowMgr::GetAnchorPostion(int side, const Ptr<Transform>& trans, int width, int height) {
  return CreateUIScripts::GetAnchorPostion(side, trans, width, height, UiRoot::safeAreaOffset());
}

}  // namespace brelm
