#pragma once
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

/// A script that plays the client in a person's place: with the same keys and touches, and through the same classes as
/// the game's scripts. It has an environment of its own, so it outlives restarts, and no class of the game knows of it.
///
/// The scripts lie in the package's folder Autoplay; content/Autoplay/lib/Player.lua tells what they can do.
class Autoplay {
 public:
  /// Of the scripts in the package, in alphabetical order.
  static List<std::string> Names(const std::string& package);

  using Say = Delegate<void(const std::string& line)>;
  /// Throws InvalidArgument for a name that is none of these, and ScriptError. Pictures that the script asks for go
  /// beside the file `picture`, if there is one.
  Autoplay(const std::string& package, const std::string& name, const std::string& picture, const Say& say,
           standin::StandIn& servers);
  ~Autoplay();

  /// Lets the script go on until it waits for the next frame. False once it has come to its end. Throws what it raises.
  bool Step();

 private:
  Ptr<ScriptEnvironment> m_scripts;
  Ptr<Callable> m_step;
};

}  // namespace brelm
