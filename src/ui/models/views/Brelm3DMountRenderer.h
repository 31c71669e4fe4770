#pragma once
#include "Ground.h"
#include "ui/models/Brelm3DUIRenderer.h"

namespace brelm {

class SpringBoneSys;

/// A mount as a window asks for it, with or without a rider.
struct MountShow {
  /// Turns and scales the stage's "prefabRoot", and leaves the mount plain inside it.
  void Pose(const Ptr<SceneObject>& stage, const Ptr<SceneObject>& mount) const;

  List<int> genes;
  Vector3 rotation, scale;
  ModelCameraPose camera;
};

/// Shows a mount alone. Genes that name no model leave the stage empty, and the callback gets none.
class Brelm3DMountRenderer : public Brelm3DUIRenderer {
 public:
  Brelm3DMountRenderer();
  ~Brelm3DMountRenderer() override;

  /// With its flat shadow.
  void Create(const Ptr<Transform>& textureTrans, const std::string& stageName, const MountShow& show,
              const Ptr<Transform>& bgTrans, const PartCallback& successCallBack) {
    CreateWithShadow(textureTrans, stageName, show, {}, bgTrans, successCallBack);
  }
  void CreateWithShadow(const Ptr<Transform>& textureTrans, const std::string& stageName, const MountShow& show,
                        const ModelShadow& shadow, const Ptr<Transform>& bgTrans, const PartCallback& successCallBack);

 private:
  Routine CreateAsync(Ptr<Transform> textureTrans, std::string stageName, MountShow show, ModelShadow shadow,
                      Ptr<Transform> bgTrans, PartCallback successCallBack);
  void CreateMountAsync(const List<int>& genes);

  const Ptr<SpringBoneSys> m_springBoneSys;
};

}  // namespace brelm
