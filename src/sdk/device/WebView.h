#pragma once
#include "Ground.h"
#include "engine/device/NativeBridge.h"

namespace brelm {

/// A web page that the platform draws over the game. As it stands here it draws nothing.
class IWebView : public Object {
 public:
  using Text = const std::string&;

  /// The named scene object gets the page's messages.
  virtual void Init(Text /*receiver*/) {}
  virtual void Term() {}
  /// In pixels from the edges of the screen.
  virtual void SetMargins(int /*left*/, int /*top*/, int /*right*/, int /*bottom*/) {}
  virtual void SetVisibility(bool) {}
  virtual void LoadURL(Text url) = 0;
  virtual void LoadDataWithBaseURL(Text /*url*/, Text /*data*/, Text /*type*/, Text /*encoding*/, Text /*failUrl*/) {}
  virtual void EvaluateJS(Text /*script*/) {}
};

class WebViewNull : public IWebView {
 public:
  void LoadURL(Text url) override { Log::plain(url); }
};

class WebViewAndroid : public IWebView {
 public:
  void Init(Text receiver) override {
    webView = NativeBridge::create("com.brelm.webview.WebViewPlugin");
    SafeCall("Init", receiver);
  }
  void Term() override { SafeCall("Destroy"); }
  void SetMargins(int left, int top, int right, int bottom) override {
    SafeCall("SetMargins", left, top, right, bottom);
  }
  void SetVisibility(bool visible) override { SafeCall("SetVisibility", visible); }
  void LoadURL(Text url) override { SafeCall("LoadURL", url); }
  void LoadDataWithBaseURL(Text url, Text data, Text type, Text encoding, Text) override {
    SafeCall("LoadURLWithData", url, data, type, encoding, "");
  }
  void EvaluateJS(Text script) override { LoadURL("javascript:" + script); }

 private:
  template <class... A>
  void SafeCall(Text method, const A&... arguments) {
    if (!webView) return Log::error("webview is not created. check the 'Init' method");
    webView->call(method, arguments...);
  }

  Ptr<NativeObject> webView;
};

}  // namespace brelm
