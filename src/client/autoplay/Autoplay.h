#pragma once
#include <memory>
#include <string>

#include "Ground.h"

namespace engine {
class ScriptEnvironment;
class Callable;
}  // namespace engine

namespace standin {
class StandIn;
}

namespace brelm {

class Arena;
struct Options;

/// A script that plays the client in a person's place: with the same keys and touches, and through the same classes as
/// the game's scripts. It has an environment of its own, so it outlives restarts, and no class of the game knows of it.
///
/// The scripts lie in the package's folder Autoplay; content/Autoplay/lib/Player.lua tells what they can do.
class Autoplay {
 public:
  /// Of the scripts in the package, in alphabetical order.
  static List<std::string> Names(const std::string& package);

  using Say = Delegate<void(const std::string& line)>;
  /// Throws InvalidArgument if the options name none of these, and ScriptError. Pictures that the script asks for go
  /// beside that of the options, if there is one. `errors` tells how many the client has logged.
  Autoplay(const Options& options, const Say& say, const Delegate<int()>& errors, standin::StandIn& servers);
  ~Autoplay();

  /// Lets the script go on until it waits for the next frame. False once it has come to its end. Throws what it raises.
  bool Step();
  /// In a battle with another client: waits until the next frame is due. False at other times.
  bool Pace(int framesPerSecond);

 private:
  const std::unique_ptr<Arena> m_arena;
  Ptr<ScriptEnvironment> m_scripts;
  Ptr<Callable> m_step;
};

}  // namespace brelm
