/*
 * Turns the names of shader values into ids when the program starts, so that writing a value in a
 * frame needs no search by text. As the members are inline, all sources that include them share
 * one object for each name. An id says nothing about the type of its value: the writer has to
 * choose the setter that fits the shader's declaration.
 */
#pragma once
#include "Ground.h"
#include "engine/render/surfaces/ShaderValues.h"

namespace brelm {

/// The values of shaders that more than one class writes, each looked up once.
struct ShaderPropertyIDs {
  // ---- Lights
  static inline const PropertyId SceneCameraLightColorID{"_SceneCameraLightColor"};
  // The 1 at the end belongs to the name in the shader and doesn't count the lights; the second
  // and third light carry it too.
  static inline const PropertyId PlayerLightColorID{"_PlayerLightColor1"};
  static inline const PropertyId WorldSpaceLightDir{"_WorldSpaceLightDir1"};
  static inline const PropertyId secPlayerLightColorID{"_SecPlayerLightColor1"};
  // The shader's name follows _WorldSpaceLightDir1 here, not the pattern of the other values of
  // this light.
  static inline const PropertyId secPlayerLightDir{"_SecWorldSpaceLightDir1"};
  static inline const PropertyId SecPlayerLightPosID{"_SecPlayerLightPos1"};
  static inline const PropertyId SecPlayerLightAttenFactor{"_SecPlayerLightAttenFactor1"};
  static inline const PropertyId ThirdPlayerLightPosID{"_ThirdPlayerLightPos1"};
  static inline const PropertyId ThirdPlayerLightColorID{"_ThirdPlayerLightColor1"};
  static inline const PropertyId ThirdPlayerLightDir{"_ThirdPlayerLightDir1"};
  static inline const PropertyId ThirdPlayerLightCutoff{"_ThirdPlayerLightCutoff1"};
  static inline const PropertyId ThirdPlayerLightAttenFactor{"_ThirdPlayerLightAttenFactor1"};
  // These two have no 1 at the end and are values apart from those of the player's second light.
  static inline const PropertyId SceneSecLightColor{"_SceneSecLightColor"};
  static inline const PropertyId SceneSecLightDir{"_SceneSecLightDir"};

  // ---- Ambient occlusion
  static inline const PropertyId AOParams{"_AOParams"};
  static inline const PropertyId AOColor{"_AOColor"};
  static inline const PropertyId OcclusionTexture1{"_OcclusionTexture1"};
  static inline const PropertyId OcclusionTexture2{"_OcclusionTexture2"};
  static inline const PropertyId SAOcclusionTexture{"_SAOcclusionTexture"};
  static inline const PropertyId MSVOcclusionTexture{"_MSVOcclusionTexture"};
  static inline const PropertyId CustomDepthNormalTex{"_CustomDepthNormalTexture"};

  // ---- Pictures of passes
  static inline const PropertyId MainTex{"_MainTex"};
  static inline const PropertyId MainTex1{"_MainTex1"};
  static inline const PropertyId ReflectionTex{"_ReflectionTex"};
  // The shader's name is more general than the constant's: written globally, it reaches any shader
  // that declares a _ProjMatrix.
  static inline const PropertyId ReflectProjMatrix{"_ProjMatrix"};
  static inline const PropertyId CustomCameraDepthTex{"_CustomCameraDepthTexture"};
  static inline const PropertyId CustomDepthCameraParams{"_CustomDepthCameraParams"};
  static inline const PropertyId RenderViewportScaleFactor{"_RenderViewportScaleFactor"};

  // ---- Tints and glows
  static inline const PropertyId GrayColor{"_grayClor"};
  static inline const PropertyId GrayItensity{"_grayItensity"};
  static inline const PropertyId ScreenColorCorrectParam{"_ScreenColorCorrectParam"};
  static inline const PropertyId GhostLightColor{"_ghostLightColor"};
  static inline const PropertyId GhostLightParam{"_ghostLightParam"};
  static inline const PropertyId SceneGrayParam{"_SceneGrayParam"};
  static inline const PropertyId HitlightPos{"_HitLightPos"};
  static inline const PropertyId HitlightColor{"_HitLightColor"};
  static inline const PropertyId HitlightParam{"_HitLightParam"};
  static inline const PropertyId RimlightColor{"_RimLightColor"};
  // This and the next are values, not keywords: writing them doesn't switch the keywords of
  // similar name in ShaderKeywords.
  static inline const PropertyId Rimlight_On{"_Rimlight_On"};
  static inline const PropertyId Gray_On{"_Gray_On"};

  // ---- Radial blur
  static inline const PropertyId MotionBlurSampleDist{"_fSampleDist"};
  static inline const PropertyId MotionBlurSampleStren{"_fSampleStrength"};
  static inline const PropertyId MotionBlurCenter{"_radialCenter"};

  // ---- The rest
  static inline const PropertyId CombineLightStrength{"_CombineLightStrength"};
  static inline const PropertyId EnableFxaa{"_enableFxaa"};
  static inline const PropertyId ForceOpacity{"_forceOpacity"};
  static inline const PropertyId PlayerWorldPos{"_PlayerWorldPos"};
};

}  // namespace brelm
