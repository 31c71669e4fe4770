/*
 * Gives many of the view's systems method bodies that hand their own qualified name to pending and
 * leave their objects as they were. Methods with a result return an empty value: false, 0, an
 * empty string, list or pointer. Three do a little more, since their callers wait for an answer:
 * PreLoadAudio and CheckQuality call back at once, and GetFilePath returns the name it was given.
 * Parameters without a name are not read, so null is harmless there, and no order of calls is
 * needed among these methods.
 */
#include "engine/scene/SceneObject.h"
#include "view/AudioSys.h"
#include "view/BattleSoundCtrlSys.h"
#include "view/CSM.h"
#include "view/DeviceQualityMgr.h"
#include "view/ImpostorData.h"
#include "view/ImpostorSys.h"
#include "view/MainCitySoundManager.h"
#include "view/MediaExpandTools.h"
#include "view/OcclusionCulling.h"
#include "view/PowerSavingSys.h"
#include "view/SceneShaderController.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/SkillSounds.h"
#include "view/audio/VibrateSys.h"
#include "view/effects/AirWallFXMono.h"
#include "view/effects/BezierCurveAnimation.h"
#include "view/effects/BoneLookAt.h"
#include "view/effects/CProgramAni.h"
#include "view/effects/DelayedFx.h"
#include "view/effects/LensFlareSetUpController.h"
#include "view/effects/RepeateConstructor.h"
#include "view/effects/SpringBoneSys.h"
#include "view/effects/Water.h"
#include "view/effects/post/PostEffectsBehaviour.h"
#include "view/effects/skills/CFXHandle.h"
#include "view/effects/skills/LookEntries.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/Shadows.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"

