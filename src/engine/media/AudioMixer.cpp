/*
 * Turns the list of names in a mixer file into groups and finds them again by walking that list in
 * file order. Among groups of the same name, group gives back the first.
 */
#include "engine/media/AudioMixer.h"

#include "engine/base/TextNode.h"

namespace engine {

List<Ptr<AudioMixerGroup>> AudioMixer::findGroups(std::string_view part) const {
  List<Ptr<AudioMixerGroup>> found;
  for (const Ptr<AudioMixerGroup>& group : groups_) {
    if (group->name().find(part) != std::string::npos) found.push_back(group);
  }
  return found;
}

Ptr<AudioMixerGroup> AudioMixer::group(std::string_view name) const {
  for (const Ptr<AudioMixerGroup>& group : groups_) {
    if (group->name() == name) return group;
  }
  return nullptr;
}

void AudioMixer::readText(const TextNode& text) {
  for (const TextNode& name : text.at("groups").items) groups_.push_back(make<AudioMixerGroup>(name.as<std::string>()));
}

}  // namespace engine
