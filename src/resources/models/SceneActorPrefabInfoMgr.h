#pragma once
#include <map>

#include "core/systems/TSingleton.h"
#include "resources/models/SceneActorPrefabInfo.h"

namespace brelm {

enum class QualityLevel : int32_t;
enum class QualityType : int32_t;

/// Finds out once for each model and level of quality which of its templates exists. Without the check of the quality
/// the answer is the plain template.
class SceneActorPrefabInfoMgr : public TSingleton<SceneActorPrefabInfoMgr> {
 public:
  /// None for an empty path.
  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(const std::string& srcPath, QualityType qualityType,
                                                    bool needCheckQualtiySet, bool checkMergeMesh, bool needDemote);
  /// For hero cards; the player's own has a level of its own.
  Ptr<SceneActorPrefabInfo> GetPlayerSceneActorPrefabInfo(const std::string& srcPath, bool needCheckQualtiySet,
                                                          bool isHero, bool checkMergeMesh);
  void Clear() { m_SceneActorPrefabInfoDic.clear(); }

 private:
  Ptr<SceneActorPrefabInfo> Find(const std::string& srcPath, QualityType type, QualityLevel level, bool checkMergeMesh);

  std::map<std::pair<std::string, QualityLevel>, Ptr<SceneActorPrefabInfo>> m_SceneActorPrefabInfoDic;
};

}  // namespace brelm
