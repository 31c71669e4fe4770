#include "client/Options.h"

#include "Ground.h"

namespace brelm {

const char Options::kHelp[] =
    R"(client [options]
  --frames N       ends after N frames; fails when the player could not log in by then
  --autoplay NAME  a script plays, as fast as the machine can; "list" names the scripts, "all" runs them all
  --watch          the script plays in a window, at the speed of a person
  --headless       no window and no sound, also where there is a display
  --picture FILE   leaves a PNG file of the last frame
  --package DIR    the installed package (build/play/package)
  --data DIR       where the client keeps what it must find again (a folder that goes with the process)
  --help           this text
)";

Options Options::Read(std::span<const char* const> arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string name = arguments[i];
    const auto value = [&]() -> std::string {
      if (++i == arguments.size()) throw InvalidArgument(name + " wants a value");
      return arguments[i];
    };
    if (name == "--help" || name == "-h") {
      options.help = true;
    } else if (name == "--frames") {
      int frames = 0;
      const std::string text = value();
      if (!parseNumber(text, frames) || frames < 0) throw InvalidArgument("--frames wants a number, not " + text);
      options.frames = frames;
    } else if (name == "--autoplay") {
      options.autoplay = value();
    } else if (name == "--watch") {
      options.watch = true;
    } else if (name == "--headless") {
      options.headless = true;
    } else if (name == "--picture") {
      options.picture = value();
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
