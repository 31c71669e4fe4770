#pragma once
#include <array>

#include "core/systems/TCoreSystem.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// What has a quality level of its own.
enum class QualityType : int32_t { PlayerQuality = 0, ParticleQuality = 1, SceneQuality = 2 };
/// `Num` stands for the plain resource, without any variant.
enum class QualityLevel : int32_t { Low = 0, Medium = 1, High = 2, Num = 3 };

/// How actors cast their shadows.
enum class ShadowCondition { None = 0, PlaneShadow = 1, ProjectorShadow = 2, RealTimeShadow = 3 };
enum class CameraEffectType { RadiaBlur, BlurOptimized, Bloom, LightFlare, GodRay, Skin, AO, SunShaft, Num };

/// The levels of quality that suit the device and the player, the variants of resources that belong to them, and what
/// they mean to the renderer.
///
/// Setting a level shows in what is loaded from then on. The renderer follows with `CommitQuality`, which every change
/// of the map brings; it writes the switches of the components that draw, and each reads them at its next update.
class QualitySys : public TCoreSystem<QualitySys>, public IUpdateable {
 public:
  // ---- Levels

  static QualityLevel GetQualityLevelByType(QualityType type) {
    return Shared().m_qualityDic.at(static_cast<size_t>(type));
  }
  /// For one actor: `Num` without the check, the hero's own level, or the type's, one lower if asked.
  static QualityLevel GetQualityLevelByType(QualityType type, bool needCheckQualtiySet, bool isHero, bool needDemote);
  static QualityLevel GetSelfQualityLevel();
  static QualityLevel GetSceneQualityLevel() { return GetQualityLevelByType(QualityType::SceneQuality); }
  static bool isLowQuality() { return GetSceneQualityLevel() == QualityLevel::Low; }
  static bool isMediumQuality() { return GetSceneQualityLevel() == QualityLevel::Medium; }
  /// On middling devices common monsters look simpler than elites.
  static bool NeedDemoteQualityLevel(int monsterQuality);
  /// Nothing is applied. A stored level outlives the process, and holds over the device's rating.
  static void SetQuality(QualityType type, QualityLevel level, bool needStore = false);
  /// The same for callers from outside: an unknown type is passed over.
  static void SetQualityLevel(QualityType type, QualityLevel level, bool needStore);
  /// All three types.
  static void SetAllQualityLevels(QualityLevel level, bool needStore);

  // ---- Variants. Paths come without suffix and extension. A search goes from a level upwards to the first variant
  // that exists, and ends with the plain resource.

  static std::string GetResPathLastNameByQualtiyTypeAndLevel(QualityType type, QualityLevel level);
  static std::string GetQualitySetResourceByCheck(QualityType type, QualityLevel level, const std::string& path);
  /// Without the check the plain resource; empty for an empty path.
  static std::string ModifyResourceWithoutSuffixPathByQualitySet(QualityType type, const std::string& path,
                                                                 bool needCheck);
  static std::string ModifyResourceWithoutSuffixPathByQualitySet(QualityType type, QualityLevel level,
                                                                 const std::string& path, bool needCheck);
  /// Searches the levels below `maxLv`.
  static std::string ModifyPlayerResourceWithoutSuffixPathByQualitySet(QualityLevel level, const std::string& path,
                                                                       QualityType type, QualityLevel maxLv);
  /// The variant's name, without folder and extension.
  static std::string GetModelResNameByQualitySet(QualityType type, const std::string& rootPath,
                                                 const std::string& modelName);

  /// That one variant if it exists, else the plain resource.
  static std::string ModifyResourcePath(const std::string& path, const std::string& suffix);
  static std::string ModifyResourcePath(const std::string& path, QualityLevel level) {
    return ModifyResourcePath(path, GetQualitySuffix(level));
  }
  /// False, with the path as it came, when it does not exist.
  static bool ModifyResourcePath(const std::string& path, QualityLevel level, std::string& result);

