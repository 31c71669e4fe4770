#pragma once

#include "ui/hud/items/HeadNameItemBase.h"

namespace engine {
class TweenAlpha;
class UiPanel;
class UiProgressBar;
}  // namespace engine

namespace brelm {

class HeadNameDepthVo;

/// An item with a panel of its own, so that it lies over or under another as a whole: see HeadNameDepthMgr.
class NewEliteHeadNameItem : public HeadNameItemBase {
 public:
  void OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) override;
  void Init(SceneActor& actor) override;
  void OnRecycle() override;
  void Destroy() override;
  void UpdateHp() override;
  void UpdateHeadNameDepth(const Vector3& cameraPos) override;
  /// Of its name and its bar, as far as it has them.
  void SetDepth(int depth);

 protected:
  /// The constant with the colour of friends.
  static constexpr int kFriendColourConstant = 2171427;

  /// Both widgets lie in the item's panel, so it is that which moves.
  virtual void SetWidgetDepth(const Node& widget, int depth);
  /// The bar of the super armour, with a line that blinks while it is broken and fills again.
  void UpdateArmourBar() const;

  Node m_xpTrans;

 private:
  void ReleaseDepth();

  Ptr<UiPanel> m_rootPanel;
  Ptr<HeadNameDepthVo> m_headNameDepth;
  Ptr<UiProgressBar> m_hpProgressBar, m_xpProgressBar;
  Node m_xpLowWarningTrans;
  Ptr<TweenAlpha> m_tweenAlpha;
};

}  // namespace brelm
