/*
 * Enters the core systems and binds C++ functions, properties and components to the names that
 * scripts and assets use. registerCore is the only entry: it registers the two systems, connects
 * the battle mathematics to the lockstep switch and then runs one helper for each area. The
 * helpers share no state among themselves. The quoted names are the contract with the outside, so
 * a C++ member can be renamed freely as long as its text stays.
 */
#include "core/CoreModule.h"

#include "core/events/DllBridge.h"
#include "core/events/EventSys.h"
#include "core/pools/M2Utils/ScenePrefabObjectPool.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/start/GameInitializeMgr.h"
#include "core/start/GameRoot.h"
#include "core/start/GameStart.h"
#include "core/start/SplashManager.h"
#include "core/states/GameStateMgr.h"
#include "core/systems/BrMonobehaviour.h"
#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "core/text/LocationManager.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "core/tools/CMonoData.h"
#include "engine/script/ScriptTable.h"
#include "math/LockStepQuery.h"

namespace brelm {
namespace {

// The plus sign turns a lambda without captures into a plain function pointer, from which the
// builder can deduce the parameter types. Such a lambda can hold no state, so each one just passes
// its arguments on to EventSys.
void registerEvents() {
  TypeBuilder<EventSys>("EventSys")
      .function(
          "AddEvent",
          +[](uint32_t event, const Ptr<Object>& param1, const Ptr<Object>& param2) {
            EventSys::AddEvent(event, param1, param2);
          },
          nullptr, nullptr)
      .function(
          "AddEventNow",
          +[](uint32_t event, const Ptr<Object>& param1, const Ptr<Object>& param2) {
            EventSys::AddEventNow(event, param1, param2);
          },
          nullptr, nullptr)
      .function(
          "AddLuaEventHandler", +[](uint32_t event) { EventSys::AddLuaEventHandler(event); })
      .function("RemoveLuaEventHandle", +[](uint32_t event) { EventSys::RemoveLuaEventHandle(event); });
}

// A property given two functions can be read and written, one given a single function can only be
// read. The two switches held in Constants::Shared() are fetched anew at each access, so a script
// sees the present value and its changes reach the C++ code at once.
void registerStart() {
  TypeBuilder<Constants>("Constants")
      .staticProperty(
          "GameStart_Instance", +[] { return toValue(&Constants::GameStart_Instance()).object(); },
          &Constants::SetGameStart)
      .staticProperty("ENABLE_LOCKSTEP_LOG", &Constants::ENABLE_LOCKSTEP_LOG, &Constants::SetENABLE_LOCKSTEP_LOG)
      .staticProperty(
          "ENABLE_STACK_INFO", +[] { return Constants::Shared().ENABLE_STACK_INFO; },
          +[](bool on) { Constants::Shared().ENABLE_STACK_INFO = on; })
      .staticProperty(
          "ENABLE_ASYNC_ACTOR_DEATH", +[] { return Constants::Shared().ENABLE_ASYNC_ACTOR_DEATH; },
          +[](bool on) { Constants::Shared().ENABLE_ASYNC_ACTOR_DEATH = on; });
  TypeBuilder<LocationManager>("LocationManager").function("Init", &LocationManager::Init);
  registerService<SplashManager, TSingleton>("SplashManager").method("StartSplash", &SplashManager::StartSplash);
}

void registerFacts() {
  // The shared configuration is asked at each call, not at registration, so the address need not
  // be known yet when the core is registered.
  TypeBuilder<ClientConfig>("ClientConfig")
      .function("GetNoticeUrl", +[] { return ClientConfig::Shared().GetNoticeUrl(); });
  // Only the target frame rate has a setter; the other facts about the application are for
  // reading.
  TypeBuilder<BrApplication>("BrApplication")
      .staticProperty("platform", &BrApplication::platform)
      .staticProperty("dataPath", &BrApplication::dataPath)
      .staticProperty("devicesName", &BrApplication::devicesName)
      .staticProperty("persistentDataPath", &BrApplication::persistentDataPath)
      .staticProperty("streamingAssetsPath", &BrApplication::streamingAssetsPath)
      .staticProperty("temporaryCachePath", &BrApplication::temporaryCachePath)
      .staticProperty("identifier", &BrApplication::identifier)
      .staticProperty("isDebugBuild", &BrApplication::isDebugBuild)
      .staticProperty("applicationVersion", &BrApplication::applicationVersion)
      .staticProperty("targetFrameRate", &BrApplication::targetFrameRate, &BrApplication::setTargetFrameRate);
}

/// Scripts write numbers among the arguments as they are.
std::vector<std::string> textsOf(const Ptr<ScriptTable>& arguments) {
  std::vector<std::string> texts;
  // Script tables count from 1, so the loop includes the count itself. Each value is boxed and
  // turned into text: a table of 7 and "abc" gives "7" and "abc", and an empty table gives an
  // empty list.
  for (int i = 1, count = arguments->length(); i <= count; ++i) texts.push_back(toText(boxed(arguments->get(i))));
  return texts;
}

/// A text is named by its number or given as it is, its arguments are one number or a list.
void registerTexts() {
  // All five forms share one name and differ only in their parameter types: a number or a text
  // first, then nothing, a number or a table. A new form must differ in types as well. There is
  // none for a text alone, and both table forms go through textsOf.
  TypeBuilder<TextData>("TextData")
      .function(
          "GetText", +[](int id) { return TextData::GetText(id); })
      .function(
          "GetText", +[](int id, int argument) { return TextData::GetText(id, argument); })
      .function(
          "GetText",
          +[](int id, const Ptr<ScriptTable>& arguments) { return TextData::GetText(id, textsOf(arguments)); })
      .function(
          "GetText", +[](const std::string& text, int argument) { return TextData::GetText(text, argument); })
      .function(
          "GetText", +[](const std::string& text, const Ptr<ScriptTable>& arguments) {
            return TextData::GetText(text, textsOf(arguments));
          });
}

void registerHooks() {
  // These are bound by address without a lambda, so the builder takes the signature from the
  // function itself. An overload added to one of them in DllBridge would make its address
  // ambiguous here.
  TypeBuilder<DllBridge>("DllBridge")
      .function("InjectionTextCallback", &DllBridge::InjectionTextCallback)
      .function("InjectionAudioCallback", &DllBridge::InjectionAudioCallback)
      .function("InjectionSkipCallback", &DllBridge::InjectionSkipCallback)
      .function("InjectorGetTextForLabel", &DllBridge::InjectorGetTextForLabel)
      .function("TextPlayableCallback", &DllBridge::TextPlayableCallback)
      .function("AudioPlayableCallback", &DllBridge::AudioPlayableCallback)
      .function("SkipPlayableCallback", &DllBridge::SkipPlayableCallback)
      .function("GetTextForLabel", &DllBridge::GetTextForLabel);
}

void registerComponents() {
  registerComponent<BrMonobehaviour>("BrMonobehaviour")
      .field("m_isDestroy", &BrMonobehaviour::m_isDestroy)
      .method("Init", &BrMonobehaviour::Init);
  // GameStart and GameRoot register themselves, so their exposed members are listed with those
  // classes and not here.
  GameStart::Register();
  GameRoot::Register();
  registerComponent<CMonoData>("CMonoData").field("m_intParams", &CMonoData::m_intParams);
  // The registered name spells the namespaces with dots, so moving the class to another namespace
  // must not change this text.
  registerComponent<M2Utils::Pool::ScenePrefabObjectPool>("M2Utils.Pool.ScenePrefabObjectPool")
      .field("Prefab", &M2Utils::Pool::ScenePrefabObjectPool::Prefab);
}

}  // namespace

// LockStepQuery receives the function LockStep::IsOn itself, not its present result, so the answer
// may still change after registration.
void registerCore() {
  RegisterSystem<GameStateMgr>();
  TypeBuilder<GameStateMgr>("GameStateMgr")
      .staticProperty("Instance", &GameStateMgr::Instance)
      .method("GetCurStateType", &GameStateMgr::GetCurStateType);
  // Unlike GameStateMgr, this system gets no script name here.
  RegisterSystem<GameInitializeMgr>();
  // The numbers of a battle stand below all that knows which map it is fought on.
  LockStepQuery::Install(&LockStep::IsOn);
  registerEvents();
  registerStart();
  registerFacts();
  registerTexts();
  registerHooks();
  registerComponents();
}

}  // namespace brelm
