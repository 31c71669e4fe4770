/*
 * Defines methods of several UI classes that all follow one pattern: the body passes its own
 * qualified name to pending and does no work on its arguments. Methods with a result then return
 * an empty value, which is false, 0, a null pointer or a value-initialised vector. The two window
 * and UI managers also set a flag in Init. The names are written out by hand as strings, so
 * renaming a method means changing its string too.
 */
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/HeadObjectSys.h"
#include "ui/hud/DamagePopupMgr.h"
#include "ui/models/Brelm3DUIRendererMgr.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "ui/windows/BaseUITools.h"
#include "ui/windows/WindowEventLister.h"

namespace brelm {

void BrelmUIManager::Init() {
  pending("BrelmUIManager::Init");
  // Set after the call to pending, so it becomes true only if that call returns.
  m_InitDone = true;
}

void BrelmUIManager::OpenUI(const std::string&, const Ptr<ScriptTable>&) { pending("BrelmUIManager::OpenUI"); }

void BrelmUITools::PlayTweens(const Ptr<Transform>&, bool, bool, bool) { pending("BrelmUITools::PlayTweens"); }
void BrelmUITools::Clear() { pending("BrelmUITools::Clear"); }

void BrelmWindowMgr::Init() {
  pending("BrelmWindowMgr::Init");
  // This flag belongs to the window manager alone; each of the two managers needs its own Init
  // call.
  m_InitDone = true;
}
void BrelmWindowMgr::InitWindowConfigDic() { pending("BrelmWindowMgr::InitWindowConfigDic"); }
void BrelmWindowMgr::ClearWindow(bool) { pending("BrelmWindowMgr::ClearWindow"); }
void BrelmWindowMgr::SetWindowStatus(const std::string&, bool, int, const Ptr<Object>&, const Ptr<Transform>&, bool) {
  pending("BrelmWindowMgr::SetWindowStatus");
}

void HeadObjectSys::Init() { pending("HeadObjectSys::Init"); }
void HeadObjectSys::ClearHeadNames() { pending("HeadObjectSys::ClearHeadNames"); }

void BrelmUIManager::CloseUI(const std::string&, bool) { pending("BrelmUIManager::CloseUI"); }

bool BrelmUITools::LoadUISpriteNew(const Ptr<Transform>&, const std::string&, const std::string&, bool) {
  pending("BrelmUITools::LoadUISpriteNew");
  // False whatever sprite is named, and the transform is left untouched.
  return {};
}
bool BrelmUITools::CheckClickUI() {
  pending("BrelmUITools::CheckClickUI");
  // Callers are told that no click hit the UI.
  return {};
}

int BrelmWindowMgr::GetScreenWidth() const {
  pending("BrelmWindowMgr::GetScreenWidth");
  // The width is 0, so a caller that divides by it has to check first.
  return {};
}
void BrelmWindowMgr::HiddenWindow(const List<std::string>&) { pending("BrelmWindowMgr::HiddenWindow"); }
void BrelmWindowMgr::RecoveryHideWindow() { pending("BrelmWindowMgr::RecoveryHideWindow"); }
int BrelmWindowMgr::GetTopBarWinCount() const {
  pending("BrelmWindowMgr::GetTopBarWinCount");
  // Counts no windows, whatever was opened before.
  return {};
}
bool BrelmWindowMgr::CheckWindowOpen(const std::string&) const {
  pending("BrelmWindowMgr::CheckWindowOpen");
  // False for every name, including one that was just passed to OpenUI.
  return {};
}

void HeadObjectSys::PreLoadHeadNames() { pending("HeadObjectSys::PreLoadHeadNames"); }
void HeadObjectSys::AddOrUpdateHeadTip(SceneActor*, HeadTipEnum) { pending("HeadObjectSys::AddOrUpdateHeadTip"); }
void HeadObjectSys::RemoveActorTipEnum(SceneActor*) { pending("HeadObjectSys::RemoveActorTipEnum"); }
void HeadObjectSys::SetHeadTipsState(SceneActor*, bool) { pending("HeadObjectSys::SetHeadTipsState"); }
// A method in spite of its field-like name, so it is written with parentheses. It returns a null
// pointer, which callers must test before they use it as a parent.
Ptr<Transform> HeadObjectSys::m_nameRoot() {
  pending("HeadObjectSys::m_nameRoot");
  return {};
}

void DamagePopupMgr::InitData(const Ptr<Transform>&, const List<int>&, const List<int>&) {
  pending("DamagePopupMgr::InitData");
}
void DamagePopupMgr::Cleanup() { pending("DamagePopupMgr::Cleanup"); }
bool DamagePopupMgr::CheckDamagePopupEnable(SceneActor*) const {
  pending("DamagePopupMgr::CheckDamagePopupEnable");
  // The actor is not looked at, so a null pointer gives the same false as a real one.
  return {};
}
void DamagePopupMgr::Init() { pending("DamagePopupMgr::Init"); }

void Brelm3DUIRendererMgr::ClearUIBgRender1(const Ptr<Transform>&) {
  pending("Brelm3DUIRendererMgr::ClearUIBgRender1");
}
void Brelm3DUIRendererMgr::SetUIRenderBackground(const Ptr<Transform>&, const Ptr<ScriptTable>&) {
  pending("Brelm3DUIRendererMgr::SetUIRenderBackground");
}
void Brelm3DUIRendererMgr::SetWeaponUIRenderBackground(const Ptr<Transform>&, const Ptr<ScriptTable>&) {
  pending("Brelm3DUIRendererMgr::SetWeaponUIRenderBackground");
}
void Brelm3DUIRendererMgr::ChangeUISuperWeaponShow(const Ptr<Transform>&, bool) {
  pending("Brelm3DUIRendererMgr::ChangeUISuperWeaponShow");
}
// Unlike Init of the UI and window managers, this one records no finished state.
void Brelm3DUIRendererMgr::Init() { pending("Brelm3DUIRendererMgr::Init"); }

void BrelmModelShowUtil::ToggleModelUIShader(const Ptr<SceneObject>&, bool, bool, bool, bool) {
  pending("BrelmModelShowUtil::ToggleModelUIShader");
}
// The weapon view calls this after placing and activating an object; the body leaves that object's
// materials as they are.
void BrelmModelShowUtil::DirectToggleUIShader(const Ptr<SceneObject>&, bool, bool) {
  pending("BrelmModelShowUtil::DirectToggleUIShader");
}

Vector3 BaseUITools::WorldToScreenPos(const Vector3&) {
  pending("BaseUITools::WorldToScreenPos");
  // The result does not depend on the world position that was passed in.
  return {};
}
bool BaseUITools::SetPosition(const Ptr<Transform>&, SceneActor*, float, float, HeadIconType, float, bool, bool) {
  pending("BaseUITools::SetPosition");
  return {};
}

// The delegate is neither stored nor called, so registering does not extend the life of anything
// that it captures. The same holds for the press and drag registrations below.
void WindowEventLister::RegisterOnClick(const Ptr<SceneObject>&, const VoidDelegate&) {
  pending("WindowEventLister::RegisterOnClick");
}
void WindowEventLister::OnGBDestroy(const Ptr<SceneObject>&) { pending("WindowEventLister::OnGBDestroy"); }
void WindowEventLister::RegisterOnPress(const Ptr<SceneObject>&, const BoolDelegate&) {
  pending("WindowEventLister::RegisterOnPress");
}
void WindowEventLister::RegisterOnDrag(const Ptr<SceneObject>&, const VectorDelegate&) {
  pending("WindowEventLister::RegisterOnDrag");
}
void WindowEventLister::RegisterOnDragEnd(const Ptr<SceneObject>&, const VoidDelegate&) {
  pending("WindowEventLister::RegisterOnDragEnd");
}

}  // namespace brelm
