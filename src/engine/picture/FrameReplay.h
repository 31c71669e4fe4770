#pragma once
#include <map>
#include <unordered_map>
#include <unordered_set>

#include "engine/picture/PaintQueue.h"
#include "engine/render/DrawLog.h"

namespace engine {

class Collider;
class Texture;
class UiDrawCall;

/// Does once more what stands in the draw log. Inner part of this folder.
class FrameReplay {
 public:
  /// Paints that target (none is the screen), and of all others only those that show in it.
  explicit FrameReplay(const Texture* wanted = nullptr);

  /// What is on the target now; none is the screen.
  const Image& image(const Texture* target) { return canvas(target, 0).image; }

  // ---- On top of what the cameras show on the screen
  void addColliders();
  void addNames();

 private:
  using Corner = Rasterizer::Corner;
  using Style = Rasterizer::Style;

  void findSources();
  void play();
  void draw(const DrawEntry& entry);
  void drawMesh(const DrawEntry& entry, const Matrix4& place);
  void drawWidgets(const DrawEntry& entry, const UiDrawCall& call, const std::vector<Corner>& corners);
  void blit(const DrawEntry& entry);

  std::vector<Corner> corners(const DrawEntry& entry, const Matrix4& place) const;
  Rasterizer rasterizer(const DrawView& view, const Style& style);
  void setTexture(const DrawEntry& entry, Style& style);
  const Image* picture(const Texture& texture);
  Canvas& canvas(const Texture* target, int layer);
  Rasterizer overlay(const DrawView& view);
  void addCollider(const Collider& collider, Matrix4 toPicture, Rasterizer& rasterizer);
  /// Where on the screen the cameras have looked from, each of them once.
  std::vector<Ptr<DrawView>> screenViews() const;

  /// Finished before a canvas is cleared or read, and before another one is drawn on.
  PaintQueue queue_;
  std::unordered_set<const Texture*> wanted_;
  const Canvas* queuedOn_ = nullptr;
  std::map<std::pair<const Texture*, int>, Canvas> canvases_;
  std::unordered_map<const Texture*, Image> pictures_;
  /// For what nothing hides.
  std::vector<float> noDepth_;
  /// Something that is drawn into was shown before it was drawn.
  bool readsAhead_ = false;
};

}  // namespace engine
