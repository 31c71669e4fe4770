#pragma once
#include "engine/render/shapes/Renderer.h"

namespace engine {

/// The light that a weapon draws through the air while it is swung. It keeps its flags and its mesh; the mesh stays
/// empty.
class WeaponTrail : public Renderer {
 public:
  /// Whether the swing adds to the trail. `activate` and `deactivate` set it, too.
  bool active = false;
  /// The trail stands still in the air.
  bool paused = false;
  /// The trail ends at once, whatever the swing does.
  bool forcesEnd = false;

  /// Begins a new trail.
  void activate();
  /// The trail goes, together with what is in the air.
  void deactivate();
  /// Removes what is in the air; the swing goes on.
  void clear();
  /// Gives the memory back until the next `activate`.
  void releaseMesh();

  /// Whether the trail is to be seen, all switches taken together.
  bool isShown() const;
  Ptr<Mesh> drawnMesh() const override;

  /// The switch for all weapons, for devices that are short of power. On unless set.
  static bool isAllowed();
  static void setAllowed(bool allowed);

 private:
  Ptr<Mesh> mesh_;
};

}  // namespace engine
