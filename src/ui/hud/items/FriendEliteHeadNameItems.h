#pragma once

#include "ui/hud/items/NewEliteHeadNameItem.h"

namespace brelm {

/// Name and health of a friend that counts. Where a player has several actors, his own have another colour. Bars do not
/// show where nobody fights.
class NewFriendEliteHeadNameItem : public NewEliteHeadNameItem {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void Init(SceneActor& actor) override;
  void ShowName(bool show) override;
  void ShowHP(bool show) override;
  void UpdateName() override;
  void UpdateHp() override;

 protected:
  const char* GetNameItemAssetName() const override { return "NewFriendEliteNameItem"; }
  const char* GetHPItemAssetName() const override { return "TopNameHpFriendItem"; }

 private:
  bool MayShow() const;
  bool IsOneOfMyCards() const;
  std::string Name() const;
  std::string Colour() const;

  Ptr<UiLabel> m_nameLabel;
  Ptr<UiWidget> m_hpSprite;
  Tint m_curNameColor, m_curHPColor;
};

/// The same with a player's title of rank and, in some battles, his super armour. In a duel there is only the title.
class NewFriendPVPHeadNameItem : public NewFriendEliteHeadNameItem {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void Init(SceneActor& actor) override;
  void Update() override;

 private:
  const char* GetNameItemAssetName() const override;
  const char* GetHPItemAssetName() const override;

  Node m_pvpTitleTrans;
};

}  // namespace brelm
