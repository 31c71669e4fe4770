#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// The game servers that the player can choose from.
class ServersListMgr : public TSingleton<ServersListMgr> {
 public:
  /// Of the selected zone.
  std::string GetServerDataWebAttr() const;
  /// Chooses the server that belongs to the way of logging in.
  void SetCurServerByLoginType(const std::string& loginType);
  void Release();
};

}  // namespace brelm
