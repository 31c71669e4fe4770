#pragma once
#include "Ground.h"
#include "engine/assets/AssetStore.h"
#include "engine/scene/Scene.h"

namespace brelm {

/// The engine's own ways to what is built in, and to the scenes of open bundles.
class IResourceLoadProxy : public Object {
 public:
  virtual Ptr<Object> Load(const std::string& path) = 0;
  virtual Ptr<AssetRequest> LoadAsync(const std::string& path) = 0;
  /// False, or none, when there is no such scene.
  virtual bool LoadScene(const std::string& scene, SceneSet::Mode mode) = 0;
  virtual Ptr<Request> LoadSceneAsync(const std::string& scene, SceneSet::Mode mode) = 0;
};

class DefaultResourceLoadProxy : public IResourceLoadProxy {
 public:
  Ptr<Object> Load(const std::string& path) override { return AssetStore::load(path); }
  Ptr<AssetRequest> LoadAsync(const std::string& path) override { return AssetStore::loadLater(path); }
  bool LoadScene(const std::string& scene, SceneSet::Mode mode) override { return SceneSet::open(scene, mode); }
  Ptr<Request> LoadSceneAsync(const std::string& scene, SceneSet::Mode mode) override {
    return SceneSet::openLater(scene, mode);
  }
};

}  // namespace brelm
