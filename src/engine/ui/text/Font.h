#pragma once
#include <unordered_map>

#include "engine/assets/Asset.h"
#include "engine/ui/text/Typeface.h"

namespace engine {

/// A font that can be drawn in every size. The file is a table of the widths of characters; those that it does not name
/// are as wide as without a font.
///
///   size: 1000                      # the font size that the widths are for
///   advances: {A: 667, i: 222, " ": 250}
class Font : public Asset, public Typeface {
 public:
  float advance(char32_t character, int fontSize) const override;
  /// As a part of the font size.
  void setAdvance(char32_t character, float share) { advances_[character] = share; }

 protected:
  /// A file of outlines says nothing here: the widths are then the standard ones.
  void readBytes(const std::string& bytes) override;
  void readText(const TextNode& text) override;

 private:
  std::unordered_map<char32_t, float> advances_;
};

}  // namespace engine
