#pragma once
#include "core/text/FormatText.h"

namespace brelm {

/// The client's log on the device: "FileLog.txt" in the cache root, written anew by every run. It is off unless the
/// start-up's pre-configuration switches it on; then any thread may push entries, and one thread writes them in their
/// order. There are no levels: components put their name in brackets in front of their lines.
///
/// When the file cannot be written the log switches itself off for the rest of the run.
class FileLog {
 public:
  /// Takes over the switch and hands the log out. Main thread only.
  static FileLog& Instance();
  static bool Enable();

  /// The texts of the pieces with a blank between them; a missing object reads "null".
  template <class... Pieces>
  static void Push(const Pieces&... pieces) {
    if (Enable()) _Push(Join("null", pieces...));
  }
  /// A format as in FormatText.
  template <class... Arguments>
  static void PushF(std::string_view format, const Arguments&... arguments) {
    if (Enable()) _Push(FormatText(format, arguments...));
  }
  /// The texts, and behind them the calls that led here. A missing object adds nothing.
  template <class... Pieces>
  static void PushTrace(const Pieces&... pieces) {
    if (Enable()) _Push(Join("", pieces...) + StackText());
  }

  void Start();
  /// Lets the writer end when it has nothing left to write.
  void Stop();

  /// The calls that led to the caller, each on an indented line of its own.
  static std::string StackText();

 private:
  template <class... Pieces>
  static std::string Join(std::string_view missing, const Pieces&... pieces) {
    std::string text;
    std::string_view separator;
    const auto append = [&](const auto& piece) {
      text += separator;
      separator = " ";
      if constexpr (std::is_convertible_v<decltype(piece), Ptr<Object>>) {
        const Ptr<Object> object = piece;
        text += object ? toText(object) : std::string(missing);
      } else {
        engine::detail::appendPiece(text, piece);
      }
    };
    (append(pieces), ...);
    return text;
  }
  static void _Push(std::string text);
};

}  // namespace brelm
