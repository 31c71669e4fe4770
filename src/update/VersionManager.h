#pragma once

#include "core/systems/TSingleton.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "update/UpdateCheckResult.h"

namespace engine {
class Worker;
}

namespace brelm {

/// Asks the update service which package and which resources to run, and where the other servers are: three times at
/// its address, three times at the spare one. The thread that asks gets all it needs beforehand and shares nothing.
class VersionManager : public TSingleton<VersionManager> {
 public:
  /// The game's own code, among the resources.
  static constexpr char DLL_NAME[] = "morva.brelm";
  /// With which the text of a failed request begins.
  static constexpr char kRequestFailed[] = "HttpRequestException";
  using CheckCallback = Delegate<void(const Ptr<UpdateCheckResult>&)>;

  /// At the start; the result goes to VersionUpdateManager.
  void StartFetchUpdateConfig(const Ptr<Component>& host);
  /// In the main city, where the player is told of what cannot wait. One at a time.
  void RequsetUpdateConfigEnterMainCity();
  static Routine RequsetUpdateConfig(CheckCallback callback);

  /// The body; after a failure nothing, or the reason if asked for. Waits five seconds at most for the answer and
  /// for each piece of it, and no longer than the thread is wanted.
  static std::string HttpRequest(const std::string& url, bool showError, const engine::Worker& thread);
  static std::string GetUpdateConfigUrl(bool useBackup);
  static std::string GetPlatformStr(bool isNormalChannel);

  void Dispose() override;

 private:
  static void UpdateVersionInfoFile(const Ptr<UpdateCheckResult>& result);
  void UpdateVersionInfoFileInMainCity(const Ptr<UpdateCheckResult>& result);
  static void CheckNeedUpdate(UpdateCheckResult& result, bool isNormalChannel);

  bool m_startRequsetUpdateMainCity = false;
};

}  // namespace brelm
