/*
 * Turns the program's arguments into an Options value in one pass from left to right. What is not
 * given keeps its default from the struct, and of an option given twice the last one counts. A bad
 * argument ends the reading with an exception, whose text main prints before it returns 1.
 */
#include "client/Options.h"

#include "Ground.h"

namespace brelm {

// The defaults in brackets are typed in by hand and not taken from the struct, so a change there
// needs one here.
const char Options::kHelp[] =
    R"(client [options]
  --frames N       ends after N frames; fails when the player could not log in by then
  --autoplay NAME  a script plays, as fast as the machine can; "list" names the scripts, "all" runs them all
  --seed N         the chance that a script meets; each run with the same number is the same (1)
  --watch          the script plays in a window, at the speed of a person
  --rounds N       a play that repeats itself does so N times (5); with 0 one for two has battles by chance only
  --battle N       each battle of a play for two clients has N frames (1000)
  --seeds N        and N of them are drawn by chance, from the seed on (2)
  --partner FILE   the program that is its second client (this one); it is started with --join ADDRESS
  --headless       no window and no sound, also where there is a display
  --picture FILE   leaves a PNG file of the last frame
  --log TOPICS     shows warnings and what scripts print; "triggers" adds what became of each trigger of a dungeon,
                   "lockstep" the files of lockstep battles, "blows" why blows have missed, "times" what frames
                   spent their time on: --log triggers,lockstep or just --log warnings
  --package DIR    the installed package (build/play/package)
  --data DIR       where the client keeps what it must find again (a folder that goes with the process)
  --help           this text
)";

Options Options::Read(std::span<const char* const> arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string name = arguments[i];
    // Moves the loop's own index, so that the loop goes on behind the value: for `--frames 300` at
    // 0 and 1 it sets `i` to 1, and the loop then to 2. The next argument is taken whatever it
    // looks like, even with dashes in front.
    const auto value = [&]() -> std::string {
      if (++i == arguments.size()) throw InvalidArgument(name + " wants a value");
      return arguments[i];
    };
    const auto number = [&] {
      int result = 0;
      const std::string text = value();
      // Zero passes, since `--rounds 0` has a meaning of its own; negative numbers are refused.
      if (!parseNumber(text, result) || result < 0) throw InvalidArgument(name + " wants a number, not " + text);
      return result;
    };
    if (name == "--help" || name == "-h") {
      // The reading goes on, so a wrong argument further along still throws, and then no help is
      // shown.
      options.help = true;
    } else if (name == "--frames") {
      // Once given, even as 0, it also makes the session count logged errors as a failure. Left
      // out, the optional stays empty and no count ends the run.
      options.frames = number();
    } else if (name == "--seed") {
      options.seed = number();
    } else if (name == "--rounds") {
      options.rounds = number();
    } else if (name == "--battle") {
      options.battleFrames = number();
    } else if (name == "--seeds") {
      options.seeds = number();
    } else if (name == "--partner") {
      options.partner = value();
    } else if (name == "--join") {
      // In a scripted play an address also raises the random seed by one: with seed 1 the second
      // client draws from 2.
      options.join = value();
    } else if (name == "--autoplay") {
      // `list` and `all` are stored like the name of a script; main picks them out before it makes
      // a session.
      options.autoplay = value();
    } else if (name == "--watch") {
      options.watch = true;
    } else if (name == "--headless") {
      options.headless = true;
    } else if (name == "--picture") {
      options.picture = value();
    } else if (name == "--log") {
      options.log = value();
    } else if (name == "--package") {
      options.package = value();
    } else if (name == "--data") {
      options.data = value();
    } else {
      throw InvalidArgument("there is no option " + name);
    }
  }
  return options;
}

}  // namespace brelm
