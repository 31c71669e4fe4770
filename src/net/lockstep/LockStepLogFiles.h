#pragma once
#include <fstream>
#include <map>
#include <optional>
#include <string>

namespace brelm {

/// The logs of one battle, by which two clients that have come to differ are compared line by line. Each is begun anew
/// with its first line. Trouble with a file is logged and never reaches the battle.
class LockStepLogFiles {
 public:
  void Write(const std::string& name, const std::string& line);
  void Flush();
  /// Tells the path of the battle's own log, if that was written.
  std::optional<std::string> Close();

 private:
  static std::string PathOf(const std::string& name);

  std::map<std::string, std::ofstream> m_logFileDic;
};

}  // namespace brelm
