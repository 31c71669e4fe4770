#pragma once
#include "Ground.h"
#include "engine/math/Bounds.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/render/shapes/Renderer.h"

namespace brelm {

class LODController;

/// A thing of the scene as the shadows know it: a renderer, or all levels of detail of one thing.
class ObjData : public Object {
 public:
  explicit ObjData(const Ptr<Renderer>& renderer);
  explicit ObjData(const Ptr<LodGroup>& group);

  bool IsValid() const { return !isRemoved && m_source; }
  /// Tells whether it was the record of that object.
  bool Remove(const Ptr<SceneObject>& go);
  /// What draws the shadow: the coarsest level, except where the controller asks for the one that is shown.
  const List<Ptr<Renderer>>& GetRenderers();
  /// The level that is shown.
  const List<Ptr<Renderer>>& GetCulingRenderers() const;

  /// In the world, as it was when the record was made.
  Bounds bounds;

 private:
  int ShownLevel() const;
  /// A coarse renderer casts as the shown one of the same material does, and as itself when it is shown.
  void MatchCasting(const Ptr<Renderer>& coarse, int shownLevel);

  Ptr<Component> m_source;
  Ptr<LODController> lodController;
  /// The finest first. A single renderer is one level.
  List<List<Ptr<Renderer>>> lods;
  List<Ptr<Renderer>> renders;
  OrderedMap<Ptr<Renderer>, Renderer::ShadowMode> dimoShadowCastMode;
  /// What `renders` was made for.
  int lodIdx = -1;
  bool useGaoMoCaster = false, isRemoved = false;
};

}  // namespace brelm
