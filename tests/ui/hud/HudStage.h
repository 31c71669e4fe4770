#pragma once

#include "actors/data/MonsterData.h"
#include "client/Player.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/text/UiLabel.h"
#include "ui/BrelmUITools.h"
#include "ui/hud/HeadObjectSys.h"
#include "ui/hud/NewHeadNameModule.h"
#include "ui/hud/items/HeadNameItemBase.h"

namespace brelm {

/// A player, with eyes for what stands over heads.
struct HudStage : Player {
  static HeadObjectSys& hud() { return *HeadObjectSys::Instance(); }
  static NewHeadNameModule& names() { return *hud().m_newHeadNameModule(); }
  static HeadNameItemBase* itemOf(SceneActor* actor) { return names().GetHeadNameItem(actor, false); }

  /// Runs until he has his item.
  SceneActor* spawnMarked(int monsterId, const Vector3& fromHero) {
    SceneActor* monster = spawn(monsterId, fromHero);
    if (!runUntil([&] { return itemOf(monster); }, 3)) giveUp("the monster's bar");
    frame();
    return monster;
  }

  static Ptr<Transform> nodeOver(SceneActor* actor, std::string_view name) {
    return BrelmUITools::GetTrans(itemOf(actor)->m_topUIViewTrans(), name);
  }
  template <class T>
  static Ptr<T> widgetOver(SceneActor* actor, std::string_view name) {
    return nodeOver(actor, name)->object()->component<T>();
  }

  /// Of the active labels in the tree that are not parked.
  static List<std::string> textsIn(const Ptr<Transform>& root) {
    List<std::string> texts;
    for (const auto& label : root->object()->componentsInChildren<UiLabel>()) {
      if (std::abs(root->toLocalPoint(label->transform()->position()).x) < 5000) texts.add(label->text());
    }
    return texts;
  }

  /// Leaves a picture in the folder that HUD_PICTURES names, if it names one.
  void pictureIfWanted(const std::string& name) {
    if (const char* folder = std::getenv("HUD_PICTURES")) picture(concat(folder, "/", name, ".png"));
  }
};

}  // namespace brelm
