#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
class Renderer;
class Transform;
}  // namespace engine

namespace brelm {

/// The scaffold around a building that is being raised, and the hammer above it. They fade in and out together.
class BuildingUpgradeFXMgr {
 public:
  /// One that is missing is logged; the other works without it.
  void Init(const Ptr<Transform>& effect, const std::string& scenename);
  void ShowOrHide(bool show, bool rightNow, float duration);
  void Update(float deltaTime);

 private:
  struct Part {
    bool Find(const Ptr<Transform>& effect, const std::string& name);
    void Set(const char* property, float value) const;

    Ptr<Transform> m_rootTs;
    List<Ptr<Renderer>> m_Renderer;
  };

  void Activate(bool active) const;
  void ShowShare(float share) const;

  Part m_HammerItem, m_ScaffoldItem;
  float m_Duration = 0, m_curTime = 0;
  bool m_needUpdate = false, m_isShow = false;
};

}  // namespace brelm
