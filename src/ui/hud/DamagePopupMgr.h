#pragma once

#include <array>
#include <deque>

#include "Ground.h"
#include "core/systems/TCoreSystem.h"
#include "engine/math/Color.h"
#include "ui/hud/DamagePopupInfo.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class SceneActor;
enum class QualityLevel : int32_t;

/// Shows the numbers and words that rise over actors, between `InitData` and `Cleanup`.
///
/// Requests come with `UI_Msg_UpdateDamagePopup` and wait half a second at most. Four are shown in a frame, for a
/// second each. In a crowd monsters take turns, and old pop-ups make room early.
class DamagePopupMgr : public TCoreSystem<DamagePopupMgr>, public IUpdateable {
 public:
  static constexpr char DamagePopupRootNodeName[] = "DamagePopupNode";
  static constexpr char NpcDamagePopupRootNodeName[] = "npc", PlayerDamagePopupRootNodeName[] = "player";
  static constexpr char NormalDamagePrefabName[] = "DamageLabel", PlayerDamagePrefabName[] = "PlayerDamageLabel";
  static constexpr int MaxExistPopupNum = 20, MaxPopupNumPerFrame = 4, NodeNumPerBatch = 10;

  /// Below a node of the battle's window. The counts, by DamagePopupType, are of labels to make in advance.
  void InitData(const Ptr<Transform>& root, const List<int>& npcPreloadCounts, const List<int>& playerPreloadCounts);
  void Cleanup();

  /// Whether the player wants to see them over an actor of this size.
  bool CheckDamagePopupEnable(SceneActor* actor) const;
  void UpdateQualitySet(QualityLevel level);
  /// The smallest shape of creature that gets them.
  int PopupFilterShape = 1;

  void AddDamagePopup(SceneActor* actor, const Ptr<DamagePopupInfo>& info);

  /// A node among the monsters' labels with room for another child.
  Ptr<Transform> GetFreeNormalBatchNode();
  static void AddPopupGroupPanel(const Ptr<SceneObject>& gb, int depth);

  void Init() override {}
  void Release() override;
  void Update() override;

 private:
  /// An instance that holds the labels of all kinds, of which one is active.
  struct DamagePopupRecord : Object {
    void Free();

    int recycleId = 0;
    Ptr<SceneObject> gb;
    Ptr<Transform> displayTrans;
    /// The label's own: the two of its gradient and that of its edge.
    std::array<Color, 3> colours;
    bool unUsed = true;
  };
  struct DamagePopupGroup {
    Ptr<Transform> node;
    List<Ptr<DamagePopupRecord>> popupList;
  };
  /// The hero's labels, or everybody else's.
  struct Side {
    const char* prefabName;
    std::array<DamagePopupGroup, static_cast<size_t>(DamagePopupType::Max)> groups = {};
  };
  struct DamagePopupContext {
    /// Since when it waits, and then since when it shows.
    double startTime;
    LifePtr<SceneActor> actor;
    Ptr<DamagePopupInfo> damageInfo;
    Ptr<DamagePopupRecord> record = nullptr;
  };

  static void Preload(Side& side, const List<int>& counts, int most);
  static Ptr<DamagePopupRecord> CreateRecord(Side& side, size_t kind);
  static Ptr<DamagePopupRecord> TakeRecord(Side& side, DamagePopupType kind);
  void RemoveExpired();
  void MakeRoom();
  void ShowWaiting();
  /// False when there is no label for it.
  bool Show(DamagePopupContext request);

  bool m_bInited = false;
  /// None when the window has brought its own.
  Ptr<SceneObject> m_damagePopupNodeGB;
  Side m_npc{NormalDamagePrefabName}, m_player{PlayerDamagePrefabName};
  List<Ptr<Transform>> m_npcNormalBatchNodes;
  /// Those that wait, and those that show.
  std::deque<DamagePopupContext> m_popupTaskQueue, m_damagePopupQueue;
};

}  // namespace brelm
