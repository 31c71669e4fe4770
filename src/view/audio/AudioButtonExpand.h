#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace brelm {

class PlayAudio;

/// The small choices of sound that controls and actors need. It keeps nothing between calls.
class AudioButtonExpand {
 public:
  // ---- Controls
  /// Plays the control's list, each sound after its delay, also when the window has closed by then.
  static void OnClick(const PlayAudio& control);
  /// Plays the first of the list.
  static void OnPress(const PlayAudio& control);

  // ---- Random voices. They are only heard, so battle logic may draw them.
  /// Draws name and volume from that row; the name is empty when silence was drawn. Without a row nothing changes.
  static void GetPlayAudioRandom(std::string& name, float& volume, int groupId);
  /// The same for a name that is a row's number; any other stays.
  static void GetRandomVoice(std::string& name);
  /// The weights are percents; what they leave of a hundred is the chance of -1.
  static int GetRandomGroup(const List<int>& weights);

  // ---- Voices by the ground
  /// A number becomes that pack's sound for the ground; while the hero stands in water any sound becomes a splash.
  static void ActorMoveVoice(std::string& sound);
  static std::string HitBeatDownVoice(int packId);
  /// Empty when there is no such pack, or it has nothing for the map's ground.
  static std::string ByMaskLayerAudio(int packId, int mapId);
  /// The material of a map's ground.
  static int GetLevelConfigDefault(int mapId);
  /// Whether something of the layer lies less than a unit below the position.
  static bool WalkWaterLayerDistance(const Vector3& position, int layer);
};

}  // namespace brelm
