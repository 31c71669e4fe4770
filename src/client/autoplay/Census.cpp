/*
 * Counts what the process holds and returns the numbers by name, so that two moments can be
 * compared. It collects the scripts' garbage first, so that objects released by that do not enter
 * the later counts. The numbers of threads and open files come from Linux's /proc.
 */
#include "client/autoplay/Census.h"

#include <filesystem>

#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptEnvironment.h"
#include "lua/CLuaSys.h"

namespace brelm {
namespace {

int64_t entriesOf(const char* folder) {
  // The iterator holds a descriptor of its own while it counts, so open files come out one higher
  // each time, which cancels out in a comparison.
  return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
}

int64_t componentsInScenes() { return SceneObject::findComponents<Component>(/*inactiveToo=*/true).count(); }

int64_t memoryOfScripts() {
  ScriptEnvironment& scripts = *CLuaSys::Instance()->LuaEnv();
  // What a collected handle has held is free for the next collection only.
  for (int pass = 0; pass < 2; ++pass) scripts.collectGarbage(), scripts.tick();
  return scripts.memory();
}

}  // namespace

OrderedMap<std::string, int64_t> takeCensus() {
  OrderedMap<std::string, int64_t> census;
  // First, since it lets go of objects.
  census["bytes of scripts"] = memoryOfScripts();
  census["objects"] = Object::inMemory();
  census["components"] = componentsInScenes();
  census["handlers"] = EventSys::Instance()->HandlerCount();
  census["timers"] = TimerSys::Instance()->WaitingCount();
  census["threads"] = entriesOf("/proc/self/task");
  census["open files"] = entriesOf("/proc/self/fd");
  return census;
}

}  // namespace brelm
