/*
 * Builds a text report by adding three device lines to a shared set that keeps equal lines once,
 * then joining everything gathered there, one per line.
 */
#include "net/NetworkInspectionSys.h"

#include "sdk/account/BrSDKMgr.h"

namespace brelm {

void NetworkInspectionSys::BaseInfo() {
  const Ptr<BrSDKMgr> device = BrSDKMgr::Instance();
  AddContent("deviceModel:" + device->GetDeviceModel());
  AddContent("deviceID:" + device->GetDeviceID());
  AddContent("deviceOS:" + device->GetDeviceOS());
}

std::string NetworkInspectionSys::GetContent() {
  BaseInfo();
  std::string report;
  for (const std::string& line : Shared().Info) report += line + "\n";
  return report;
}

}  // namespace brelm
