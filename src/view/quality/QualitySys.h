#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What has a quality level of its own.
enum class QualityType : int32_t { PlayerQuality = 0, ParticleQuality = 1, SceneQuality = 2 };
/// `Num` stands for the plain resource, without any variant.
enum class QualityLevel : int32_t { Low = 0, Medium = 1, High = 2, Num = 3 };

/// How actors cast their shadows.
enum class ShadowCondition { None = 0, PlaneShadow = 1, ProjectorShadow = 2, RealTimeShadow = 3 };
enum class CameraEffectType { RadiaBlur, BlurOptimized, Bloom, LightFlare, GodRay, Skin, AO, SunShaft, Num };

/// The levels of quality that suit the device and the player, and the variants of resources that belong to them.
class QualitySys : public TCoreSystem<QualitySys> {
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
  /// The level alone; nothing is stored or applied.
  static void SetQuality(QualityType type, QualityLevel level) {
    Shared().m_qualityDic.at(static_cast<size_t>(type)) = level;
  }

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

  static std::string GetQualitySuffix(QualityLevel level);
  static std::string GetParticleSet2QualitySuffix();
  static std::string GetUIQualityPrefabName(const std::string& name, bool hasWeapon) {
    return name + (hasWeapon ? "_ui" : "_01_ui");
  }
  static bool IsUIQualityModel(std::string_view path) { return path.ends_with("_ui.prefab"); }
  static std::string GetHighQualityPrefabName(const std::string& name) {
    return name + GetQualitySuffix(QualityLevel::High);
  }
  static std::string GetModelNameByQuality(const std::string& name, QualityLevel level) {
    return level == QualityLevel::Low ? name + GetQualitySuffix(level) : name;
  }
  static std::string GetMonsterMatNameByQuality(const std::string& name, QualityLevel level) {
    return level == QualityLevel::Low ? name + "_low" : name;
  }

  // ---- The renderer

  static ShadowCondition GetShadowCondition();
  /// What the login scene looks like.
  void UpdateLoginQualityLevel(QualityType qualityType);
  /// Whether the level of the scene allows that screen effect.
  static bool CheckEnableCameraEffect(CameraEffectType type);
  /// False without a main camera.
  bool UpdateMainCameraSetting();
  void Clear();

  void Init() override;

 private:
  struct State {
    std::array<QualityLevel, 3> m_qualityDic{QualityLevel::High, QualityLevel::High, QualityLevel::High};
    bool m_forceShadowLow = false;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