namespace brelm {

// Sets no member, so the other audio methods here do not depend on its having run.
void AudioSys::Init() { pending("AudioSys::Init"); }
void AudioSys::GamePauseSound(bool) { pending("AudioSys::GamePauseSound"); }
void AudioSys::GameResumeSound() { pending("AudioSys::GameResumeSound"); }
// The callback receives the unchanged path before this method returns, so the caller must be ready
// for it by the time of the call. An empty callback is skipped.
void AudioSys::PreLoadAudio(const std::string& path, int, const Delegate<void(const std::string&)>& callBack, bool) {
  pending("AudioSys::PreLoadAudio");
  if (callBack) callBack(path);
}

void BattleSoundCtrlSys::Init() { pending("BattleSoundCtrlSys::Init"); }
void BattleSoundCtrlSys::Clear() { pending("BattleSoundCtrlSys::Clear"); }

// The scene object is not kept, so ReleaseQuadTree has nothing to let go of.
void CSM::CreateQuadTree(const Ptr<SceneObject>&) { pending("CSM::CreateQuadTree"); }
void CSM::ReleaseQuadTree(bool) { pending("CSM::ReleaseQuadTree"); }

// The callback runs inside this call, before it returns. Unlike PreLoadAudio, it is not tested
// first, so a caller has to pass one that is set.
void DeviceQualityMgr::CheckQuality(const Delegate<void()>& done) {
  pending("DeviceQualityMgr::CheckQuality");
  done();
}

void ImpostorSys::Init() { pending("ImpostorSys::Init"); }
void ImpostorSys::Clear() { pending("ImpostorSys::Clear"); }

void MainCitySoundManager::Init() { pending("MainCitySoundManager::Init"); }
void MainCitySoundManager::InitSound() { pending("MainCitySoundManager::InitSound"); }
void MainCitySoundManager::ReleaseSounds() { pending("MainCitySoundManager::ReleaseSounds"); }

// The name comes back as it was given, with no folder put before it, and location is overwritten
// with 0 whatever it held: "a.mp4" yields "a.mp4" and 0.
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
// The level passed in is not stored, so the answers of CheckEnableCameraEffect below do not depend
// on it.
void QualitySys::UpdateLoginQualityLevel(QualityType) { pending("QualitySys::UpdateLoginQualityLevel"); }

void SceneShaderController::EnableLoginScene(bool) { pending("SceneShaderController::EnableLoginScene"); }
void SceneShaderController::EnableMultiLights(bool) { pending("SceneShaderController::EnableMultiLights"); }
void SceneShaderController::ModifyLightMap() { pending("SceneShaderController::ModifyLightMap"); }

void AudioSys::ResetGroupsVolume() { pending("AudioSys::ResetGroupsVolume"); }
void AudioSys::ClearPlayingMusic() { pending("AudioSys::ClearPlayingMusic"); }
void AudioSys::PlayMusic(const std::string&, bool) { pending("AudioSys::PlayMusic"); }
// The string is empty even after PlayMusic, which does not remember its path. A comparison with
// the name of a track therefore finds them different.
std::string AudioSys::GetCurrentMusic() const {
  pending("AudioSys::GetCurrentMusic");
  return {};
}
void AudioSys::PlayUniqueEffect(const std::string&, bool) { pending("AudioSys::PlayUniqueEffect"); }
void AudioSys::StopUniqueEffect() { pending("AudioSys::StopUniqueEffect"); }
// Takes the sound by name. The delegate is not called, so nothing that must happen should hang on
// it.
void AudioSys::PlayEffect(const std::string&, const Vector3&, float, const Delegate<void()>&, float,
                          AudioTemplateTypeEnum) {
  pending("AudioSys::PlayEffect");
}
// Takes the sound by number. It reports the same text as the overload above, so the report does
// not tell which of them was called.
void AudioSys::PlayEffect(int, const Vector3&, float, const Delegate<void()>&, float, AudioTemplateTypeEnum) {
  pending("AudioSys::PlayEffect");
}
// Neither the actor nor the delegate is touched: the actor may be null, and no call back follows.
void AudioSys::PlayEffectOfPlayer(const std::string&, const Vector3&, float, const Delegate<void()>&, SceneActor*) {
  pending("AudioSys::PlayEffectOfPlayer");
}
void AudioSys::PlayActorEffect(SceneActor*, const std::string&, float) { pending("AudioSys::PlayActorEffect"); }
void AudioSys::PlayBattleNoisy() { pending("AudioSys::PlayBattleNoisy"); }
void AudioSys::PreWarmAudioPlayItem() { pending("AudioSys::PreWarmAudioPlayItem"); }
void AudioSys::Clear() { pending("AudioSys::Clear"); }
// Here too the delegate is left uncalled.
void AudioSys::OnPlayVoiceRefresh(int64_t, const std::string&, const Vector3&, float, const Delegate<void()>&, bool) {
  pending("AudioSys::OnPlayVoiceRefresh");
}
// Keeps neither the actor, the state nor the list, so their lifetimes do not matter to it and
// RemoveStateVoice has nothing to undo.
void AudioSys::AddMoveStateVoice(SceneActor*, MoveState*, const List<float>&, const std::string&, float) {
  pending("AudioSys::AddMoveStateVoice");
}
// The value is false however many voices were added before, so a caller that asks first is not
// held back by the limit.
bool AudioSys::CheckMoveStateVoiceOutLimit() const {
  pending("AudioSys::CheckMoveStateVoiceOutLimit");
  return {};
}
void AudioSys::RemoveStateVoice(SceneActor*) { pending("AudioSys::RemoveStateVoice"); }

// Returns false and leaves the delegate uncalled, so a caller learns of the outcome from the
// result alone.
bool BattleSoundCtrlSys::Play(const std::string&, const Vector3&, float, const Delegate<void()>&, float) {
  pending("BattleSoundCtrlSys::Play");
  return {};
}

// Stores none of its values; SetPosAndRotate and SetAnimation may be called without it.
void ImpostorData::Init(const Vector3&, float, float, int, float) { pending("ImpostorData::Init"); }
void ImpostorData::SetPosAndRotate(const Vector3&, float) { pending("ImpostorData::SetPosAndRotate"); }
void ImpostorData::SetAnimation(int, float) { pending("ImpostorData::SetAnimation"); }

// The pointer is not stored, so the system does not keep an impostor alive and a missing
// RemoveImpostor leaves nothing behind.
void ImpostorSys::AddImpostor(const Ptr<ImpostorData>&) { pending("ImpostorSys::AddImpostor"); }
void ImpostorSys::UpdateImpostor(const Ptr<ImpostorData>&) { pending("ImpostorSys::UpdateImpostor"); }
void ImpostorSys::RemoveImpostor(const Ptr<ImpostorData>&) { pending("ImpostorSys::RemoveImpostor"); }

// False regardless of earlier calls to EnableMultiLights or EnableLoginScene, as neither records
// its argument.
bool SceneShaderController::IsEnableRealtimeLight() {
  pending("SceneShaderController::IsEnableRealtimeLight");
  return {};
}
void SceneShaderController::EnableGrayEffect(bool, float, float, float, float) {
  pending("SceneShaderController::EnableGrayEffect");
}
void SceneShaderController::ClearLightMap() { pending("SceneShaderController::ClearLightMap"); }
void SceneShaderController::SetPlayerWorldPos(const Vector3&) { pending("SceneShaderController::SetPlayerWorldPos"); }
void SceneShaderController::SetOverrideLightStrength(bool) {
  pending("SceneShaderController::SetOverrideLightStrength");
}
void SceneShaderController::SetFog(bool) { pending("SceneShaderController::SetFog"); }

// The empty value of an int is 0, returned for any level passed in.
int AudioButtonExpand::GetLevelConfigDefault(int) {
  pending("AudioButtonExpand::GetLevelConfigDefault");
  return {};
}
// The string is open to change through the reference but stays as it was, so the caller reads back
// its own text.
void AudioButtonExpand::ActorMoveVoice(std::string&) { pending("AudioButtonExpand::ActorMoveVoice"); }

// Takes nothing from the skill or the actor, so Execute does not rely on it.
void SoundEffecthandle::InitByCombo(CSkill&, int, ActorFightLogicComponent&) {
  pending("SoundEffecthandle::InitByCombo");
}
void SoundEffecthandle::Execute(ActorFightLogicComponent&, BaseEffectInfo&) { pending("SoundEffecthandle::Execute"); }

void VibrateSys::StopVibration() { pending("VibrateSys::StopVibration"); }
void VibrateSys::Init() { pending("VibrateSys::Init"); }

void AirWallFXMono::ShowAirWallFX(const Vector3&) { pending("AirWallFXMono::ShowAirWallFX"); }

// Returns no points and calls neither of the two functions it is given. A caller must cope with an
// empty list before it takes a first or last point; PlayBezierAnimation below accepts one, since
// it does not read its list.
List<Vector3> BezierCurveAnimation::ExposureParms(const Ptr<SceneObject>&, int, const GetHeight&, const CheckMoveTo&) {
  pending("BezierCurveAnimation::ExposureParms");
  return {};
}
void BezierCurveAnimation::PlayBezierAnimation(const List<Vector3>&, int, const CheckMoveTo&) {
  pending("BezierCurveAnimation::PlayBezierAnimation");
}
void BezierCurveAnimation::ClearEffects() { pending("BezierCurveAnimation::ClearEffects"); }

// No pose is altered here or in the eyes' counterpart, so RecoverPose has none to restore in
// either class.
void HeadLookAt::UpdateLookAt(const Vector3&, float) { pending("HeadLookAt::UpdateLookAt"); }
void HeadLookAt::RecoverPose() { pending("HeadLookAt::RecoverPose"); }
void EyeLookAt::UpdateLookAt(const Vector3&, float) { pending("EyeLookAt::UpdateLookAt"); }
void EyeLookAt::RecoverPose() { pending("EyeLookAt::RecoverPose"); }

// Keeps neither actor nor configuration. Play, Update and End therefore work alike with or without
// it, and the actor may be gone before End.
void CProgramAni::Attach(SceneActor*, const Ptr<ResProgramAniConfig>&) { pending("CProgramAni::Attach"); }
void CProgramAni::Play(BeHitPos, float) { pending("CProgramAni::Play"); }
void CProgramAni::Update() { pending("CProgramAni::Update"); }
void CProgramAni::End() { pending("CProgramAni::End"); }

void BrelmDelayShowFx::SetIgnoreDelayTime() { pending("BrelmDelayShowFx::SetIgnoreDelayTime"); }
void BrelmDelayDeathFx::SetIgnoreDelayTime() { pending("BrelmDelayDeathFx::SetIgnoreDelayTime"); }

void LensFlareSetUpController::OpenEffect(bool, bool) { pending("LensFlareSetUpController::OpenEffect"); }

// The transforms are not held on to, so they may be destroyed before Release.
void RepeateConstructor::Init(const Ptr<Transform>&, const Ptr<Transform>&, const Vector3&, const Vector3&) {
  pending("RepeateConstructor::Init");
}
void RepeateConstructor::Release() { pending("RepeateConstructor::Release"); }

// One of two overloads, this one for a list of managers and the other for a scene object. Both
// report the same text.
void SpringBoneSys::Init(const List<Ptr<SpringManager>>&) { pending("SpringBoneSys::Init"); }
void SpringBoneSys::Clear() { pending("SpringBoneSys::Clear"); }
void SpringBoneSys::SetInSightStatus(bool) { pending("SpringBoneSys::SetInSightStatus"); }
void SpringBoneSys::Init(const Ptr<SceneObject>&) { pending("SpringBoneSys::Init"); }
void SpringBoneSys::ForceStopUpdate(bool) { pending("SpringBoneSys::ForceStopUpdate"); }
void SpringBoneSys::SetEnable(ESpringManagerType, bool) { pending("SpringBoneSys::SetEnable"); }

void WaterRenderer::SetRootActive(bool) { pending("WaterRenderer::SetRootActive"); }

// No counter is touched here or in DecreaseFxCount, so calls that do not pair up leave no
// imbalance.
void CFXHandle::IncreaseFxCount() { pending("CFXHandle::IncreaseFxCount"); }
void CFXHandle::DecreaseFxCount() { pending("CFXHandle::DecreaseFxCount"); }
void CFXHandle::Execute(ActorFightLogicComponent&, BaseEffectInfo&) { pending("CFXHandle::Execute"); }
// Does not look at whether Execute came before it, and changes neither the actor's logic nor the
// effect's data, though both come as references that would allow it.
void CFXHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo&, bool) { pending("CFXHandle::EndExecute"); }

