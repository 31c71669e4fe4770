#pragma once
#include <optional>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/math/Bounds.h"
#include "engine/math/Vector4.h"
#include "engine/ui/widgets/UiRect.h"

namespace engine {

class Texture;
class UiDrawCall;
class UiWidget;

/// Draws the widgets below it, as few draws as their order allows, and can cut them off at the edges of a region.
///
/// Everything of a panel lies over everything of panels of a lower depth. In a panel widgets are drawn by depth, then
/// in the order in which they were made; neighbours that need the same material, texture and layer become one draw.
/// Only what has changed is built anew, at the end of each frame. Moving a panel, or its region, builds nothing.
class UiPanel : public UiRect {
 public:
  /// Scripts know these numbers.
  enum class Clip { None = 0, Texture = 1, Soft = 3 };

  UiPanel() : UiRect(true) {}

  int depth = 0;
  float alpha() const override { return alpha_; }
  void setAlpha(float alpha) override { alpha_ = alpha; }

  // ---- The region: centre x and y, width, height, in the panel's own space
  Clip clip = Clip::None;
  Vector4 baseRegion{0, 0, 300, 200};
  /// Moves the region. A scroll view that moves the panel by d changes this by -d, so that the region stays in place.
  Vector2 clipOffset;
  /// How far inside the edges the picture begins to fade, with a soft clip.
  Vector2 softness{4, 4};
  /// Whether scroll views keep their content out of the soft edge.
  bool keepsSoftEdgeFree = true;
  /// What the picture is cut out by, with a texture clip; white lets it through.
  Ptr<Texture> clipTexture;

  bool isClipping() const noexcept { return clip != Clip::None; }
  /// The region with its offset; without a clip the whole screen, as the panel sees it.
  Vector4 region() const;
  /// Its width and height.
  Vector2 viewSize() const;
  Rect localRect() const override;
  void setRect(const Rect& rect) override;

  /// Whether a point in the world lies in the region, and in those of all panels above, as far as they clip.
  bool contains(const Vector3& point) const;

  /// The draws of this panel in their order, as the last refresh has built them.
  const List<Ptr<UiDrawCall>>& drawCalls() const noexcept { return drawCalls_; }
  /// The render queue at which they began then.
  int firstQueue() const noexcept { return firstQueue_; }

  /// Builds what has changed in all panels. Done at the end of every frame.
  static void refreshAll();

  void onEnable() override;
  void onDisable() override;

 private:
  friend class UiWidget;
  struct Run;
  static void gatherWidgets(uint64_t look);
  void refresh(uint64_t look, int& queue);
  std::vector<Run> findRuns();
  void chooseDraws(std::vector<Run>& runs);
  void releaseDraws();
  /// The part of the world that this panel and those above it leave to be seen.
  std::optional<Bounds> clipBounds() const;

  float alpha_ = 1;
  int firstQueue_ = 3000;
  std::vector<UiWidget*> widgets_;
  List<Ptr<UiDrawCall>> drawCalls_;
};

}  // namespace engine
