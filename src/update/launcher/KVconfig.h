#pragma once
#include <span>

#include "core/text/FormatText.h"

namespace brelm {

/// The launcher's fixed strings, "id:text" on each line of a file that the package brings and the cache keeps. They may
/// have places for arguments: "{0}". Whatever goes wrong, there is a text to show.
class KVconfig {
 public:
  /// Reads the file when it has not been read yet.
  static std::string GetStrById(int id, std::initializer_list<FormatArgument> arguments = {}) {
    return GetStrOfList(id, arguments);
  }
  static std::string GetStrOfList(int id, std::span<const FormatArgument> arguments);
  /// Lays a test device's file over the strings.
  static void ReloadData();

 private:
  struct State {
    bool bLoad = false;
    OrderedMap<int, std::string> DicStr;
  };
  static State& Shared() { return processState<State>(); }

  static void LoadCSharpStringConf();
  static void OnLoad(const std::string& text);
};

}  // namespace brelm
