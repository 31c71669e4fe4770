#pragma once

#include "ui/hud/items/HeadNameItemBase.h"

// The items without a panel of their own, which a crowd shares its draws with.

namespace brelm {

/// A bar of a set width, in one layer or two.
class BarHeadNameItem : public HeadNameItemBase {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void UpdateHp() override;

 protected:
  void LayOut(float width, bool isMultiHP);
  void SetValues(float lower, float upper) const;

  bool m_isMultiHP = false;

 private:
  Node m_hpRoot, m_lowerLayer, m_upperLayer;
};

/// A soldier has no name. His bar grows with his maximum health, and beyond a limit it gets a second layer.
class NormalHeadNameItem : public BarHeadNameItem {
 public:
  void Init(SceneActor& actor) override;
  void UpdateHp() override;

 protected:
  /// The constants of the health at which the bar begins to grow, and of twice that at which it stops.
  NormalHeadNameItem(int minValueConstant, int maxValueConstant);

  const char* GetNameItemAssetName() const override { return nullptr; }

 private:
  void FitToMaximum();

  const float m_HPBarMinValue, m_HPBarMaxValue;
  float m_maxHP = 0;
};

class NewEnemyNormalHeadNameItem : public NormalHeadNameItem {
 public:
  NewEnemyNormalHeadNameItem() : NormalHeadNameItem(2008088, 2008089) {}
  /// Things, and what cannot be hurt, show none.
  void ShowHP(bool show) override;

 private:
  const char* GetHPItemAssetName() const override { return "TopNameHpNormalItem"; }
};

class NewFriendNormalHeadNameItem : public NormalHeadNameItem {
 public:
  NewFriendNormalHeadNameItem() : NormalHeadNameItem(2008086, 2008087) {}
  void ShowHP(bool show) override;

 private:
  const char* GetHPItemAssetName() const override { return "TopNameHpFriendNormalItem"; }
};

/// In the arena everybody has his name and a bar of the same width.
class ArenaHeadNameItem : public BarHeadNameItem {
 public:
  void Init(SceneActor& actor) override;
};

class NewEnemyArenaHeadNameItem : public ArenaHeadNameItem {
  const char* GetNameItemAssetName() const override { return "NewEnemyEliteNameItem"; }
  const char* GetHPItemAssetName() const override { return "TopNameHpNormalItem"; }
};

class NewFriendArenalHeadNameItem : public ArenaHeadNameItem {
 public:
  /// Of the template only the bar itself shows.
  void Init(SceneActor& actor) override;

 private:
  const char* GetNameItemAssetName() const override { return "NewFriendEliteNameItem"; }
  const char* GetHPItemAssetName() const override { return "TopNameHpFriendNormalItem"; }
};

}  // namespace brelm
