#pragma once
#include <optional>

#include "battle/InstanceSlot.h"
#include "battle/sandtable/EScenarioStateType.h"
#include "battle/sandtable/ModelLightItem.h"

namespace brelm {

class AnimationContext;

/// The hero of one country before the sand table. A click on him chooses the country; his clips and lights follow the
/// view.
class ScenarioCardModel : public Object {
 public:
  /// False when the anchor lacks a part, or the card is not known.
  bool Init(int cardID, const Ptr<Transform>& parent);
  /// Asks anew how his country stands, and lets him wait.
  void ReSet();
  /// A model that has not come yet begins with the last one asked for.
  void PlayAnimator(EScenarioStateType type, float speed = 1, float process = 0, float fade = 0,
                    float callBackProcess = 0.99f);
  void Update();
  void Release();
  void OnClick();

  /// The path of a monster's finest model; empty for one that is not known.
  static std::string GetSceneActorPrefabInfo(int monsterID);

  int nCountry = 0;
  std::string mCountryName;
  /// The country is in the game at all, and the player has come so far.
  bool bOpen = false, bUnLock = false;

 private:
  void InstanceCallback(const Ptr<SceneObject>& model);
  void InstanceAnimatorCallback(const Ptr<SceneObject>& holder);
  void ChangeLights(bool isChosen, bool bRightNow);
  void ActivateColliders(bool active) const;

  int m_monsterID = 0;
  Ptr<Transform> m_playerRoot, m_lightRoot, m_modelBodyRoot;
  Ptr<Component> m_uiBrTigger;
  InstanceSlot m_InstanceObject, m_AnimatorObject;
  /// There once the model has its controller.
  Ptr<AnimationContext> m_animationText;
  std::optional<EScenarioStateType> m_lastType;
  ModelLightItem m_frontlight, m_backlight;
};

}  // namespace brelm
