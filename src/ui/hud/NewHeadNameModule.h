#pragma once

#include <array>

#include "Ground.h"
#include "core/systems/SystemModuleMgr.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector2.h"
#include "ui/hud/items/NewHeadItemType.h"

namespace engine {
class Transform;
}

namespace brelm {

class HeadNameItemBase;
class HeadObjectSys;
class SceneActor;

/// Gives actors their name and bars, and holds each over its actor, facing the camera and about equally large from any
/// distance.
///
/// Items are pooled by kind. Where a kind has a cap, one more actor takes the item of the one who has had his longest,
/// who gets another when one is free.
class NewHeadNameModule : public ISystemModule {
 public:
  // ---- One actor

  /// Makes the item or gives it back. An actor out of view gets none.
  void ShowActorHeadNameItem(SceneActor* actor, bool show);
  /// nullptr when he has none, and is not to get one.
  HeadNameItemBase* GetHeadNameItem(SceneActor* actor, bool createIfNotExist);
  static NewHeadItemType GetHeadNameItemType(const SceneActor& actor);
  void RecyleNameItem(int64_t serialID);
  void UpdateActorHPItem(SceneActor* actor);
  /// The icon beside the name of an enemy elite: its type, and a number.
  void UpdateCurTaskNum(const SceneActor& actor, float x, float y);

  // ---- All of them. Names and bars are hidden apart; each comes back as it was, however often it was hidden.

  void HideAllActorHeadItem(bool includeName, bool includeHP);
  void ShowAllActorHeadItem(bool includeName, bool includeHP);

  // ---- Pools

  /// Below 1 there is none.
  static int GetHeadNameItemCountLimit(NewHeadItemType type);
  Ptr<Transform> GetNameRoot(NewHeadItemType type) const;
  /// With what the present map will need.
  void PreLoadHeadName();
  /// Every item goes, idle ones too.
  void Clear();

  void Init() override;
  void SetParent(Object* parent) override;
  void Reset() override {}
  void Release() override;
  void Update() override;
  void LateUpdate() override {}

 private:
  struct Pool {
    List<Ptr<HeadNameItemBase>> unused;
    /// The oldest first.
    List<Ptr<HeadNameItemBase>> used;
    int limit = 0;
  };
  /// The names of all actors, or their bars.
  struct Part {
    void (HeadNameItemBase::*show)(bool);
    bool HeadNameItemBase::*isShowing;
    bool isHidden = false;
    /// How each is to come back, by serial id.
    OrderedMap<int64_t, bool> wanted = {};
  };
  struct Tuning {
    float m_scaleStandard = 0, m_scaleAddFactor = 0, m_minScale = 0, m_maxScale = 0;
    float m_offsetStandard = 0, m_offsetFactor = 0;
  };

  void AddHandlers();
  Pool& PoolOf(NewHeadItemType type) { return m_pools.at(static_cast<size_t>(type)); }
  Ptr<HeadNameItemBase> MakeItem(NewHeadItemType type) const;
  Ptr<HeadNameItemBase> CreateNameItemByType(NewHeadItemType type);
  /// One of the living who have lost theirs to others gets the free one.
  void ServeNext(NewHeadItemType type);
  void PreLoadNameItemByType(NewHeadItemType type, int count);
  void HideAll(Part& part);
  void ShowAll(Part& part);
  void ForgetHiding();
  /// `spread` is the height that the camera sees at the distance 1.
  void Place(HeadNameItemBase& item, const Transform& camera, float spread) const;

  HeadObjectSys* m_parentSys = nullptr;
  std::array<Pool, static_cast<size_t>(NewHeadItemType::Max)> m_pools;
  OrderedMap<int64_t, Ptr<HeadNameItemBase>> m_headNameItemDic;
  OrderedMap<int64_t, Vector2> m_taskInfoCacheDic;
  Part m_names{}, m_bars{};
  Tuning m_tuning;
};

}  // namespace brelm
