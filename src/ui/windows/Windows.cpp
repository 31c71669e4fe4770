/*
 * Describes the window classes to the type registry, so that scripts can reach them by name.
 * registerWindows goes through enums, window settings, views, managers, widget events and
 * BrelmUITools in that order. Each step pairs a text name with a C++ pointer; the text is what
 * scripts see, so it has to stay when a C++ member is renamed. Values after a pointer line up with
 * its last parameters, as false and 0 do with Untouched and colorSet of SetGray. The code keeps no
 * state of its own.
 */
#include "ui/windows/Windows.h"

#include "core/systems/ByName.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentClass.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/controls/UiInputField.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/layout/UiLayout.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiTexture.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/BrelmUIEventComponent.h"
#include "ui/events/WindowEventLister.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/LuaAdapters.h"
#include "ui/windows/notices/ConsentWindows.h"
#include "ui/windows/notices/PhoneCannotPlayWindow.h"
#include "ui/windows/notices/SplashWindow.h"

namespace brelm {
namespace {

using AnyNode = const Ptr<Transform>&;
using AnyObject = const Ptr<SceneObject>&;
using AnyText = const std::string&;

/// One of the overloads of a name, by its parameters.
template <class... A>
struct Taking {
  // Takes ordinary and static functions. Given an overloaded name, the compiler tries each
  // overload against A and keeps the one with exactly these parameters, while R is deduced. No
  // conversions take part, so taking<AnyText, int> can't pick the overload that wants a string,
  // and a list that fits no overload doesn't compile.
  template <class R>
  constexpr auto operator()(R (*function)(A...)) const {
    return function;
  }
  // Takes methods, with their class deduced as well. The pointer type has no const in it, so a
  // const method doesn't match and would need a cast.
  template <class R, class C>
  constexpr auto operator()(R (C::*method)(A...)) const {
    return method;
  }
};
// One ready object for each parameter list, so that a call reads taking<AnyText,
// bool>(&View::GetTrans). It has to stay constexpr: registerViewBase uses a result of it as a
// template argument of AsMethod, and that must be known at compile time.
template <class... A>
constexpr Taking<A...> taking;

// For enums whose numbers have gaps or don't start at 0, such as BrelmUILayerType, where 5 is
// followed by 7. registerEnum is given names without numbers, so here it serves enums that count
// up from 0.
template <class E>
void registerNumbers(const char* name, std::initializer_list<std::pair<const char*, int>> members) {
  TypeBuilder<E> type(name);
  // The numbers in the lists are plain ints and the cast accepts them as they are, so the compiler
  // doesn't compare them with the enum. A value changed in WindowTypes.h has to be changed in its
  // list too.
  for (const auto& [member, number] : members) type.constant(member, static_cast<E>(number));
}

void registerWindowSettings() {
  using Attr = BrelmUIAttr;
  registerComponent<DisableUILayerApply>("DisableUILayerApply").needs<UiPanel>();
  // Several text names differ from their members, such as StayStyle for _StayStyle and
  // IsReleaseNow for m_isReleaseNow, so search for both when you change one. The open, close and
  // normal tween lists are plain fields, while the pause and resume lists and
  // NormalTweenerContainer are given out for reading only.
  registerComponent<Attr>("BrelmUIAttr")
      .field("luaFilePath", &Attr::luaFilePath)
      .field("IsFullScreen", &Attr::isFullScreen)
      .field("PriorityType", &Attr::priorityType)
      .field("LayerType", &Attr::layerType)
      .field("StayStyle", &Attr::_StayStyle)
      .field("IsAllwaysExists", &Attr::isAllwaysExists)
      .field("BPlayOpenTween", &Attr::bPlayOpenTween)
      .field("NeedBlurEffect", &Attr::needBlurEffect)
      .field("IsSyncLoadUI", &Attr::m_isSyncLoadUI)
      .field("IsReleaseNow", &Attr::m_isReleaseNow)
      .field("OpenTweenerList", &Attr::openTweenerList)
      .field("CloseTweenerList", &Attr::closeTweenerList)
      .field("OpenCloseTweenerList", &Attr::openCloseTweenerList)
      .field("NormalTweenerList", &Attr::normalTweenerList)
      .field("CloseTweenerTimer", &Attr::closeTweenerTimer)
      .readOnly("PauseTweenerList", &Attr::pauseTweenerList)
      .readOnly("ResumeTweenerList", &Attr::resumeTweenerList)
      .readOnly("PauseResumeTweenerList", &Attr::pauseResumeTweenerList)
      .readOnly("NormalTweenerContainer", &Attr::normalTweenerContainer)
      .method("PlayUITweenByType", &Attr::PlayUITweenByType)
      .method("CacheUIPanelDepth", &Attr::CacheUIPanelDepth)
      .method("SetPanelDepth", &Attr::SetPanelDepth);
}

/// Scripts call these on the class BaseUIViewComponent.
void registerViewChores() {
  using Chores = ViewChores;
  // AddUIInputChangeCB and AddUIInputSubmitCB return such an entry, so the type needs a name. No
  // members are listed for it, which leaves a script nothing to read or change on it.
  TypeBuilder<UiCallbacks::Entry>("UiCallbackEntry");
  // These are functions rather than methods: they get the node or input field as an argument and
  // need no view. Where a name is listed twice, the parameter types tell the entries apart, as
  // with ShowChild by text or by node. The plus before the GetTrans lambda turns it into an
  // ordinary function pointer, which is possible because it captures nothing.
  registerComponent<Chores>("ViewChores")
      .function(
          "GetTrans", +[](AnyNode trans, AnyText name) { return BrelmUITools::GetTrans(trans, name); })
      .function("SetActive", &Chores::SetActive, true)
      .function("Show", &Chores::Show, true)
      .function("ShowByAlpha", &Chores::ShowByAlpha)
      .function("ShowChild", taking<AnyNode, AnyText, bool>(&Chores::ShowChild))
      .function("ShowChild", taking<AnyNode, AnyNode, bool, AnyNode>(&Chores::ShowChild), nullptr)
      .function("SetLabel", taking<AnyNode, AnyText>(&Chores::SetLabel))
      .function("SetLabel", taking<AnyNode, int>(&Chores::SetLabel))
      .function("LoadUISpriteNew", &Chores::LoadUISpriteNew, "", false)
      .function("SetColor", &Chores::SetColor, false)
      .function("GetColor", &Chores::GetColor, false)
      .function("SetLabelGradientByColorStr", &Chores::SetLabelGradientByColorStr)
      .function("AddUIInputChangeCB", &Chores::AddUIInputChangeCB, false)
      .function("AddUIInputSubmitCB", &Chores::AddUIInputSubmitCB, false)
      .function("RemoveUIInputChangeCB", &Chores::RemoveUIInputChangeCB)
      .function("RemoveUIInputSubmitCB", &Chores::RemoveUIInputSubmitCB);
}

void registerViewBase() {
  using View = BaseUIViewComponent;
  using Callback = const View::ViewCallback&;
  // ViewChores is named as the base, and what is listed here is called on a view. The overloads
  // that take a text need one, since GetTrans looks the name up for that view. AsMethod wraps
  // functions that take a node, so that they can be listed as methods beside the others. The false
  // and 0 of SetGray mean that the collider is left on and that colorSet is 0, which turns
  // pictures black while labels without a bitmap font get kGrayText.
  registerComponent<View, ViewChores>("BaseUIViewComponent")
      .property("m_currentTrans", &View::m_currentTrans)
      .field("m_visible", &View::m_visible)
      .field("m_curWindowName", &View::m_curWindowName)
      .field("m_viewOptEnum", &View::m_viewOptEnum)
      .field("isDestroy", &View::isDestroy)
      .method("DisableSelf", &View::DisableSelf, false, nullptr)
      .method("PlayOpenTweens", &View::PlayOpenTweens, nullptr, false)
      .method("PlayNormalTweenByGameObject", taking<AnyNode, bool, bool>(&View::PlayNormalTweenByGameObject), true,
              true)
      .method("PlayNormalTweenByGameObject",
              taking<AnyObject, bool, bool, Callback>(&View::PlayNormalTweenByGameObject), true, true, nullptr)
      .method("PlayItemTweenByGameObject", &View::PlayItemTweenByGameObject, true, true, nullptr)
      .method("InitItemTweens", &View::InitItemTweens)
      .method("AddDynamicTweens", &View::AddDynamicTweens)
      .method("GetTrans", taking<AnyText, bool>(&View::GetTrans), false)
      .method("GetTrans", static_cast<Ptr<Transform> (View::*)(AnyText, AnyText)>(&View::GetTrans))
      .method("SetActive", taking<AnyText, bool, bool>(&View::SetActive), true)
      .method("Show", taking<AnyText, bool, bool>(&View::Show), true)
      .method("SetLabel", taking<AnyText, AnyText>(&View::SetLabel))
      .method("SetLabel", taking<AnyText, int>(&View::SetLabel))
      .method("SetLabel", &View::AsMethod<taking<AnyNode, int>(&ViewChores::SetLabel), AnyNode, int>)
      .method("SetGray", taking<AnyText, bool, bool, float>(&View::SetGray), false, 0)
      .method("SetGray", taking<AnyNode, bool, bool, float>(&View::SetGray), false, 0)
      .method("SetTransGray", &View::SetTransGray, false, 0)
      .method("Settouched", &View::AsMethod<&View::Settouched, AnyNode, bool>, false)
      .method("SetUntouchable", &View::AsMethod<&View::SetUntouchable, AnyNode, bool>, false)
      .method("SetFillSprite", &View::AsMethod<&View::SetFillSprite, AnyNode, float, bool>, false)
      .method("SetFillTexture", &View::AsMethod<&View::SetFillTexture, AnyNode, float, bool>, false)
      .method("SetSlider", &View::AsMethod<&View::SetSlider, AnyNode, float>)
      .method("SetSpriteColor", &View::AsMethod<&View::SetSpriteColor, AnyNode, float, float, float>)
      .method("SetPosRotationAndScale",
              &View::AsMethod<&View::SetPosRotationAndScale, AnyNode, float, float, float, float, float, float, float>);
}

void registerViews() {
  // Bases go before the classes that name them: ViewChores, then BaseUIViewComponent, then
  // BrWindow, then the adapters and notice windows. Put a new view class after its base.
  registerViewChores();
  registerViewBase();
  registerComponent<BrWindow, BaseUIViewComponent>("BrWindow")
      .method("isOepnTheWindow", &BrWindow::isOepnTheWindow)
      .method("RegisterNewView", &BrWindow::RegisterNewView, "", false)
      .method("EnableNewView", &BrWindow::EnableNewView, nullptr)
      .method("SetViewActive", &BrWindow::SetViewActive)
      .method("CloseNewView", &BrWindow::CloseNewView);
  // Lists nothing of its own; what a script can call on it comes from BrWindow and the classes
  // above that.
  registerComponent<LuaWindowAdapter, BrWindow>("LuaWindowAdapter");
  // This adapter is a view and not a window, so its base is BaseUIViewComponent and the methods of
  // BrWindow don't come with it. BrWindow_EnableNewView is therefore listed separately. Setting
  // m_scriptEnv goes through SetScriptEnv instead of writing a member directly.
  registerComponent<LuaViewAdapter, BaseUIViewComponent>("LuaViewAdapter")
      .property("m_scriptEnv", &LuaViewAdapter::m_scriptEnv, &LuaViewAdapter::SetScriptEnv)
      .method("BrWindow_EnableNewView", &LuaViewAdapter::BrWindow_EnableNewView);

  // The notice windows are registered with their base alone, so scripts see them as any other
  // BrWindow.
  registerComponent<SplashWindow, BrWindow>("SplashWindow");
  registerComponent<PhoneCannotPlayWindow, BrWindow>("PhoneCannotPlayWindow");
  registerComponent<UserProtocolPrivacyUIWindow, BrWindow>("UserProtocolPrivacyUIWindow");
  registerComponent<UserAgreementPrivacyProtectionUIWindow, BrWindow>("UserAgreementPrivacyProtectionUIWindow");
}

void registerWindowManagers() {
  using Windows = BrelmWindowMgr;
  // GetUIOffset and SetUIWidthAdaptationValue are listed as functions and so need no manager
  // object; the other calls are made on the manager itself. The false after LoadUIView falls on
  // its last parameter.
  registerService<Windows, TCoreSystem>("BrelmWindowMgr")
      .field("m_uicamera", &Windows::m_uicamera)
      .method("InitWindowConfigDic", &Windows::InitWindowConfigDic)
      .method("LoadUIView", &Windows::LoadUIView, false)
      .method("GetWindow", &Windows::GetWindow)
      .method("GetWindowLua", &Windows::GetWindowLua)
      .method("GetViewLua", &Windows::GetViewLua)
      .method("CloseAllPopWindows", &Windows::CloseAllPopWindows)
      .method("CloseAllPopWindowExcept", &Windows::CloseAllPopWindowExcept)
      .method("ClearWindow", &Windows::ClearWindow)
      .method("ResetUIPanelDepth", &Windows::ResetUIPanelDepth)
      .method("ReloadLuaWindowScript", &Windows::ReloadLuaWindowScript)
      .method("GetScreenWidth", &Windows::GetScreenWidth)
      .method("GetScreenHeight", &Windows::GetScreenHeight)
      .function("GetUIOffset", &Windows::GetUIOffset)
      .function("SetUIWidthAdaptationValue", &Windows::SetUIWidthAdaptationValue);
  // Registered through TSingleton, while the managers before and after it go through TCoreSystem.
  registerService<BrelmUILayerMgr, TSingleton>("BrelmUILayerMgr")
      .method("ApplyViewLayer", &BrelmUILayerMgr::ApplyViewLayer)
      .method("CheckTopWindowIsMain", &BrelmUILayerMgr::CheckTopWindowIsMain)
      .method("GetGuideTopWindowName", &BrelmUILayerMgr::GetGuideTopWindowName)
      .method("GetWindowUILayerType", &BrelmUILayerMgr::GetWindowUILayerType);
  registerService<BrelmUIManager, TCoreSystem>("BrelmUIManager")
      .method("GetWindowRootTrans", &BrelmUIManager::GetWindowRootTrans)
      .method("GetUICameraTrans", &BrelmUIManager::GetUICameraTrans)
      .method("GetUICamera", &BrelmUIManager::GetUICamera);
}

void registerWidgetEvents() {
  // The data that handlers get along with the widget: a number, a text and an object, each of
  // which a script can read and write as a field.
  TypeBuilder<UIEventData>("UIEventData")
      .field("IntParam", &UIEventData::IntParam)
      .field("StrParam", &UIEventData::StrParam)
      .field("ObjParam", &UIEventData::ObjParam);
  // The order of the names matters, because no numbers are given. Counted from 0, Click is 1,
  // Press is 2 and Drag is 4, and the mixed names stand at the sums: ClickAndPress at 3,
  // ClickAndDrag at 5, PressAndDrag at 6 and All at 7. A name put in between would shift the later
  // ones and break these sums.
  registerEnum<BrelmUIEventTiggerType>("BrelmUIEventTiggerType", {"None", "Click", "Press", "ClickAndPress", "Drag",
                                                                  "ClickAndDrag", "PressAndDrag", "All"});
  // The two nullptr values fall on the last two parameters of SetEventData. The enum is registered
  // just before, as EventTiggerType is a field of that kind.
  registerComponent<UIBrEventTigger>("UIBrEventTigger")
      .field("EventTiggerType", &UIBrEventTigger::eventTiggerType)
      .method("SetEventData", &UIBrEventTigger::SetEventData, nullptr, nullptr);
  using Lister = WindowEventLister;
  registerService<Lister, TSingleton>("WindowEventLister")
      .method("RegisterOnClick", &Lister::RegisterOnClick)
      .method("UnRegisterClick", &Lister::UnRegisterClick)
      .method("RegisterOnPress", &Lister::RegisterOnPress)
      .method("RegisterOnSelect", &Lister::RegisterOnSelect)
      .method("RegisterOnDragStart", &Lister::RegisterOnDragStart)
      .method("RegisterOnDragEnd", &Lister::RegisterOnDragEnd)
      .method("RegisterOnDrag", &Lister::RegisterOnDrag);

  using Area = BrelmUIEventComponent;
  using View = const Area::View&;
  using Size = const Vector2&;
  using Plain = const Area::VoidCallback&;
  using Dragged = const Area::VectorCallback&;
  // Has no members listed; it gives a name to the listener type of the event component registered
  // next.
  TypeBuilder<BrelmUIEventListener>("BrelmUIEventListener");
  // Create has three forms. The shortest takes one plain callback; the other two take a drag
  // callback and two plain ones, and differ only in naming the widget by node or by text.
  // AddDragCallBack is the script name of InitCBs, so a search for it in the C++ class finds
  // nothing. m_listeners belongs to the class and is shared by its components, while
  // m_currentDragLister belongs to one component.
  registerComponent<Area>("BrelmUIEventComponent")
      .function("Create", taking<View, AnyNode, Size, Plain>(&Area::Create))
      .function("Create", taking<View, AnyNode, Size, Dragged, Plain, Plain>(&Area::Create))
      .function("Create", taking<View, AnyText, Size, Dragged, Plain, Plain>(&Area::Create))
      .function("CreatePress", &Area::CreatePress)
      .function("AddDragCallBack", &Area::InitCBs)
      .staticProperty("m_listeners", &Area::m_listeners)
      .field("m_currentDragLister", &Area::m_currentDragLister)
      .method("Init", &Area::Init)
      .method("Release", &Area::Release);
}

/// Scripts give two colours channel by channel.
template <class Widget, void (*set)(const Ptr<Widget>&, const Color&, const Color&)>
void gradientByChannels(const Ptr<Widget>& widget, float r, float g, float b, float a, float toR, float toG, float toB,
                        float toA) {
  set(widget, {r, g, b, a}, {toR, toG, toB, toA});
}

void registerUITools() {
  using Tools = BrelmUITools;
  // gradientByChannels takes eight floats, the first four for one colour and the last four for the
  // other, and hands both to the setter given as a template argument. The type of that argument
  // also picks the right overload of the setter, so taking isn't needed here.
  constexpr auto labelGradient = &gradientByChannels<UiLabel, &Tools::SetLabelGradientColor>;
  // SetWidgetGradientColor is listed four times: for a label and for a sprite, each with colours
  // as channels or as text. The two label entries are the same functions that stand under the
  // SetLabelGradientColor names, so a change to one of them shows under both names.
  TypeBuilder<Tools>("BrelmUITools")
      .function("GetLuaWindowIsReload", &Tools::GetLuaWindowIsReload)
      .function("SetActive", taking<AnyNode, bool, bool>(&Tools::SetActive), true)
      .function("SetActive", taking<AnyObject, bool>(&Tools::SetActive))
      .function("SetWidgetAlpha", &Tools::SetWidgetAlpha)
      .function("SetWidgetColor", &Tools::SetWidgetColor)
      .function("SetWidgetColorByStr", &Tools::SetWidgetColorByStr)
      .function("SetDepth", taking<const Ptr<UiWidget>&, int>(&Tools::SetDepth))
      .function("SetDepth", taking<const Ptr<UiPanel>&, int>(&Tools::SetDepth))
      .function("ResetUIPanelDepth", &Tools::ResetUIPanelDepth)
      .function("RepositionGrid", &Tools::RepositionGrid)
      .function("SetSlider", taking<const Ptr<UiProgressBar>&, float>(&Tools::SetSlider))
      .function("SetSlider", taking<const Ptr<UiSprite>&, float>(&Tools::SetSlider))
      .function("SetLabel", taking<AnyNode, AnyText>(&Tools::SetLabel))
      .function("SetLabel", taking<const Ptr<UiLabel>&, AnyText>(&Tools::SetLabel))
      .function("SetLabelGradientColor", labelGradient)
      .function("SetLabelGradientColorByStr", &Tools::SetLabelGradientColorByStr)
      .function("SetWidgetGradientColor", labelGradient)
      .function("SetWidgetGradientColor", &Tools::SetLabelGradientColorByStr)
      .function("SetWidgetGradientColor", &gradientByChannels<UiSprite, &Tools::SetWidgetGradientColor>)
      .function("SetWidgetGradientColor",
                taking<const Ptr<UiSprite>&, AnyText, AnyText>(&Tools::SetWidgetGradientColor))
      .function("SetUITexture", &Tools::SetUITexture, false, nullptr, JobPriority::UI_Normal, false)
      .function("SetVerUpdateUITexture", &Tools::SetVerUpdateUITexture, false)
      .function("SetUISprite", &Tools::SetUISprite, "", false)
      .function("TweenerSample", &Tools::TweenerSample);
}

}  // namespace

void registerWindowTypes() {
  // These numbers must equal those in WindowTypes.h. There is no layer 6, so a list of names alone
  // would give NetWorkLayer the wrong number.
  registerNumbers<BrelmUILayerType>("BrelmUILayerType", {{"RecycledLayer", 0},
                                                         {"SceneLayer", 1},
                                                         {"MainLayer", 2},
                                                         {"NormalLayer", 3},
                                                         {"SysInfoLayer", 4},
                                                         {"GuideLayer", 5},
                                                         {"NetWorkLayer", 7}});
  // The names stand in the order of the enum, where Close is 0, Stay is 1 and SceneStay is 2, so
  // they need no numbers.
  registerEnum<BrelmUIStayType>("BrelmUIStayType", {"Close", "Stay", "SceneStay"});
  // The values are single bits and can be added up: RessType_Always with FULL_SCREEN is 1 + 8 = 9.
  // A new option needs a free bit and not the next number.
  registerNumbers<BrelmViewOption>("BrelmViewOption",
                                   {{"RessType_Always", 1}, {"RessType_Never", 4}, {"FULL_SCREEN", 8}});
  // Scripts compare these as numbers, so the gaps count. Prio_NormalLayer is 60 and
  // Prio_SysInfoLayer is 80, which leaves room for the finer steps 61 to 69 without moving any
  // layer. A new step must get a number between its neighbours here and in the enum.
  registerNumbers<BrelmUIPriorityType>("BrelmUIPriorityType", {{"Prio_RecycledLayer", 0},
                                                               {"Prio_SceneLayer", 20},
                                                               {"Prio_MainLayer", 40},
                                                               {"Prio_NormalLayer", 60},
                                                               {"Prio_NormalLayer_CreateCharacter", 61},
                                                               {"Prio_NormalLayer_BuildingFinish", 62},
                                                               {"Prio_NormalLayer_GetItem", 63},
                                                               {"Prio_NormalLayer_BuildingFinishSotry", 64},
                                                               {"Prio_NormalLayer_LevelUp", 65},
                                                               {"Prio_NormalLayer_GetPosition", 66},
                                                               {"Prio_MovieLayer", 67},
                                                               {"Prio_PlayerScoreChanges_Layer", 68},
                                                               {"Prio_ScoreChanges_Layer", 69},
                                                               {"Prio_SysInfoLayer", 80},
                                                               {"Prio_SysInfoLayer_SystemOpen", 81},
                                                               {"Prio_PopFaceLayer", 100},
                                                               {"Prio_GuideLayer", 120},
                                                               {"Prio_NetWorkLayer", 140}});
}

void registerWindows() {
  // Enums go first, ahead of BrelmUIAttr and its LayerType, PriorityType and StayStyle fields.
  // Keep a new enum in this step, so that it is known before the classes that use it.
  registerWindowTypes();
  registerWindowSettings();
  registerViews();
  registerWindowManagers();
  registerWidgetEvents();
  registerUITools();
}

}  // namespace brelm
