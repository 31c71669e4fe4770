#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// A placeholder: when its object wakes, an instance of a template takes that object's place and name.
class PrefabRef : public Component {
 public:
  using Maker = Delegate<Ptr<SceneObject>(const std::string& resourcePath)>;
  /// Without one, and when it makes nothing, placeholders stay.
  static Maker& objectInstantiateFunc() { return processState<Hook>().make; }

  std::string resourcePath;
  bool isPrefabDisabled = false;

  void onWake() override;

 private:
  struct Hook {
    Maker make;
  };
};

}  // namespace brelm
