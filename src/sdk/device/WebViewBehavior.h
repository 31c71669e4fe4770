#pragma once
#include <array>

#include "engine/scene/Component.h"
#include "sdk/device/WebView.h"

namespace brelm {

/// Shows a web page where the box collider of its object lies in the interface at the first load; without a box, on the
/// whole screen. The page is seen while the component is enabled.
class WebViewBehavior : public Component {
 public:
  using Text = const std::string&;

  static void Register();
  /// They add the component to the parent's object if need be.
  static void LoadUrl(Text url, const Ptr<Transform>& parent);
  static void LoadUrlWithData(const Ptr<Transform>& parent, Text url, Text data, Text type, Text encoding,
                              Text failUrl);

  void LoadUrl(Text url);
  void LoadDataWithBaseURL(Text url, Text data, Text type, Text encoding, Text failUrl);
  void SetVisibility(bool visible);
  /// From the box to the edges of the screen, in pixels: left, top, right, bottom.
  static std::array<float, 4> GetBoardDistance(const Ptr<Transform>& transform);

  void onEnable() override { SetVisibility(true); }
  void onDisable() override { SetVisibility(false); }
  void onDestroy() override;

 private:
  void Init();
  void SetMargins();

  Ptr<IWebView> m_webView;
};

}  // namespace brelm
