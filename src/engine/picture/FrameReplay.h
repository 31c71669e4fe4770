#pragma once
#include <map>
#include <unordered_set>

#include "engine/picture/Studio.h"
#include "engine/render/DrawLog.h"

namespace engine {

class Collider;
class Texture;
class UiDrawCall;

/// Does once more what stands in the draw log, as far as it leaves work for the studio's queue. Inner part of this
/// folder.
class FrameReplay {
 public:
  /// For the picture of that target (none is the screen), and of all others only those that show in it.
  explicit FrameReplay(Studio& studio, const Texture* wanted = nullptr);
  ~FrameReplay();

  /// What will be on the target when the queue is finished; none is the screen.
  const Image& image(const Texture* target) { return canvas(target, 0).image; }

  // ---- On top of what the cameras show on the screen
  void addColliders();
  void addNames();

 private:
  using Corner = Rasterizer::Corner;
  using Style = Rasterizer::Style;

  void findCover(const Texture* target);
  bool covers(const DrawEntry& entry) const;
  bool isHidden(size_t entry) const;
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

  Studio& studio_;
  std::unordered_set<const Texture*> wanted_;
  /// Those that have been drawn on for this picture.
  std::map<std::pair<const Texture*, int>, Canvas*> canvases_;
  /// What was drawn into that target before that entry is hidden.
  const Texture* covered_ = nullptr;
  size_t cover_ = 0;
  /// Something that is drawn into was shown before it was drawn.
  bool readsAhead_ = false;
};

}  // namespace engine
