/*
 * Places a platform web page over the box of an interface object. The static loaders, also
 * registered as functions, find or add the component on the parent's object and pass the call to
 * it. The first load creates the view, shows it and sets its margins; later loads reuse it, and
 * enabling, disabling and destroying the component are passed on to it.
 */
#include "sdk/device/WebViewBehavior.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiRoot.h"
#include "sdk/device/Native.h"

namespace brelm {

void WebViewBehavior::Register() {
  // LoadUrl is overloaded, so the cast is needed to pick the static version.
  registerComponent<WebViewBehavior>("WebViewBehavior")
      .function("LoadUrl", static_cast<void (*)(Text, const Ptr<Transform>&)>(&LoadUrl))
      .function("LoadUrlWithData", &LoadUrlWithData)
      .method("SetVisibility", &WebViewBehavior::SetVisibility);
}

void WebViewBehavior::LoadUrl(Text url, const Ptr<Transform>& parent) {
  if (parent) BrelmTools::GetOrAddComponent<WebViewBehavior>(parent->object())->LoadUrl(url);
}

void WebViewBehavior::LoadUrlWithData(const Ptr<Transform>& parent, Text url, Text data, Text type, Text encoding,
                                      Text failUrl) {
  if (parent)
    BrelmTools::GetOrAddComponent<WebViewBehavior>(parent->object())
        ->LoadDataWithBaseURL(url, data, type, encoding, failUrl);
}

void WebViewBehavior::LoadUrl(Text url) {
  Init();
  m_webView->LoadURL(url);
}

void WebViewBehavior::LoadDataWithBaseURL(Text url, Text data, Text type, Text encoding, Text failUrl) {
  Init();
  // Only Android receives the page data; elsewhere the URL alone is loaded, which WebViewNull
  // merely logs.
  onAndroid() ? m_webView->LoadDataWithBaseURL(url, data, type, encoding, failUrl) : m_webView->LoadURL(url);
}

void WebViewBehavior::Init() {
  if (m_webView) return;
  m_webView = onAndroid() ? Ptr<IWebView>(make<WebViewAndroid>()) : Ptr<IWebView>(make<WebViewNull>());
  // The view's own Init has to come first: WebViewAndroid creates its native object there and
  // until then answers other calls with an error in the log.
  m_webView->Init("_GameRoot");
  m_webView->SetVisibility(true);
  SetMargins();
}

void WebViewBehavior::SetMargins() {
  // Measured only when the view is created, so a box that moves or is resized later does not take
  // the page with it.
  const auto [left, top, right, bottom] = GetBoardDistance(transform());
  m_webView->SetMargins(static_cast<int>(left), static_cast<int>(top), static_cast<int>(right),
                        static_cast<int>(bottom));
}

void WebViewBehavior::SetVisibility(bool visible) {
  // There is no view before the first load, although onEnable may already have called this.
  if (m_webView) m_webView->SetVisibility(visible);
}

void WebViewBehavior::onDestroy() {
  if (m_webView) m_webView->Term();
}

std::array<float, 4> WebViewBehavior::GetBoardDistance(const Ptr<Transform>& transform) {
  const Ptr<UiRoot> root = transform->object()->componentInParents<UiRoot>();
  const Ptr<BoxCollider> box = transform->object()->component<BoxCollider>();
  // Four zero margins let the page cover the whole screen.
  if (!root || !box) return {};
  const float width = DeviceFacts::current().screenWidth, height = DeviceFacts::current().screenHeight;
  const float unitsPerPixel = root->pixelSize() * root->activeHeight() / root->designHeight();
  const Vector3 centre = (transform->localPosition() + box->center) / unitsPerPixel,
                half = box->size / (2 * unitsPerPixel);
  // With y pointing up, on a 1920 x 1080 screen at one unit per pixel, a box of 800 x 600 centred
  // at (100, 50) gives left 660, top 190, right 460 and bottom 290. The local position is used as
  // it is, so the parent is taken to sit unscaled at the screen's centre.
  return {width / 2 + centre.x - half.x, height / 2 - centre.y - half.y, width / 2 - centre.x - half.x,
          height / 2 + centre.y - half.y};
}

}  // namespace brelm
