/*
 * Finds out how far the start has come by asking the running game anew at each look. Only the
 * number of reached stages is kept between looks, and the other methods answer from it without
 * asking the game again.
 */
#include "client/Stages.h"

#include "core/start/GameRoot.h"
#include "core/states/GameStateMgr.h"
#include "engine/scene/Scene.h"

namespace brelm {
namespace {

struct Stage {
  const char* text;
  // May be asked while earlier stages do not hold, so each test checks for itself that what it
  // reads is there.
  bool (*isReached)();
};

/// Each one also implies those before it: the first scene, for instance, closes when the login opens.
constexpr Stage kStages[] = {
    {"The first scene is open.", [] { return SceneSet::find("GameRoot") != nullptr; }},
    {"The start-up is through, the game root has taken over.", [] { return GameRoot::Instance() != nullptr; }},
    {"All core systems are ready.", [] { return GameRoot::Instance() && GameRoot::Instance()->m_initSysDone(); }},
    {"The player can log in.",
     [] {
       const auto& states = GameStateMgr::InstanceIfExists();
       return states && states->GetCurStateType() != EGameStateType::StateNone;
     }},
};

constexpr int kStageCount = std::size(kStages);

}  // namespace

bool Stages::AreDone() const { return m_reached == kStageCount; }

std::string Stages::Last() const { return m_reached ? kStages[m_reached - 1].text : "Nothing is open."; }

List<std::string> Stages::Look() {
  // Goes from the last stage back to the first one that holds. A rise from 1 to 3 gives the lines
  // at 1 and 2. A restart that drops it from 4 to 1 gives none but stores 1, so the later lines
  // come again.
  int reached = kStageCount;
  while (reached > 0 && !kStages[reached - 1].isReached()) --reached;
  List<std::string> lines;
  for (int stage = std::min(m_reached, reached); stage < reached; ++stage) lines.add(kStages[stage].text);
  m_reached = reached;
  return lines;
}

}  // namespace brelm
