#pragma once
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"

namespace engine {

class AudioMixer;

/// One channel of a mixer, into which sources play.
class AudioMixerGroup : public Object {
 public:
  explicit AudioMixerGroup(std::string name) : name_(std::move(name)) {}
  const std::string& name() const noexcept { return name_; }

 private:
  std::string name_;
};

/// Named groups of sounds. Its file:
///
///   groups: [music, skill, ui]
class AudioMixer : public Asset {
 public:
  /// Those that have the text in their name, in the order of the file; the empty text finds all.
  List<Ptr<AudioMixerGroup>> findGroups(std::string_view part) const;
  /// None when there is no group of exactly that name.
  Ptr<AudioMixerGroup> group(std::string_view name) const;

 protected:
  void readText(const TextNode& text) override;

 private:
  List<Ptr<AudioMixerGroup>> groups_;
};

}  // namespace engine
