#pragma once
#include "actors/components/SceneActorComponent.h"

namespace brelm {

/// Plays a whole chain of a card at one press: "A" so many times, then "B", and "B" again for an extra skill. It
/// presses each key as soon as it would be taken, and stops when the card does anything but cast.
class ActorAutoCastComboComponent : public SceneActorComponent {
 public:
  /// Starts the chain with that number, from 0, if the card stands or walks; or stops the one that runs.
  void HandleAutoCastCombo(bool start, int comboIdx);
  int GetComboCount() const { return m_comboKeyMapList.count(); }

  // ---- In a shared battle a key of this player goes round by the server, and plays when it arrives
  void OnKeySent() { m_isKeyUnderWay = true; }
  void OnKeyArrived() { m_isKeyUnderWay = false; }

  void InitData(const Ptr<CreateActorParam>& data) override;
  void Update(float deltaTime) override;
  void OnActorOutSight() override { m_isCastingCombo = false; }
  void OnActorDestory() override;

  /// The chain that ends in an extra skill; -1 when there is none.
  int m_exComboIdx = -1;
  bool m_isCastingCombo = false;

 private:
  void TryCastSkill();
  void Tell(bool started) const;

  int m_comboIdx = 0;
  /// How long the card's chain is, at least, once the key that is under way has arrived.
  int m_keysToCome = 0;
  bool m_isKeyUnderWay = false;
  /// For each chain: the keys so far, and the next one.
  List<OrderedMap<std::string, std::string>> m_comboKeyMapList;
};

}  // namespace brelm
