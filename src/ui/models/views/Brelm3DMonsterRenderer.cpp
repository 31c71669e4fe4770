/*
 * Shows a single model on a stage, with no weapon, flag or light loaded for it. The coroutine
 * starts stage and model together, waits once for both, then places the model and hands it to the
 * callback. Subclasses only choose the folder that is searched first.
 */
#include "ui/models/views/Brelm3DMonsterRenderer.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "ui/models/ModelParts.h"
#include "view/effects/SpringBoneSys.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void PlainModelRenderer::Create(const Ptr<Transform>& textureTrans, const std::string& stageName,
                                const std::string& modelName, bool dragable, const PartCallback& successCallback) {
  StartCreateProcess(textureTrans, CreateAsync(textureTrans, stageName, modelName, dragable, successCallback));
}

Routine PlainModelRenderer::CreateAsync(Ptr<Transform> textureTrans, std::string stageName, std::string modelName,
                                        bool dragable, PartCallback successCallback) {
  CreateStageAsync(textureTrans, ResourceMgr::GetRessTypePath(RessType::RT_UIItem, stageName));
  CreateMonsterAsync(modelName);
  while (m_mainCreator->HasLoadingResource()) co_yield kNextPart;

  const Ptr<SceneObject> model = Part(ResType::Character);
  ModelParts::PutUnder(model, m_prefabRoot);
  // Without a model there is nothing to turn, so drag and springs are left out. The springs get
  // the model after it has been placed.
  if (dragable && model) {
    SetCDragRotate(textureTrans, ModelType::Monster, {});
    m_springBoneSys->Init(model);
    m_springBoneSys->SetEnable(ESpringManagerType::AllRibbon, /*smooth=*/true);
  }
  InitLayer(Part(ResType::P_Stage));
  ClearCreator(textureTrans);
  if (successCallback) successCallback(model);
}

void PlainModelRenderer::CreateMonsterAsync(const std::string& modelName) {
  // No load is started for an empty name, so the wait is for the stage alone and the model stays
  // null.
  if (modelName.empty()) return;
  const std::string path =
      ModelParts::PathOrMonster(Folder(), modelName, QualitySys::GetHighQualityPrefabName(modelName));
  ModelParts::LoadCharacterAsync(*m_mainCreator, ResType::Character, path, &ModelParts::PrepareFigure);
}

}  // namespace brelm
