#pragma once

#include "ui/hud/items/NewEliteHeadNameItem.h"

// Where people walk about rather than fight, there are names and no bars.

namespace brelm {

class CardActor;

class MainCityNPCHeadNameItem : public NewEliteHeadNameItem {
 public:
  void Init(SceneActor& actor) override;
  void UpdateName() override;
  void UpdateHp() override {}

 private:
  const char* GetNameItemAssetName() const override { return "NewFriendEliteNameItem"; }
  const char* GetHPItemAssetName() const override { return nullptr; }

  Tint m_curNameColor;
};

/// Another player: his name, his position, his guild's badge, his title of rank and his title of honour.
class MainCityPlayerHeadNameItem : public HeadNameItemBase {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void Init(SceneActor& actor) override;
  void Destroy() override;
  void UpdateName() override;

 private:
  const char* GetNameItemAssetName() const override { return "TopNamePlayerNameItem"; }
  const char* GetHPItemAssetName() const override { return nullptr; }

  void ShowPosition(const CardActor* card, const Ptr<UiLabel>& name) const;
  void ShowGuild(const CardActor* card) const;
  void ShowTitle(const CardActor* card);
  /// In place of the one that is there or on its way, if that is another. No name is none.
  void SetTitleEffect(const std::string& name, const Node& parent);

  Node m_guildTrans, m_pvpTitleTrans, m_title;
  std::string m_fxName;
  uint32_t m_fxLoadID = 0;
  Ptr<SceneObject> m_fx;
};

}  // namespace brelm
