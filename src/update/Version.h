#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

enum class VersionType : int32_t { PackageVersion, Resource };

/// Which edition of the game this is, which version of its content it has, and who plays.
class Version : public Object {
 public:
  std::string GetVersion(VersionType type) const;
  int GetOSTypeNum() const;
  std::string GetOsVersion() const;
  std::string GetPhoneVersion() const;
  std::string GetIDFA() const;
  void SetZID(int zid);
  static const Ptr<Version>& Instance();

  static bool CheckIsPrePublish();
  static bool CheckIsHalvern();
  static bool CheckIsPLIX();

  /// Asks the account service for the platform's number.
  void SetPlatformID();
  void SetPackageVersion(const std::string& version);
  void SetOpenID(const std::string& openId);
  /// The advertising id.
  void SetIDFA(const std::string& id);

  /// Package versions that the player does not want to hear of again.
  void AddSkipUpdateVersion(const std::string& version);
  bool CheckSkipUpdateVersion(const std::string& version) const;
};

}  // namespace brelm
