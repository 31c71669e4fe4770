#pragma once

#include <optional>
#include <utility>

#include "ui/hud/items/NewEliteHeadNameItem.h"

namespace brelm {

/// Name, health and super armour of an enemy that counts, with the mark of what he is, and the icon of a task.
class NewEnemyEliteHeadNameItem : public NewEliteHeadNameItem {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void Init(SceneActor& actor) override;
  void ShowName(bool show) override;
  void Update() override;
  /// Types 1 and 2 have an icon each; a number above 0 stands on it.
  void SetTaskIconState(int type, int num) override;

 private:
  const char* GetNameItemAssetName() const override { return "NewEnemyEliteNameItem"; }
  const char* GetHPItemAssetName() const override { return "NewEnemyEliteHPItem"; }
  void ShowMark(const SceneActor& actor) const;

  Node m_collapseTrans, m_taskIcon;
  bool m_needXP = false;
  /// Type and number, while the icon is on.
  std::optional<std::pair<int, int>> m_task;
};

/// The same with a player's title of rank.
class NewEnemyPVPHeadNameItem : public NewEnemyEliteHeadNameItem {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void Init(SceneActor& actor) override;

 private:
  Node m_pvpTitleTrans;
};

}  // namespace brelm
