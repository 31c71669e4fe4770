#include "ui/models/ModelViews.h"

#include "core/systems/ByName.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/widgets/UiTexture.h"
#include "ui/events/UIEventData.h"
#include "ui/models/BlurBackgroundRender.h"
#include "ui/models/Brelm3DUIRendererMgr.h"
#include "ui/models/CDragRotate.h"
#include "ui/models/UIShadowRender.h"
#include "ui/models/UITextureRendererImage.h"
#include "ui/models/lists/Brelm3DCenterScaleScrollView.h"
#include "ui/models/lists/Brelm3DScrollView.h"
#include "ui/models/lists/Brelm3DScrollViewCamera.h"
#include "ui/models/views/Brelm3DHeroWithMountRenderer.h"
#include "ui/models/views/Brelm3DMonsterRenderer.h"
#include "ui/models/views/Brelm3DWeaponFadeRender.h"
#include "ui/models/views/Brelm3DWeaponRenderer.h"
#include "ui/models/views/BrelmMulti3DUIRenderer.h"
#include "ui/models/views/UILoopChangeWeaponController.h"
#include "ui/windows/BaseUIViewComponent.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {

namespace {

void registerViewRegistry() {
  using Mgr = Brelm3DUIRendererMgr;
  registerEnum<ShadowType>("ShadowType", {"None", "PlaneShadow", "Image", "ProjectorShadow"});
  registerService<Mgr, TCoreSystem>("Brelm3DUIRendererMgr")
      .method("Create3DView_Hero", &Mgr::Create3DView_Hero)
      .method("Create3DView_HeroWithMount", &Mgr::Create3DView_HeroWithMount)
      .method("Create3DView_Mount", &Mgr::Create3DView_Mount)
      .method("Create3DView_Mount_WithShadow", &Mgr::Create3DView_Mount_WithShadow)
      .method("Create3DView_Weapon", &Mgr::Create3DView_Weapon)
      .method("Create3DView_Monster", &Mgr::Create3DView_Monster)
      .method("Create3DView_Buliding", &Mgr::Create3DView_Buliding)
      .method("CreateMulti3DUIRenderer", &Mgr::CreateMulti3DUIRenderer)
      .method("CreateNPCAtScene", &Mgr::CreateNPCAtScene)
      .method("ClearHeroModel", &Mgr::ClearHeroModel)
      .method("EnableGlowGhostTrail1", &Mgr::EnableGlowGhostTrail1)
      .method("ClearUIBgRender1", &Mgr::ClearUIBgRender1)
      .method("SetUIRenderBackground", &Mgr::SetUIRenderBackground)
      .method("SetWeaponUIRenderBackground", &Mgr::SetWeaponUIRenderBackground)
      .method("ChangeUISuperWeaponShow", &Mgr::ChangeUISuperWeaponShow)
      .method("DestroyRenderer", &Mgr::DestroyRenderer)
      .method("OnRendererDestroy", &Mgr::OnRendererDestroy);
}

void registerViewKinds() {
  using Base = Brelm3DUIRenderer;
  using Hero = Brelm3DHeroRenderer;
  using Multi = BrelmMulti3DUIRenderer;
  TypeBuilder<Creator>("Creator").method("PlayAnim", &Creator::PlayAnim, "");
  registerComponent<Base>("Brelm3DUIRenderer")
      .field("m_enableSkin", &Base::m_enableSkin)
      .field("m_enableBloom", &Base::m_enableBloom)
      .field("m_allowHDR", &Base::m_allowHDR)
      .method("GetCreator", &Base::GetCreator);
  registerComponent<Hero, Base>("Brelm3DHeroRenderer")
      .method("ChangeSuperWeapon", &Hero::ChangeSuperWeapon)
      .method("StartWeaponFade", &Hero::StartWeaponFade)
      .method("StopWeaponFade", &Hero::StopWeaponFade)
      .method("EnableModelByLayer", &Hero::EnableModelByLayer);
  registerComponent<Brelm3DHeroWithMountRenderer, Hero>("Brelm3DHeroWithMountRenderer");
  registerComponent<Brelm3DMonsterRenderer, Hero>("Brelm3DMonsterRenderer");
  registerComponent<Brelm3DBuildingRenderer, Hero>("Brelm3DBuildingRenderer");
  registerComponent<Brelm3DMountRenderer, Base>("Brelm3DMountRenderer");
  registerComponent<Brelm3DWeaponRenderer, Base>("Brelm3DWeaponRenderer");
  registerComponent<Multi, Base>("BrelmMulti3DUIRenderer")
      .method("AddCharacter", &Multi::AddCharacter)
      .method("RemoveCharacter", &Multi::RemoveCharacter)
      .method("InitRootPos", &Multi::InitRootPos)
      .method("ReplaceCamera", &Multi::ReplaceCamera)
      .method("AllowHDR", &Multi::AllowHDR)
      .method("CreateCharacterOtherWidgetsAsync", &Multi::CreateCharacterOtherWidgetsAsync);
}

void registerViewCompanions() {
  registerComponent<CDragRotate>("CDragRotate")
      .field("m_weaponAnimator", &CDragRotate::m_weaponAnimator)
      .field("m_rotationSpeed", &CDragRotate::m_rotationSpeed)
      .field("defaultAniName", &CDragRotate::defaultAniName)
      .method("InitPlayerModel", &CDragRotate::InitPlayerModel)
      .method("InitMonsterModel", &CDragRotate::InitMonsterModel)
      .method("InitWeaponModel", &CDragRotate::InitWeaponModel)
      .method("AddRandomAnim", &CDragRotate::AddRandomAnim)
      .method("PlayDefaultAnim", &CDragRotate::PlayDefaultAnim)
      .method("RandomAnim", &CDragRotate::RandomAnim);
  registerComponent<Brelm3DWeaponFadeRender>("Brelm3DWeaponFadeRender")
      .method("StartFade", &Brelm3DWeaponFadeRender::StartFade)
      .method("StopFade", &Brelm3DWeaponFadeRender::StopFade);
  registerComponent<UILoopChangeWeaponController>("UILoopChangeWeaponController")
      .method("InitSuperWeaponData", &UILoopChangeWeaponController::InitSuperWeaponData);
  registerComponent<BlurBackgroundRender>("BlurBackgroundRender")
      .field("isShowBlurBgOnLowPerformanceDevice", &BlurBackgroundRender::isShowBlurBgOnLowPerformanceDevice)
      .method("SetTexture", &BlurBackgroundRender::SetTexture);
  registerComponent<UITextureRendererImage>("UITextureRendererImage")
      .needs<UiTexture>()
      .field("m_curCamera", &UITextureRendererImage::m_curCamera)
      .method("StartRender", &UITextureRendererImage::StartRender)
      .method("EndRedner", &UITextureRendererImage::EndRedner);
  registerComponent<UIShadowRender>("UIShadowRender").method("ChangeTextureSize", &UIShadowRender::ChangeTextureSize);
}

void register3DLists() {
  using List3D = Brelm3DScrollView;
  using Carousel = Brelm3DCenterScaleScrollView;
  registerEnum<ScrollViewShowType>("ScrollViewShowType", {"Left", "Right", "Top", "Bottom", "Center"});
  TypeBuilder<Brelm3DScrollViewCamera>("Brelm3DScrollViewCamera")
      .readOnly("m_camera", &Brelm3DScrollViewCamera::m_camera)
      .readOnly("m_screenTopLeft", &Brelm3DScrollViewCamera::m_screenTopLeft)
      .readOnly("m_screenBotRight", &Brelm3DScrollViewCamera::m_screenBotRight)
      .method("InitCameraRect", &Brelm3DScrollViewCamera::InitCameraRect);
  registerComponent<BrScrollViewMono>("BrScrollViewMono")
      .field("m_3DScrollViewCamera", &BrScrollViewMono::m_3DScrollViewCamera)
      .method("InitLayer", &BrScrollViewMono::InitLayer)
      .method("InitCamera", &BrScrollViewMono::InitCamera);
  registerComponent<List3D, BrScrollViewMono>("Brelm3DScrollView")
      .function("Create", &List3D::Create)
      .function("Create", &List3D::CreateFromResource)
      .function("SetActive", &List3D::SetActive)
      .function("CheckExistScrollView", &List3D::CheckExistScrollView)
      .field("ReSetCameraViewPort", &List3D::ReSetCameraViewPort)
      .method("Init", &List3D::Init)
      .method("Init", &List3D::InitNothing)
      .method("DragOne", &List3D::DragOne)
      .method("DragEnd", &List3D::DragEnd)
      .method("IsDragToEnd", &List3D::IsDragToEnd)
      .method("CanDrag", &List3D::CanDrag)
      .method("Refresh", &List3D::Refresh)
      .method("Refresh", &List3D::RefreshFrom)
      .method("RefreshCallBack", &List3D::RefreshCallBack)
      .method("SelectIndex", &List3D::SelectIndex)
      .method("SetCenter", &List3D::SetCenter)
      .method("GetIndex", &List3D::GetIndex)
      .method("GetBigIndex", &List3D::GetBigIndex)
      .method("SetItemNum", &List3D::SetItemNum);
  registerComponent<Carousel, BrScrollViewMono>("Brelm3DCenterScaleScrollView")
      .function("Create", &Carousel::Create)
      .method("Init", &Carousel::Init)
      .method("OnRefresh", &Carousel::OnRefresh)
      .method("JumpToCenter", &Carousel::JumpToCenter);
}

}  // namespace

void registerModelViews() {
  registerViewRegistry();
  registerViewKinds();
  registerViewCompanions();
  register3DLists();
}

}  // namespace brelm
