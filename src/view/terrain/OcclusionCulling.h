#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class DataFile;
}  // namespace engine

namespace brelm {

/// Hides the buildings of the main city that the camera cannot see from where it stands. That was computed beforehand
/// with all buildings there, so a hidden mesh shows again when all that stood in one of its rays has gone.
class OcclusionCulling : public Component {
 public:
  /// Nothing is hidden until the buildings are there.
  static void SetMeshGoInitializeState(bool isInitialized);
  /// Links the meshes of a building's model to the data, by their route from the model's root; or unlinks them.
  static void InsertGameObject(const Ptr<SceneObject>& go) { AddOrRemoveGameObject(go, true); }
  static void RemoveGameObject(const Ptr<SceneObject>& go) { AddOrRemoveGameObject(go, false); }
  static void AddOrRemoveGameObject(const Ptr<SceneObject>& go, bool add);
  /// The names from below the root down to the node.
  static std::string GetRoute(const Ptr<Transform>& node, const Ptr<Transform>& root, const std::string& splitter);
  /// Replaces all data and links. What is damaged is logged, and then nothing is ever hidden.
  static void Load(std::string_view meshList, std::string_view compressedCells);

  void onStart() override;
  void onFrame() override;

  bool enable = true, debug = false;
  Ptr<Camera> mainCamera;
  Ptr<DataFile> visiblityMeshJson, occlusionDataJson;

 private:
  bool resetGoState = false;
};

}  // namespace brelm
