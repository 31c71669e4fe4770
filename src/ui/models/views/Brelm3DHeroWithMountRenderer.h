#pragma once
#include "Ground.h"
#include "ui/models/views/Brelm3DHeroRenderer.h"
#include "ui/models/views/Brelm3DMountRenderer.h"

namespace brelm {

/// Shows a hero in the saddle. The stage brings the lights along, and has "itemModel" inside its "prefabRoot". Genes
/// that name no model leave him standing there.
class Brelm3DHeroWithMountRenderer : public Brelm3DHeroRenderer {
 public:
  /// The callback gets the hero. Throws KeyMissing for one without his rows.
  void Create(const Ptr<Transform>& textureTrans, const HeroShow& rider, const MountShow& mount,
              const PartCallback& successCallback);

 private:
  Routine CreateAsync(Ptr<Transform> textureTrans, HeroShow rider, MountShow show, PartCallback successCallback);
  void CreateStageAndLightAsync(const Ptr<Transform>& textureTrans, const std::string& path);
  void CreateMountAsync(const List<int>& genes);
  void Saddle(const Ptr<SceneObject>& hero, const Ptr<SceneObject>& mount);
};

}  // namespace brelm
