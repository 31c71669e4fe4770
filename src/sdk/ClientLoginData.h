#pragma once

#include "core/systems/TSingleton.h"

namespace brelm {

struct CDLoginData;

/// Where the player was last: the server, the zone and the name, kept on the device so that the next run comes back
/// there. The file holds the newest records, one for each user of the SDK.
class ClientLoginData : public TSingleton<ClientLoginData> {
 public:
  ClientLoginData();

  const Ptr<CDLoginData>& LoadLoginData();
  /// A failure is logged and leaves the old file.
  void SaveLoginData();
  /// A copy of the newest saved record; without one, an empty record with the zone -1.
  static Ptr<CDLoginData> GetLocalLoginData();
  /// Without the password.
  static Ptr<CDLoginData> CloneClientData(const CDLoginData& source);

  Ptr<CDLoginData> m_stClientData;

 private:
  struct State {
    List<Ptr<CDLoginData>> m_stLoginRecordList;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
