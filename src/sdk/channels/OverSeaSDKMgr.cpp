/*
 * Makes each change of language refresh the fee information of OverSeaSDKMgr.
 */
#include "sdk/channels/OverSeaSDKMgr.h"

#include "core/text/LocationManager.h"

namespace brelm {

void OverSeaMgr::Init() { LocationManager::AddOnLuanguageChange(this, &OverSeaSDKMgr::OnLanguageChange); }

}  // namespace brelm
