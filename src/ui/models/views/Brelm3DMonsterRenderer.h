#pragma once
#include "Ground.h"
#include "resources/ResourceTypes.h"
#include "ui/models/views/Brelm3DHeroRenderer.h"

namespace brelm {

/// Shows one model as it is, without weapon or light of its own. An empty name leaves the stage empty, and the callback
/// gets none. The widget is left as it is, on or off.
class PlainModelRenderer : public Brelm3DHeroRenderer {
 public:
  void Create(const Ptr<Transform>& textureTrans, const std::string& stageName, const std::string& modelName,
              bool dragable, const PartCallback& successCallback);

 protected:
  /// Where the model is looked for first; then the fine monster model of that name is taken.
  virtual RessType Folder() const = 0;

 private:
  Routine CreateAsync(Ptr<Transform> textureTrans, std::string stageName, std::string modelName, bool dragable,
                      PartCallback successCallback);
  void CreateMonsterAsync(const std::string& modelName);
};

class Brelm3DMonsterRenderer : public PlainModelRenderer {
 public:
  void SetupStageBg(const Ptr<ScriptTable>& extraParams) { m_background.Take(extraParams); }

 private:
  RessType Folder() const override { return RessType::RT_MonsterPrefab; }
};

class Brelm3DBuildingRenderer : public PlainModelRenderer {
 private:
  RessType Folder() const override { return RessType::RT_BuildingElement; }
};

}  // namespace brelm
