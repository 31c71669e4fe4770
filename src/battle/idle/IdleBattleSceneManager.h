#pragma once
#include "battle/InstanceSlot.h"
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Texture;
}

namespace brelm {

class IdleBattleConfig;
class IdleBattleEnemyController;
class IdleBattlePlayerController;
class MonsterWeaponAttch;

/// A small fight that goes on by itself inside a window: three of the player's cards strike at monsters that keep
/// coming. It is only for the eye, with no actors, no health and no server.
///
/// It has a scene of its own, whose camera draws into a texture over a background picture. Closing only hides that
/// scene; the fighters last until it goes.
class IdleBattleSceneManager : public TCoreSystem<IdleBattleSceneManager>, public IUpdateable {
 public:
  static constexpr char SceneName[] = "GuaJiZhanDou", CameraNodeName[] = "IdleBattleCamera",
                        SceneRootNodeName[] = "SceneRoot";

  /// Calls back once, when the scene is there.
  void OpenScene(const Delegate<void()>& callback);
  /// While it is open, also before the scene is there. A card for each place, or 0; the widget shows the battle.
  void SetCardsAndRT(const List<int>& cards, const Ptr<Transform>& widget);
  void Close();
  /// The scene goes: so do the fighters and the texture.
  void OnSceneRelease();
  /// It ends with the map, also before its scene has come.
  void OnMapLeft();

  const List<Ptr<IdleBattlePlayerController>>& GetPlayerList() const { return m_playerList; }
  const List<Ptr<IdleBattleEnemyController>>& GetEnemyList() const { return m_enemyList; }

  void Init() override;
  void Update() override;
  void Release() override;

  Ptr<Transform> m_rootTrans;
  /// Where the battle is heard: near the hero, since the listener stays in the main scene.
  Vector3 SoundPlayerPos;

 private:
  /// A fighter on its way. Monsters have the card 0.
  struct Arrival : Object {
    void Cancel();

    int cardID = 0, index = 0;
    InstanceSlot model;
    Ptr<MonsterWeaponAttch> weapon;
  };

  void OnBattleSceneLoaded();
  void Build();
  void ShowIn(const Ptr<Transform>& widget);
  void BindTexture() const;
  void ChangeCard();
  void LoadMonsterModel(int monsterID, int cardID, int index);
  void OnMonsterLoadFinish(const Ptr<Arrival>& arrival);
  void Clear();

  bool m_isOpen = false, m_isLoaded = false;
  Delegate<void()> m_sceneLoadedCallBack;
  Ptr<IdleBattleConfig> m_config;

  List<int> m_cardIDList;
  List<Ptr<Arrival>> m_arrivals;
  List<Ptr<IdleBattlePlayerController>> m_playerList;
  List<Ptr<IdleBattleEnemyController>> m_enemyList;

  Ptr<Camera> m_sceneCamera;
  Ptr<RenderTexture> m_renderTexture;
  Ptr<Texture> bgZhanDou;
  /// The part of the picture that is shown.
  Vector2 m_idleBattleBGScale, m_idleBattleBGOffset;
};

/// In the idle battle's scene: tells when that goes.
class IdleBattleSceneObserveMono : public Component {
 public:
  void onDestroy() override;
};

}  // namespace brelm