void GhostEffectHandle::Execute(ActorFightLogicComponent&, BaseEffectInfo&) { pending("GhostEffectHandle::Execute"); }
void MeshDisappearHandle::Execute(ActorFightLogicComponent&, BaseEffectInfo&) {
  pending("MeshDisappearHandle::Execute");
}
void MeshDisappearHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo&, bool) {
  pending("MeshDisappearHandle::EndExecute");
}
void LightDownEffectHandle::Execute(ActorFightLogicComponent&, BaseEffectInfo&) {
  pending("LightDownEffectHandle::Execute");
}
void LightDownEffectHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo&, bool) {
  pending("LightDownEffectHandle::EndExecute");
}
void LightDownEffectHandle::RevertLightDownInfo() { pending("LightDownEffectHandle::RevertLightDownInfo"); }

// Nothing is pushed, so a pop without a push, or a push left without its pop, has no effect on
// later calls.
void CWeatherSys::PushRealTimeLightState(bool) { pending("CWeatherSys::PushRealTimeLightState"); }
void CWeatherSys::PopRealTimeLightState() { pending("CWeatherSys::PopRealTimeLightState"); }
void CWeatherSys::SetProjectorShadowQuality(int) { pending("CWeatherSys::SetProjectorShadowQuality"); }
void CWeatherSys::Init() { pending("CWeatherSys::Init"); }

