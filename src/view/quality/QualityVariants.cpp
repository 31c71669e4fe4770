#include "core/settings/Constants.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "resources/loaders/ResLoaderManager.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

constexpr char kPlain[] = ".prefab";

/// By type and level.
constexpr const char* ResQualitySuffixs[3][3] = {
    {"_D.prefab", "_H.prefab", "_H.prefab"},
    {"_D.prefab", "_D.prefab", ".prefab"},
    {"_D.prefab", "_H.prefab", "_H.prefab"},
};

bool exists(const std::string& path) { return ResLoaderManager::Instance()->ContaintsResources(path); }

/// The ending of the first variant that exists, from a level up to, but without, another.
std::string findEnding(QualityType type, QualityLevel from, QualityLevel to, const std::string& path) {
  for (int level = static_cast<int>(from); level < static_cast<int>(std::min(to, QualityLevel::Num)); ++level) {
    std::string ending = QualitySys::GetResPathLastNameByQualtiyTypeAndLevel(type, static_cast<QualityLevel>(level));
    if (exists(path + ending)) return ending;
  }
  return kPlain;
}

}  // namespace

QualityLevel QualitySys::GetQualityLevelByType(QualityType type, bool needCheckQualtiySet, bool isHero,
                                               bool needDemote) {
  if (!needCheckQualtiySet) return QualityLevel::Num;
  if (isHero) return GetSelfQualityLevel();
  const int level = static_cast<int>(GetQualityLevelByType(type));
  return static_cast<QualityLevel>(needDemote ? std::max(level - 1, 0) : level);
}

QualityLevel QualitySys::GetSelfQualityLevel() {
  return MapTools::CheckIsUnknowMapType() ? QualityLevel::Low : GetQualityLevelByType(QualityType::PlayerQuality);
}

bool QualitySys::NeedDemoteQualityLevel(int monsterQuality) {
  return isMediumQuality() && monsterQuality < Constants::ELITE_MIN_QULITY;
}

std::string QualitySys::GetResPathLastNameByQualtiyTypeAndLevel(QualityType type, QualityLevel level) {
  const auto row = static_cast<size_t>(type), column = static_cast<size_t>(level);
  if (row >= 3 || column >= 3 || MapTools::CheckIsUnknowMapType()) return kPlain;
  return ResQualitySuffixs[row][column];
}

std::string QualitySys::GetQualitySetResourceByCheck(QualityType type, QualityLevel level, const std::string& path) {
  return path + findEnding(type, level, QualityLevel::Num, path);
}

std::string QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType type, const std::string& path,
                                                                    bool needCheck) {
  return ModifyResourceWithoutSuffixPathByQualitySet(type, GetQualityLevelByType(type), path, needCheck);
}

std::string QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(QualityType type, QualityLevel level,
                                                                    const std::string& path, bool needCheck) {
  if (path.empty()) return path;
  return needCheck ? GetQualitySetResourceByCheck(type, level, path) : path + kPlain;
}

std::string QualitySys::ModifyPlayerResourceWithoutSuffixPathByQualitySet(QualityLevel level, const std::string& path,
                                                                          QualityType type, QualityLevel maxLv) {
  return path.empty() ? path : path + findEnding(type, level, maxLv, path);
}

std::string QualitySys::GetModelResNameByQualitySet(QualityType type, const std::string& rootPath,
                                                    const std::string& modelName) {
  if (modelName.empty()) return modelName;
  const std::string ending = findEnding(type, GetQualityLevelByType(type), QualityLevel::Num, rootPath + modelName);
  return replaceText(modelName + ending, kPlain, "");
}

std::string QualitySys::ModifyResourcePath(const std::string& path, const std::string& suffix) {
  const std::string variant = path + suffix + kPlain;
  return exists(variant) ? variant : path + kPlain;
}

bool QualitySys::ModifyResourcePath(const std::string& path, QualityLevel level, std::string& result) {
  const std::string variant = path + GetQualitySuffix(level) + kPlain;
  const bool isThere = exists(variant);
  result = isThere ? variant : path;
  return isThere;
}

std::string QualitySys::GetQualitySuffix(QualityLevel level) {
  if (level == QualityLevel::Low) return LOW_QUALITY_SUFFIX;
  return level == QualityLevel::Medium || level == QualityLevel::High ? HIGH_QUALITY_SUFFIX : EMPTY_SUFFIX;
}

std::string QualitySys::GetParticleSet2QualitySuffix() {
  const QualityLevel level = GetQualityLevelByType(QualityType::ParticleQuality);
  return GetQualitySuffix(level == QualityLevel::Medium ? QualityLevel::Low : level);
}

ShadowCondition QualitySys::GetShadowCondition() {
  const QualityLevel level = GetQualityLevelByType(QualityType::PlayerQuality);
  if (Shared().m_forceShadowLow || level == QualityLevel::Low) return ShadowCondition::PlaneShadow;
  if (level != QualityLevel::Medium && level != QualityLevel::High) return ShadowCondition::None;
  return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) ? ShadowCondition::RealTimeShadow
                                                              : ShadowCondition::ProjectorShadow;
}

}  // namespace brelm
