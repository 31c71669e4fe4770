#pragma once
#include <optional>

#include "Ground.h"

namespace brelm {

/// Asks the Halvern platform's service what it thinks of a text. Every callback may be missing. Main thread only.
class DirtyMgr {
 public:
  using Verdict = Delegate<void()>;
  using Accepted = Delegate<void(const std::string& text)>;

  /// Where the service is, and what signs a request.
  struct Settings {
    /// As the platform's cloud has them now.
    static Settings Current();

    std::string url, m_password;
    int m_app_id = 0;
    std::optional<int> m_version;
  };

  /// What the service passes, or puts in its place, goes through our own word lists too. Nobody is called back when the
  /// service cannot be reached, which the player is told, or says nothing that is understood.
  static void FixTxt(const std::string& label, bool needFixLabel, const Accepted& success, const Verdict& failure,
                     const Settings& settings = Settings::Current());
  /// The service's word alone, and always an answer. Other editions pass everything.
  static void FixTxt(const std::string& label, const Verdict& success, const Verdict& failure, const Accepted& partPass,
                     const Settings& settings = Settings::Current());
  static bool CheckNeedCheckSensitive();

  static std::string GetData(const List<std::string>& labels, const Settings& settings);
  static std::string GetAuthorization(const Settings& settings);
};

}  // namespace brelm
