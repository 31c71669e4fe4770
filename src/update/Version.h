#pragma once
#include <array>

#include "core/settings/BrApplication.h"

namespace brelm {

enum class VersionType { PackageVersion, Resource, Count };
/// The editions, by who publishes them.
enum class ENUM_SDK_PLATFORM { ESP_General, ESP_Debug, ESP_Halvern, ESP_PLIX, ESP_QV };
enum class EnumAppName { general = 0, trvn = 1, morva_debug = 999 };

/// What of the version record outlives the process.
struct VersionData {
  std::array<MaybeText, static_cast<size_t>(VersionType::Count)> versions;
  int platformID = 0;
  EnumAppName m_appName = EnumAppName::trvn;
  std::string openid;
  int zid = 0;
};

struct PreReleaseConstants {
  static bool IsPreRelease() { return false; }
};

/// Which edition of the game this is, which version of its content it has, and who plays. One for the process: a
/// restart keeps it. Whatever belongs to `VersionData` is on disk when its setter returns. Main thread only.
class Version : public Object {
 public:
  static const Ptr<Version>& Instance();

  // ---- Versions
  /// Empty when it was never set.
  const std::string& GetVersion(VersionType type) const { return m_data.versions.at(static_cast<size_t>(type)).str(); }
  void SetVersion(VersionType type, const std::string& version);
  const std::string& GetPackageVersion() const { return GetVersion(VersionType::PackageVersion); }
  void SetPackageVersion(const std::string& version) { SetVersion(VersionType::PackageVersion, version); }
  /// Package versions that the player does not want to hear of again in this run.
  void AddSkipUpdateVersion(const std::string& version) { m_skipVersion.add(version); }
  bool CheckSkipUpdateVersion(const std::string& version) const { return m_skipVersion.contains(version); }

  // ---- The edition
  /// Starts the account service's client and takes the edition from its channel configuration.
  void SetPlatformID();
  void SetAppName() { m_data.m_appName = EnumAppName::trvn; }
  static int GetCurrentSdkPlatform() { return Instance()->m_data.platformID; }
  static ENUM_SDK_PLATFORM GetCurrentSdkPlatformEnum() { return ENUM_SDK_PLATFORM{GetCurrentSdkPlatform()}; }
  static bool CheckIsBRELMDebug() { return GetCurrentSdkPlatformEnum() == ENUM_SDK_PLATFORM::ESP_Debug; }
  static bool CheckIsHalvern() { return GetCurrentSdkPlatformEnum() == ENUM_SDK_PLATFORM::ESP_Halvern; }
  static bool CheckIsPLIX() { return GetCurrentSdkPlatformEnum() == ENUM_SDK_PLATFORM::ESP_PLIX; }
  static bool CheckIsQV() { return GetCurrentSdkPlatformEnum() == ENUM_SDK_PLATFORM::ESP_QV; }
  static bool CheckIsHalvernRelease();
  static bool CheckIsQVRelease();
  /// The client is under a store's review: on an iPhone, and in a release build on Android.
  static bool CheckIsPrePublish();
  static bool CheckIsAndroid();

  /// One of these as a method: scripts ask the record.
  template <auto question>
  auto Asked() const -> decltype(question()) {
    return question();
  }

  // ---- The player
  const std::string& GetOpenID() const { return m_data.openid; }
  void SetOpenID(const std::string& openId);
  int GetZID() const { return m_data.zid; }
  void SetZID(int zid);

  // ---- The device
  const std::string& GetOsVersion() const { return m_os_version; }
  void SetOsVersion(const std::string& version) { m_os_version = version; }
  const std::string& GetPhoneVersion() const { return m_phone_version; }
  void SetPhoneVersion(const std::string& version) { m_phone_version = version; }
  /// The advertising id.
  const std::string& GetIDFA() const { return m_idfa; }
  void SetIDFA(const std::string& id) { m_idfa = id; }
  /// 0 on an iPhone, 1 on Android, -1 elsewhere.
  static int GetOSTypeNum();
  static std::string GetOSName();

  // ---- Switches of the update service, for which only 1 means on
  static bool m_isPrePublish() { return BrApplication::isUnderReview(); }
  static void SetPrePublish(bool isPrePublish) { BrApplication::isUnderReview() = isPrePublish; }
  bool Vocme() const { return _Vocme; }
  void SetVocme(int value) { _Vocme = value == 1; }
  bool GetNetTrevly() const { return NetTrevly; }
  void SetNetTrevly(int value) { NetTrevly = value == 1; }

 private:
  struct State {
    Ptr<Version> instance;
  };
  static State& Shared() { return processState<State>(); }

  void ReadVersionInfoFromFile();
  void WriteVersionInfoToFile() const;

  VersionData m_data;
  std::string m_verFilePath, m_os_version, m_phone_version, m_idfa;
  OrderedSet<std::string> m_skipVersion;
  bool _Vocme = true, NetTrevly = true;
};

}  // namespace brelm
