#include "client/Session.h"

#include <atomic>
#include <cstdio>
#include <thread>

#include "battle/triggers/SceneTriggerComponent.h"
#include "client/Errands.h"
#include "client/Modules.h"
#include "client/StoredQuality.h"
#include "core/logging/LogTopics.h"
#include "core/settings/Constants.h"
#include "core/start/GameStart.h"
#include "core/time/LockStep.h"
#include "engine/base/Random.h"
#include "engine/base/Threads.h"
#include "engine/device/Device.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/picture/FramePicture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/FrameTimes.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "lua/CacheLuaVariable.h"
#include "net/CNetSys.h"
#include "net/lockstep/LockStepManager.h"
#include "net/tcp/TCPNetMgr.h"
#include "update/RestartMgr.h"
#include "view/input/ThirdInputMgr.h"

namespace brelm {
namespace {

/// The signal may arrive on any thread.
std::atomic<bool> isInterrupted{false};

/// A start that has logged an error and stands still for so long has failed.
constexpr auto kPatience = std::chrono::seconds(3);

bool waitsForServer() {
  const Ptr<TCPNetMgr> link = CNetSys::LogicNetMgr();
  return link && (link->m_isConnecting || link->BlockState() != TCPNetMgr::EBLOCKSTATE::normal || LockStep::IsOn());
}

/// This machine has keys where a phone has a gamepad, to which the client goes back at every login and change of focus.
void useKeyboard() {
  const Ptr<ThirdInputMgr>& devices = ThirdInputMgr::InstanceIfExists();
  if (devices && !RestartMgr::Restarting()) devices->SwitchInput(THIRD_INPUT_TYPE::KEYWORD);
}

void say(const std::string& line) {
  std::printf("%s\n", line.c_str());
  std::fflush(stdout);
}
void sayWithFrame(const std::string& line) { say(concat("Frame ", Clock::frameCount(), ": ", line)); }

}  // namespace

Session::Session(const Options& options)
    : m_options(options), m_listener([this](const Log::Line& line) { Note(line); }) {
  MainThread::claim();
  FileStore::setFolder(FileStore::Folder::Package, options.package);
  // A script always finds the client as it was installed.
  if (!options.data.empty() && options.autoplay.empty())
    FileStore::setFolder(FileStore::Folder::Persistent, options.data);
  Layers::load(FileStore::read(options.package + "/layers.txt"));
  registerScene();
  registerDevice();
  registerModules();
  LogTopics::Shared().Ask(options.log);
  Constants::SetENABLE_LOCKSTEP_LOG(LogTopics::Shared().lockstep);
  if (LogTopics::Shared().times) FrameTimes::start();
  storeHighQuality();
  if (!options.autoplay.empty()) storeDeviceRating();
  if (!options.autoplay.empty()) {
    // Two clients draw the same battles, but each plays in its own way.
    Random::seed(options.seed + (options.join.empty() ? 0 : 1));
    Clock::manual();
    const Delegate<int()> errors = [this] { return Errors(); };
    m_autoplay.emplace(options, &sayWithFrame, errors, m_standIn);
  }
  const bool isSeen = options.watch || (options.autoplay.empty() && !options.headless && Desktop::isThere());
  if (isSeen) m_desktop.emplace("Brelm");
  // It ends in a question to a person.
  if (!isSeen || m_autoplay) GameStart::SkipSplash();
  if (!options.picture.empty()) FramePicture::prepare();
  if (!SceneSet::open("GameRoot")) throw IoError("The package in " + options.package + " has no first scene");
  Log::addListener(m_listener);
}

Session::~Session() { Log::removeListener(m_listener); }

void Session::Interrupt() { isInterrupted = true; }

int Session::Run() {
  m_lastProgress = m_nextFrame = std::chrono::steady_clock::now();
  while (!Engine::hasQuit() && !isInterrupted && m_frames != m_options.frames && RunFrame()) PassTime();
  say(concat("The client ends after ", m_frames, " frames."));
  if (!m_options.picture.empty()) FramePicture::save(m_options.picture);
  HandOverLogs();
  // Whoever still works beside the frames has to end before the program does.
  if (!Engine::hasQuit()) {
    Engine::quit();
    Engine::frame();
  }
  const std::string verdict = Verdict();
  if (!verdict.empty()) say(verdict);
  return verdict.empty() ? 0 : 1;
}

bool Session::RunFrame() {
  m_desktop ? m_desktop->frame() : Engine::frame();
  ++m_frames;
  if (Engine::hasQuit()) return false;
  for (const std::string& stage : m_stages.Look()) {
    m_lastProgress = std::chrono::steady_clock::now();
    if (!m_autoplay) sayWithFrame(stage);
  }
  if (HasStartFailed()) return false;
  m_hasStarted |= m_stages.AreDone();
  useKeyboard();
  if (!m_autoplay) return true;
  return guard([&] { m_hasPlayedToTheEnd = !m_autoplay->Step(); }) && !m_hasPlayedToTheEnd;
}

/// Until the next frame is due at the rate that the game wants.
void Session::PassTime() {
  const int wanted = DeviceFacts::current().targetFrameRate, rate = wanted > 0 ? wanted : 60;
  if (m_autoplay) awaitErrands(), Clock::advance(1.0 / rate);
  if (m_autoplay && m_autoplay->Pace(rate) && !m_desktop) return;
  // A script hurries, except while it depends on a server, whose clock is the machine's.
  if (m_autoplay && !m_desktop && !waitsForServer()) return;
  // A script's clock goes by frames: while it is watched, those that a slow picture has held up are made up for.
  const std::chrono::seconds arrears(m_autoplay && m_desktop ? 1 : 0);
  m_nextFrame =
      std::max(m_nextFrame + std::chrono::microseconds(1'000'000 / rate), std::chrono::steady_clock::now() - arrears);
  std::this_thread::sleep_until(m_nextFrame);
}

/// Of the battle that goes on; and of those that have been, since a script's folder goes with the process.
void Session::HandOverLogs() const {
  if (FrameTimes::isOn()) say(FrameTimes::report());
  if (const auto& triggers = CacheLuaVariable::Shared().m_triggerComponent) triggers->HandleTriggerLog();
  if (!LogTopics::Shared().lockstep || !m_autoplay || m_options.data.empty()) return;
  if (const auto& battles = LockStepManager::InstanceIfExists()) battles->FlushFile();
  const std::string from = FileStore::folder(FileStore::Folder::Persistent) + "/LockStep",
                    to = m_options.data + "/LockStep";
  if (!FileStore::isFolder(from)) return;
  for (const std::string& file : FileStore::list(from))
    FileStore::write(concat(to, "/", file), FileStore::read(concat(from, "/", file)));
  say("The logs of the lockstep battles are in " + to);
}

void Session::Note(const Log::Line& line) {
  if (line.kind != Log::Kind::Error && line.kind != Log::Kind::Exception) return;
  const std::lock_guard lock(m_lock);
  if (m_errors++ == 0) m_firstError = line.text.substr(0, line.text.find('\n'));
}

int Session::Errors() const {
  const std::lock_guard lock(m_lock);
  return m_errors;
}

bool Session::HasStartFailed() const {
  // The start asks a player what to do about an error, and waits for his answer.
  if (m_desktop && !m_autoplay && !m_options.frames) return false;
  const std::lock_guard lock(m_lock);
  if (m_errors == 0 || m_hasStarted) return false;
  return m_stages.AreDone() || std::chrono::steady_clock::now() - m_lastProgress > kPatience;
}

std::string Session::Verdict() const {
  const std::lock_guard lock(m_lock);
  const std::string first = m_errors ? concat("; the first error: ", m_firstError) : "";
  const bool isChecked = m_options.frames || m_autoplay;
  if (!m_hasStarted && (m_errors || isChecked))
    return concat("The start has failed (last stage: \"", m_stages.Last(), "\")", first);
  if (m_autoplay && !m_hasPlayedToTheEnd) return concat("The script has not come to its end", first);
  return isChecked && m_errors ? concat(m_errors, " errors were logged", first) : "";
}

}  // namespace brelm
