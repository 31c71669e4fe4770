#pragma once
#include <string>

#include "engine/animation/ClipRun.h"
#include "engine/animation/HashedName.h"
#include "engine/animation/Playback.h"
#include "engine/animation/Pose.h"
#include "engine/scene/Component.h"

namespace engine {

class DataFile;
class PropertyBlock;
class Renderer;

/// Plays a model whose movements were baked into a texture: no bones move, so that crowds cost little. Its states are
/// its clips, by name; whatever is asked to play begins at once. Things that hang on a joint need it to be switched on.
class BakedPlayer : public Component {
 public:
  enum class WrapMode { Once, Loop };
  /// What the model shows besides its own looks.
  enum class Effect { None, HitLight, RimLight, Frozen, Ghost };

  BakedPlayer();
  ~BakedPlayer() override;

  List<Ptr<AnimationClip>> clips;
  /// The baked movements.
  Ptr<DataFile> texture;
  /// Has clips to play.
  bool isReady() const noexcept { return !clips.empty(); }

  // ---- Playing. States that it doesn't have are ignored. There is one layer; the number is there so that an animator
  // can be asked the same.

  void play(HashedName state, int layer = 0, float normalizedTime = 0);
  /// The fade is the picture's alone: the new state counts at once.
  void crossFade(HashedName state, float normalizedDuration, int layer = 0, float normalizedTime = 0);
  bool hasState(HashedName state) const { return find(state) >= 0; }

  /// The name of the state that plays, also after its end. Empty before the first.
  std::string playingState() const;
  /// 0.5 in the middle, and on beyond 1.
  float normalizedTime() const { return static_cast<float>(run_.rounds()); }
  /// Seconds at speed 1.
  float length() const { return run_.clip() ? run_.clip()->length : 0; }
  WrapMode wrapMode() const { return run_.isLooping() ? WrapMode::Loop : WrapMode::Once; }

  float speed = 1;
  CullingMode cullingMode = CullingMode::AlwaysAnimate;
  /// Whether the model is in view, as its owner sees it.
  bool isVisible = true;

  /// While it is in use, the object of that name below the model follows the baked movement.
  void useJoint(HashedName joint, bool use);

  // ---- Looks

  Effect effect = Effect::None;
  bool isTransparent = false;
  /// The values of this model alone. Say `materialChanged` after changing them.
  const Ptr<PropertyBlock>& propertyBlock() const noexcept { return block_; }
  void materialChanged();

  /// Loads the movements of a kind of model before the first one is shown.
  static void preload(const std::string& name, const Ptr<DataFile>& texture);

  /// The part that the frame plays.
  void passFrame();
  void onEnable() override;
  void onDisable() override;

 private:
  int find(HashedName state) const;
  void bindJoints();

  ClipRun run_;
  OrderedSet<int32_t> joints_;
  Pose pose_;
  Ptr<PropertyBlock> block_;
};

}  // namespace engine
