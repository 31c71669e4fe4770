/*
 * Turns a model's plain path into the template for one level of quality and keeps the answer. The
 * public getters settle the level; Find then looks up path and level together and asks QualitySys
 * only on a miss. Later calls get the same shared object until Clear empties the table, so a
 * caller must not write to it.
 */
#include "resources/models/SceneActorPrefabInfoMgr.h"

#include "resources/ResourcePathConst.h"
#include "view/quality/QualitySys.h"

namespace brelm {

Ptr<SceneActorPrefabInfo> SceneActorPrefabInfoMgr::GetSceneActorPrefabInfo(const std::string& srcPath,
                                                                           QualityType qualityType,
                                                                           bool needCheckQualtiySet,
                                                                           bool checkMergeMesh, bool needDemote) {
  if (srcPath.empty()) return nullptr;
  return Find(srcPath, qualityType,
              QualitySys::GetQualityLevelByType(qualityType, needCheckQualtiySet, false, needDemote), checkMergeMesh);
}

Ptr<SceneActorPrefabInfo> SceneActorPrefabInfoMgr::GetPlayerSceneActorPrefabInfo(const std::string& srcPath,
                                                                                 bool needCheckQualtiySet, bool isHero,
                                                                                 bool checkMergeMesh) {
  const QualityType type = QualityType::PlayerQuality;
  return Find(srcPath, type, QualitySys::GetQualityLevelByType(type, needCheckQualtiySet, isHero, false),
              checkMergeMesh);
}

Ptr<SceneActorPrefabInfo> SceneActorPrefabInfoMgr::Find(const std::string& srcPath, QualityType type,
                                                        QualityLevel level, bool checkMergeMesh) {
  // The subscript makes an empty entry on a miss, and info refers to that entry, so assigning to
  // it below is what stores the result.
  Ptr<SceneActorPrefabInfo>& info = m_SceneActorPrefabInfoDic[{srcPath, level}];
  if (info) return info;
  info = make<SceneActorPrefabInfo>();
  info->m_srcPath = srcPath;
  info->m_ResourcePath = QualitySys::GetQualitySetResourceByCheck(type, level, srcPath);
  // Tested on the path that QualitySys chose, not on srcPath.
  info->m_isMergeRess =
      checkMergeMesh && info->m_ResourcePath.find(ResourcePathConst::MERGE_MESH_PATH) != std::string::npos;
  return info;
}

}  // namespace brelm
