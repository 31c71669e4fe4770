/*
 * Names the shader keywords in one place, so that the code that switches a keyword and the code
 * that clears it use the same text. The strings have to match the shaders letter by letter, while
 * the constants' own names are free and often differ from them.
 */
#pragma once

namespace brelm {

/// The keywords that materials and the global state of shaders switch.
struct ShaderKeywords {
  // ---- Light and shadow
  static constexpr char CSMShadow_ON[] = "_CSM_SHADOW";
  // The same string as Gray_On below: whoever switches one switches the other on that material.
  static constexpr char GrayEffect_ON[] = "_GRAYSURF_ON";
  static constexpr char Rimlight_ON[] = "_RIMLIGHT_ON";
  static constexpr char Rimlight_ON2[] = "_USERIMLIGHT_ON";
  static constexpr char RecvSecLight_On[] = "_RECVSECLIGHT_ON";

  // ---- The whole picture or scene
  static constexpr char ScreenGray_On[] = "SCREEN_SPACE_GRAY";
  static constexpr char ScreenColorCorrect_On[] = "SCREEN_COLOR_CORRECT_ON";
  static constexpr char RealtimeLight_On[] = "_REALTIME_ON";
  // Not the keyword of GrayEffect_ON, despite the likeness; that one is _GRAYSURF_ON.
  static constexpr char GlobalGray_On[] = "_GRAYEFFECT_ON";
  static constexpr char KalVoren_On[] = "_KALVOREN";
  static constexpr char LoginScene_On[] = "_LOGINSCENE";
  static constexpr char SimpleRender_On[] = "_SIMPLE_RENDER_ON";

  // ---- Actors
  static constexpr char Frozen_On[] = "_FROZENSURF_ON";
  static constexpr char Gray_On[] = "_GRAYSURF_ON";
  static constexpr char Ghost_On[] = "_GHOST_ON";
  static constexpr char HitLight_On[] = "_HITLIGHT_ON";
  static constexpr char HitLight_On2[] = "_HITLIGHT_ON2";
  static constexpr char SSSS_On[] = "_SSSS_ON";
  static constexpr char Hair_On[] = "_HAIR_ON";
  static constexpr char AO_On[] = "_AO_ON";
  static constexpr char UseGray_On[] = "_USEGRAY_ON";

  // ---- Passes and their inputs
  static constexpr char UseRealReflection_On[] = "_USE_REALREFLECT_ON";
  static constexpr char UseDepth_On[] = "_USE_DEPTH_ON";
  // The spelling is part of the keyword and has to change together with the shaders.
  static constexpr char UseSceneDepth_On[] = "_USE_SCENENDEPTH_ON";
  static constexpr char MountVenis_On[] = "_MOUNT_VEINS_ON";
  static constexpr char UseCustomDepth[] = "_USE_CUSTOMDEPTH_ON";
  static constexpr char UseBuildinDepth[] = "_USE_BUILDIN_DEPTH";
  static constexpr char UseDecal_On[] = "_USEDECAL_ON";
  // A keyword of its own, apart from the one for materials below; switching one leaves the other
  // as it was.
  static constexpr char EnableGlobalMultiLight[] = "_MULTILIGHT2_ON";
  static constexpr char EnableMatMultiLight[] = "_MAT_MULTILIGHT2_ON";
};

}  // namespace brelm
