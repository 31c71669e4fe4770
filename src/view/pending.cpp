#include "engine/scene/SceneObject.h"
#include "view/AudioSys.h"
#include "view/BattleSoundCtrlSys.h"
#include "view/CSM.h"
#include "view/DeviceQualityMgr.h"
#include "view/ImpostorSys.h"
#include "view/MainCitySoundManager.h"
#include "view/MediaExpandTools.h"
#include "view/OcclusionCulling.h"
#include "view/PowerSavingSys.h"
#include "view/SceneShaderController.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void AudioSys::Init() { pending("AudioSys::Init"); }
void AudioSys::GamePauseSound(bool) { pending("AudioSys::GamePauseSound"); }
void AudioSys::GameResumeSound() { pending("AudioSys::GameResumeSound"); }
void AudioSys::PreLoadAudio(const std::string& path, int, const Delegate<void(const std::string&)>& callBack, bool) {
  pending("AudioSys::PreLoadAudio");
  if (callBack) callBack(path);
}

void BattleSoundCtrlSys::Init() { pending("BattleSoundCtrlSys::Init"); }
void BattleSoundCtrlSys::Clear() { pending("BattleSoundCtrlSys::Clear"); }

void CSM::CreateQuadTree(const Ptr<SceneObject>&) { pending("CSM::CreateQuadTree"); }
void CSM::ReleaseQuadTree(bool) { pending("CSM::ReleaseQuadTree"); }

void DeviceQualityMgr::CheckQuality(const Delegate<void()>& done) {
  pending("DeviceQualityMgr::CheckQuality");
  done();
}

void ImpostorSys::Init() { pending("ImpostorSys::Init"); }
void ImpostorSys::Clear() { pending("ImpostorSys::Clear"); }

void MainCitySoundManager::Init() { pending("MainCitySoundManager::Init"); }
void MainCitySoundManager::InitSound() { pending("MainCitySoundManager::InitSound"); }
void MainCitySoundManager::ReleaseSounds() { pending("MainCitySoundManager::ReleaseSounds"); }

std::string MediaExpandTools::GetFilePath(const std::string& fileName, int& location) {
  pending("MediaExpandTools::GetFilePath");
  location = 0;
  return fileName;
}

void OcclusionCulling::SetMeshGoInitializeState(bool) { pending("OcclusionCulling::SetMeshGoInitializeState"); }

void PowerSavingSys::StopPowerSaving() { pending("PowerSavingSys::StopPowerSaving"); }
void PowerSavingSys::OnLateUpdate() { pending("PowerSavingSys::OnLateUpdate"); }

void QualitySys::Init() { pending("QualitySys::Init"); }
void QualitySys::Clear() { pending("QualitySys::Clear"); }
void QualitySys::UpdateLoginQualityLevel(QualityType) { pending("QualitySys::UpdateLoginQualityLevel"); }

void SceneShaderController::EnableLoginScene(bool) { pending("SceneShaderController::EnableLoginScene"); }
void SceneShaderController::EnableMultiLights(bool) { pending("SceneShaderController::EnableMultiLights"); }
void SceneShaderController::ModifyLightMap() { pending("SceneShaderController::ModifyLightMap"); }

}  // namespace brelm
