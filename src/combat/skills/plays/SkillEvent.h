#pragma once
#include "actors/states/machines/IStateEvent.h"

namespace brelm {

class CCombo;

/// Asks an actor to play a combo. Its sender takes a combo back that is not played.
class SkillEvent : public TStateEvent<SkillEvent>, public StateEventInterface {
 public:
  int GetStateType() const override;
  /// The combo stays.
  void ResetValue() override { IsRelease = m_bForce = m_ingoreGameState = false; }

  const Ptr<CCombo>& m_Combo() const { return _m_combo; }
  /// Stamps the combo with the present frame.
  void SetCombo(const Ptr<CCombo>& combo);

  bool IsRelease = false;
  bool m_bForce = false;
  /// Also while the battle has not begun, or is over.
  bool m_ingoreGameState = false;

 private:
  Ptr<CCombo> _m_combo;
};

}  // namespace brelm
