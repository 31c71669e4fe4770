#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Transform.h"
#include "ui/hud/items/NewHeadItemType.h"

namespace engine {
class SceneObject;
class UiLabel;
class UiWidget;
}  // namespace engine

namespace brelm {

class MonsterData;
class SceneActor;

/// The widgets over one actor: a top view that the module places, and below its "root" a name and a bar, each from a
/// template that the kind names.
///
///   OnCreate, then any number of times: Init, showing and hiding, OnRecycle; in the end Destroy
///
/// `Init` may also come straight after another actor's turn. A hidden name or bar stays active, far off the screen.
/// What a template lacks is passed over, and so is a template that is missing.
class HeadNameItemBase : public Object {
 public:
  static constexpr Vector3 ms_outScreenPosition{10000, 10000, 0};

  /// The hero has nothing over his head, unless he is an escort chariot.
  static bool IsUnmarkedHero(const SceneActor& actor);

  virtual void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent);
  virtual void Init(SceneActor& actor);
  virtual void OnRecycle();
  virtual void Destroy();

  /// What is shown is brought up to date first.
  virtual void ShowName(bool show);
  virtual void ShowHP(bool show);
  virtual void UpdateName() {}
  virtual void UpdateHp() {}

  // ---- Every frame, for the kinds that have such

  virtual void Update() {}
  virtual void UpdateHeadNameDepth(const Vector3& /*cameraPos*/) {}
  virtual void SetTaskIconState(int /*type*/, int /*num*/) {}

  /// Each is nullptr when there is none.
  Transform* m_topUIViewTrans() const { return m_top.get(); }
  Transform* m_nameItemTrans() const { return m_name.get(); }
  Transform* m_hpItemTrans() const { return m_hp.get(); }

  NewHeadItemType m_itemType = NewHeadItemType::None;
  LifePtr<SceneActor> m_actor;
  /// His, when he got the item.
  int64_t m_serialID = 0;
  Ptr<MonsterData> m_monsterData;
  bool m_isShowingName = false, m_isShowingHP = false;

 protected:
  using Node = Ptr<Transform>;

  /// A colour from the tables, which is read only when it is another than before.
  struct Tint {
    void Apply(const Ptr<UiWidget>& widget, const std::string& colour);
    std::string applied;
  };

  /// nullptr for a kind that has no such widget.
  virtual const char* GetNameItemAssetName() const = 0;
  virtual const char* GetHPItemAssetName() const = 0;
  bool NeedNameItem() const { return GetNameItemAssetName(); }
  bool NeedHPItem() const { return GetHPItemAssetName(); }

  /// One more template below "root", inactive. It goes back with the item.
  Node AddExtra(const char* assetName);
  /// The label on "name", added if there is none.
  Ptr<UiLabel> NameLabel() const;
  /// Shows the card's title of rank in that node, or switches the node off.
  void ShowPvpTitle(const Node& node) const;
  /// Of the maximum, in fixed point; 0 without one.
  float HealthRatio() const;

  Node m_top, m_name, m_hp;

 private:
  Node AddPart(const char* assetName);
  void SetAlpha(float alpha) const;

  Node m_rootTrans;
  /// All that hangs below "root".
  List<Node> m_parts;
};

}  // namespace brelm
