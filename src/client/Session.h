#pragma once
#include <chrono>
#include <mutex>
#include <optional>

#include "client/Options.h"
#include "client/Stages.h"
#include "client/autoplay/Autoplay.h"
#include "engine/desktop/Desktop.h"
#include "standin/StandIn.h"

namespace brelm {

/// One run of the client, from the first scene to the last frame.
class Session {
 public:
  /// Does what the platform does before a program's first scene. Throws when the package cannot be used.
  explicit Session(const Options& options);
  ~Session();

  /// Runs frames until the player, the script or the count of frames ends it, or the start has failed. Gives the
  /// program's exit code; a failure is told in one sentence.
  int Run();
  /// From a signal: the run ends after this frame.
  static void Interrupt();

 private:
  bool RunFrame();
  void PassTime();
  void HandOverLogs() const;
  void Note(const Log::Line& line);
  /// Empty when all is well.
  std::string Verdict() const;
  int Errors() const;
  bool HasStartFailed() const;

  const Options& m_options;
  /// It is there whether the package names it or not.
  standin::StandIn m_standIn;
  Stages m_stages;
  std::optional<Desktop> m_desktop;
  std::optional<Autoplay> m_autoplay;
  bool m_hasStarted = false, m_hasPlayedToTheEnd = false;
  int m_frames = 0;
  std::chrono::steady_clock::time_point m_nextFrame, m_lastProgress;

  /// Any thread logs.
  mutable std::mutex m_lock;
  Log::Listener m_listener;
  int m_errors = 0;
  std::string m_firstError;
};

}  // namespace brelm
