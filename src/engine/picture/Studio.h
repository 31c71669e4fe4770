#pragma once
#include <map>
#include <memory>

#include "engine/base/Ptr.h"
#include "engine/picture/PaintQueue.h"

namespace engine {

class Texture;

/// What pictures are painted with, kept from one to the next. Inner part of this folder.
class Studio {
 public:
  /// For that target, with whatever was painted on it before.
  std::shared_ptr<Canvas> canvas(const Texture* target, int layer, int width, int height);
  /// What is left on a texture from the last picture, if that had any use for it; else none.
  std::shared_ptr<const Canvas> kept(const Texture& target);
  /// To be called after each picture: canvases that it did without go.
  void tidy();

  PaintQueue queue;

 private:
  struct Place {
    std::shared_ptr<Canvas> canvas;
    /// Held, so that no other texture gets its address.
    Ptr<const Texture> target;
    int lastPicture = 0;
  };
  std::map<std::pair<const Texture*, int>, Place> places_;
  int picture_ = 0;
};

}  // namespace engine