  static constexpr char LOW_QUALITY_SUFFIX[] = "_D", HIGH_QUALITY_SUFFIX[] = "_H", EMPTY_SUFFIX[] = "";
  /// Of a character's model for windows: with its weapon, and without.
  static constexpr char UI_QUALITY_SUFFIX[] = "_ui", UI_IDLE_QUALITY_SUFFIX[] = "_01_ui";
  static constexpr char UI_QUALITY_END_STR[] = "_ui.prefab";
  static constexpr char MONSTER_MAT_lOW[] = "_low";
  static std::string GetQualitySuffix(QualityLevel level);
  static std::string GetParticleSet2QualitySuffix();
  static std::string GetUIQualityPrefabName(const std::string& name, bool hasWeapon) {
    return name + (hasWeapon ? UI_QUALITY_SUFFIX : UI_IDLE_QUALITY_SUFFIX);
  }
  static bool IsUIQualityModel(std::string_view path) { return path.ends_with(UI_QUALITY_END_STR); }
  static std::string GetHighQualityPrefabName(const std::string& name) {
    return name + GetQualitySuffix(QualityLevel::High);
  }
  static std::string GetModelNameByQuality(const std::string& name, QualityLevel level) {
    return level == QualityLevel::Low ? name + GetQualitySuffix(level) : name;
  }
  static std::string GetMonsterMatNameByQuality(const std::string& name, QualityLevel level) {
    return level == QualityLevel::Low ? name + MONSTER_MAT_lOW : name;
  }

  // ---- The renderer

  void CommitQuality() { UpdateQualityLevel(QualityType::SceneQuality); }
  /// Puts the level of that type in force.
  void UpdateQualityLevel(QualityType type);
  /// What the login scene looks like.
  void UpdateLoginQualityLevel(QualityType type);
  /// False without a main camera.
  bool UpdateMainCameraSetting();
  /// Shows the scene's groups of details that its level affords.
  static void UpdateLODGroupActive();
  static void HandleLODGroupActive(QualityLevel level, const Ptr<SceneObject>& sceneRoot);
  /// Whether the level of the scene allows that screen effect. None is allowed before `Init`.
  static bool CheckEnableCameraEffect(CameraEffectType type);
  /// The share of each sound group's cap that may play at once; 0 until a level was put in force.
  static float SoundMaxCntPercent() { return Shared().SoundMaxCntPercent; }
  /// Offers the player the next lower level, unless that was done a short while ago.
  void HandleLowFPSWarning();

  // ---- Shadows and water

  static ShadowCondition GetShadowCondition();
  /// Looks for the scene's shadow rig; without one actors keep their plane shadows.
  void InitShadowRenderer();
  void ReloadShadowRenderer();
  /// What `HideEffects` can hide; may be added up.
  static constexpr int WATER = 1, SHADOW = 2;
  /// While something else fills the screen. Does nothing before the player has logged in.
  static void HideEffects(int mask);
  static void ShowEffects();

  void Init() override;
  void Update() override;
  void Release() override;
  void Clear() {}

  /// Of the object that carries a scene's shadow rig.
  static constexpr char ShadowRigName[] = "ShadowRenderCameraSetup";
  /// The preference that keeps cascaded shadows off while it is 1.
  static constexpr char DisableShadowKey[] = "DisableShadow";

  bool m_bEnableRealTimeShadow = true;
  /// The player wants no advice about his frame rate.
  bool m_isRefuseLowFpsIntroduce = false;

 private:
  struct State {
    std::array<QualityLevel, 3> m_qualityDic{QualityLevel::High, QualityLevel::High, QualityLevel::High};
    bool m_bInited = false, m_forceShadowLow = false;
    float SoundMaxCntPercent = 0;
    Ptr<SceneObject> s_water;
    int s_effectMask = 0;
  };
  static State& Shared() { return processState<State>(); }

  /// What still waits for a camera.
  enum UpdateSetFlag { PostEffects = 1, CameraSetting = 2, All = 3 };

  void InitQualitySet();
  void InitEventHandles();

  Ptr<SceneObject> m_shadowRenderer;
  int m_updateSetFlags = All;
  /// Server time before which no advice is given.
  int m_noQualityTipsTime = 0;
};

}  // namespace brelm
