#pragma once
#include <array>

#include "Ground.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class SceneActor;

/// What shows who joins the hero's Peerless: glowing wrists with lightning between them while it is ready, and a burst
/// and a fire under everybody when it begins. Teams are given with the hero first; none takes the effects away.
class PeerlessTeamEffects : public Object {
 public:
  using Team = List<SceneActor*>;

  PeerlessTeamEffects();
  ~PeerlessTeamEffects() override;

  /// Every frame, as the wrists move.
  void ShowLinks(const Team& team);
  void ShowBoomFx(const Team& team) const;
  /// It stays where they stood.
  void ShowFireFx(const Team& team);

 private:
  using Slots = List<Ptr<SceneObject>>;

  /// Gives back those beyond so many.
  static void Resize(Slots& slots, int count);
  static bool Fill(Ptr<SceneObject>& slot, const std::string& name, const Ptr<Transform>& parent);
  void ShowSide(const Team& team, size_t side);

  const std::string m_wristFxStr, m_wristLinkFxStr, m_boomFxStr, m_fireFxStr;
  /// Left and right.
  std::array<Slots, 2> m_wristFx, m_linkFx;
  Slots m_fireFxList;
};

}  // namespace brelm