void Shadows::SetCharRenders(const List<Ptr<Renderer>>&) { pending("Shadows::SetCharRenders"); }

// Returns false for any colour and strength, so a caller that keeps track of lit actors by the
// result records none. HitLightOff may be called all the same.
bool ShaderControllerDLL::HitLightOn(const Color&, float, float, float, float, int, bool, bool, const Vector3&, float,
                                     float, float) {
  pending("ShaderControllerDLL::HitLightOn");
  return {};
}
void ShaderControllerDLL::HitLightOff() { pending("ShaderControllerDLL::HitLightOff"); }
void ShaderControllerDLL::EnableFrozon(bool) { pending("ShaderControllerDLL::EnableFrozon"); }
void ShaderControllerDLL::EnableGhostLight(bool, bool, bool) { pending("ShaderControllerDLL::EnableGhostLight"); }
void ShaderControllerDLL::ClearEffects() { pending("ShaderControllerDLL::ClearEffects"); }
void ShaderControllerDLL::SetPause(bool) { pending("ShaderControllerDLL::SetPause"); }
void ShaderControllerDLL::ToggleCharactorUIShader(bool) { pending("ShaderControllerDLL::ToggleCharactorUIShader"); }
void ShaderControllerDLL::EnableRimlight(bool) { pending("ShaderControllerDLL::EnableRimlight"); }
void ShaderControllerDLL::SetRimlightParam(float, float) { pending("ShaderControllerDLL::SetRimlightParam"); }
void ShaderControllerDLL::SetCombineSkillLightStrength(float) {
  pending("ShaderControllerDLL::SetCombineSkillLightStrength");
}
// The pointer is empty, so test it before use.
Ptr<Renderer> ShaderControllerDLL::CacheRenderer() {
  pending("ShaderControllerDLL::CacheRenderer");
  return {};
}
void ShaderControllerDLL::SetSkinningPlayer(const Ptr<BakedPlayer>&) {
  pending("ShaderControllerDLL::SetSkinningPlayer");
}

// False for every type of effect. A caller that turns an effect on only after asking here leaves
// it off.
bool QualitySys::CheckEnableCameraEffect(CameraEffectType) {
  pending("QualitySys::CheckEnableCameraEffect");
  return {};
}
// False as well, and no camera setting is changed.
bool QualitySys::UpdateMainCameraSetting() {
  pending("QualitySys::UpdateMainCameraSetting");
  return {};
}

// Returns an empty pointer on each call; a caller must have a way to go on without the texture.
Ptr<SceneColorDepthRT> PostEffectsBehaviour::GetRenderTexture() {
  pending("PostEffectsBehaviour::GetRenderTexture");
  return {};
}

}  // namespace brelm
