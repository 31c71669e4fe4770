#include "view/effects/small/SmallEffects.h"

#include "engine/effects/TrailRenderer.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/Font.h"
#include "view/effects/small/BezierCurveAnimation.h"
#include "view/effects/small/BrelmTerrainAutoCombine.h"
#include "view/effects/small/DelayedFx.h"
#include "view/effects/small/EffectParts.h"
#include "view/effects/small/LODController.h"
#include "view/effects/small/MaterialAnimations.h"
#include "view/effects/small/RepeateConstructor.h"

namespace brelm {

namespace {

void registerSceneryParts() {
  registerComponent<LODController>("LODController")
      .field("lodGroup", &LODController::lodGroup)
      .field("lod_distance", &LODController::lod_distance)
      .field("distance", &LODController::distance)
      .field("CameraDistance", &LODController::CameraDistance)
      .field("UseGaoMoCastShadow", &LODController::UseGaoMoCastShadow)
      .field("GaoMoIndices", &LODController::GaoMoIndices);
  registerComponent<BrelmLightLodGroup>("BrelmLightLodGroup")
      .field("m_lodDistance", &BrelmLightLodGroup::m_lodDistance);
  using Terrain = BrelmTerrainAutoCombine;
  registerComponent<Terrain>("BrelmTerrainAutoCombine")
      .field("_Splat", &Terrain::_Splat)
      .field("_SplatNormal", &Terrain::_SplatNormal)
      .field("_Control", &Terrain::_Control)
      .field("_SplatTilling", &Terrain::_SplatTilling)
      .field("Refresh", &Terrain::Refresh);
}

void registerTimedParts() {
  TypeBuilder<DelayFxStruct>("DelayFxStruct")
      .field("trans", &DelayFxStruct::trans)
      .field("delayTime", &DelayFxStruct::delayTime);
  registerComponent<DelayedFx>("DelayedFx")
      .field("delayShowTime", &DelayedFx::delayShowTime)
      .field("delayFxList", &DelayedFx::delayFxList)
      .field("isNew", &DelayedFx::isNew)
      .field("m_speed", &DelayedFx::m_speed)
      .field("isPause", &DelayedFx::isPause)
      .method("SetIgnoreDelayTime", &DelayedFx::SetIgnoreDelayTime);
  registerComponent<BrelmDelayShowFx, DelayedFx>("BrelmDelayShowFx")
      .method("AddDelayTrans", &BrelmDelayShowFx::AddDelayTrans);
  registerComponent<BrelmDelayDeathFx, DelayedFx>("BrelmDelayDeathFx")
      .method("SetFxActive", &BrelmDelayDeathFx::SetFxActive);

  using Flight = BezierCurveAnimation;
  registerComponent<Flight>("BezierCurveAnimation")
      .field("_gravityOption", &Flight::_gravityOption)
      .field("_H_Pivot", &Flight::_H_Pivot)
      .field("_Offset_r", &Flight::_Offset_r)
      .field("_animationTime", &Flight::_animationTime)
      .field("_endAnimationTime", &Flight::_endAnimationTime)
      .field("XCurve", &Flight::XCurve)
      .field("YCurve", &Flight::YCurve)
      .field("ZCurve", &Flight::ZCurve);
}

void registerMaterialAnimations() {
  registerComponent<BrelmDissolveController>("BrelmDissolveController")
      .field("m_fDestruktionSpeed", &BrelmDissolveController::m_fDestruktionSpeed);
  registerComponent<BrelmRenderQueueController>("BrelmRenderQueueController")
      .field("m_rendererQueue", &BrelmRenderQueueController::m_rendererQueue);
  registerComponent<BrelmSpriteAnimator>("BrelmSpriteAnimator")
      .field("scrollSpeed", &BrelmSpriteAnimator::scrollSpeed)
      .field("countX", &BrelmSpriteAnimator::countX)
      .field("countY", &BrelmSpriteAnimator::countY)
      .field("invertalTime", &BrelmSpriteAnimator::invertalTime);
  registerComponent<UVScroller>("UVScroller")
      .field("targetMaterialSlot", &UVScroller::targetMaterialSlot)
      .field("speedX", &UVScroller::speedX)
      .field("speedY", &UVScroller::speedY)
      .field("speedX2", &UVScroller::speedX2)
      .field("speedY2", &UVScroller::speedY2)
      .field("_MainTexVector", &UVScroller::_MainTexVector)
      .field("_CutoutVector", &UVScroller::_CutoutVector);
  registerComponent<BrelmUVController, UVScroller>("BrelmUVController");
  registerComponent<BrelmBadUVController, UVScroller>("BrelmBadUVController");
  registerComponent<ColorAnimation>("ColorAnimation")
      .field("_ColorSpeed", &ColorAnimation::_ColorSpeed)
      .field("ColorSpeed", &ColorAnimation::ColorSpeed)
      .field("Intensity", &ColorAnimation::Intensity);
}

void registerEffectParts() {
  registerComponent<RepeateConstructor>("RepeateConstructor")
      .field("m_defaultWidth", &RepeateConstructor::m_defaultWidth)
      .field("m_maxWidth", &RepeateConstructor::m_maxWidth)
      .field("m_count", &RepeateConstructor::m_count);
  registerComponent<BrelmParticleScaler>("BrelmParticleScaler")
      .method("ScaleParticles", &BrelmParticleScaler::ScaleParticles);
  registerComponent<ClearTrailRenderOnEnable>("ClearTrailRenderOnEnable")
      .field("allTrail", &ClearTrailRenderOnEnable::allTrail);
  registerComponent<RichTextDataPrefab>("RichTextDataPrefab")
      .field("textMat", &RichTextDataPrefab::textMat)
      .field("font", &RichTextDataPrefab::font)
      .field("uiTextMat", &RichTextDataPrefab::uiTextMat)
      .field("uifont", &RichTextDataPrefab::uifont)
      .field("textData", &RichTextDataPrefab::textData);
  using Area = RoundAreaRandomFxData;
  registerComponent<Area>("RoundAreaRandomFxData")
      .field("FxObject", &Area::FxObject)
      .field("Interval", &Area::Interval)
      .field("radius", &Area::radius)
      .field("time", &Area::time)
      .field("init_num", &Area::init_num)
      .field("delay", &Area::delay)
      .field("createFxDuration", &Area::createFxDuration);
}

}  // namespace

void registerSmallEffects() {
  registerSceneryParts();
  registerTimedParts();
  registerMaterialAnimations();
  registerEffectParts();
}

}  // namespace brelm
