#include "sdk/account/BrSDK.h"

#include "sdk/device/Native.h"
#include "sdk/device/NativeUtils.h"
#include "sdk/device/SDKSys.h"

namespace brelm {

std::string BrSDKAndroid::GetDeviceID() { return SDKSys::GetAndroidIMEI(); }
std::string BrSDKAndroid::GetDeviceModel() {
  return nativeText(m_ajc->call("GetModel")) + NativeUtils::GetDeviceTypeName();
}
std::string BrSDKAndroid::GetDeviceOS() { return nativeText(m_ajc->call("GetDeviceOS")); }
std::string BrSDKAndroid::GetChannelLabel() { return nativeText(m_ajc->call("GetAppConfig")); }

}  // namespace brelm
