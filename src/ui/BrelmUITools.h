#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceTypes.h"

namespace engine {
class Color;
class ScriptTable;
class Tween;
class UiLabel;
class UiLayout;
class UiPanel;
class UiProgressBar;
class UiSprite;
class UiTexture;
class UiWidget;
}  // namespace engine

namespace brelm {

class BrWindow;

/// What windows and effects do with widgets again and again. What is none is passed over.
class BrelmUITools {
 public:
  using Node = Ptr<Transform>;

  // ---- Finding
  /// The child of that name or path, else the first that this finds below a child; the parent itself for an empty name.
  static Node GetTrans(const Node& parentTrans, std::string_view needTransName);
  /// Only the child of that name or path.
  static Node GetTransFast(const Node& parentTrans, std::string_view needTransName);
  /// The parent itself counts, and the search goes no more than so many levels below its children.
  static Node GetTransByDepth(const Node& parentTrans, std::string_view needTransName, int depth);
  template <class T>
  static Ptr<T> GetComponentInChild(const Node& trans, std::string_view childName) {
    const Node child = GetTrans(trans, childName);
    return child ? child->object()->component<T>() : nullptr;
  }
  /// The one that the node belongs to.
  static Ptr<BrWindow> GetWindow(const Node& trans);
  /// The sum of the local positions up to that window.
  static Vector3 CaculateToWindowPos(const Node& trans);
  /// "0" to "15"; empty for others.
  static std::string GetIndexString(int index) { return index >= 0 && index < 16 ? concat(index) : ""; }
  static bool GetLuaWindowIsReload() { return false; }

  // ---- Showing
  /// Hiding parks the node out of sight, with all below it.
  static void Show(const Node& trans, bool bShow, bool includeChild = true);
  /// With the children: if none of them is active, they all become so.
  static void SetActive(const Node& trans, bool state, bool includeChild = true);
  static void SetActive(const Ptr<SceneObject>& gb, bool state);
  static void SetTransformLayer(const Node& trans, int layer);
  static void DestoryChildsInTrans(const Node& trans, const Node& exceptTrans = nullptr);
  /// Empties what the widgets share.
  static void Clear();

  // ---- Widgets
  /// By so many thousandths.
  static void SetSpriteScale(const Node& trans, int scale);
  static void SetSpriteOffest(const Node& trans, int xOffest, int yOffest);
  /// The node's own widget. `colorSet` is the grey, 0 to 255; its boxes can be touched afterwards unless `Untouched`.
  static void SetWidgetGray(const Node& trans, bool gray, bool Untouched = false, float colorSet = 0);
  /// Switches the node's box colliders.
  static void SetClick(const Node& trans, bool touched);
  /// Of its sprite, or else its panel.
  static void SetAlpha(const Node& trans, float value);
  static void SetWidgetAlpha(const Ptr<UiWidget>& widget, float alpha);
  static void SetWidgetColor(const Ptr<UiWidget>& widget, float r, float g, float b, float a);
  static void SetWidgetColorByStr(const Ptr<UiWidget>& widget, const std::string& strColor);
  static void SetDepth(const Ptr<UiWidget>& widget, int depth);
  static void SetDepth(const Ptr<UiPanel>& panel, int depth);
  /// Adds to the depth of every panel in the tree.
  static void ResetUIPanelDepth(const Node& rootTrans, int changeDepth);
  static void RepositionGrid(const Ptr<UiLayout>& grid, bool now);
  static void SetSlider(const Ptr<UiProgressBar>& bar, float value);
  /// Only one of the filled type.
  static void SetSlider(const Ptr<UiSprite>& sprite, float value);

  // ---- Labels and gradients. Colours in texts are as in HTML; one that cannot be read changes nothing.
  static void SetLabel(const Node& trans, const std::string& txt);
  static void SetLabel(const Ptr<UiLabel>& label, const std::string& txt);
  static void SetLabelGradientColor(const Ptr<UiLabel>& label, const Color& top, const Color& bottom);
  static void SetLabelGradientColorByStr(const Ptr<UiLabel>& label, const std::string& topColor,
                                         const std::string& bottomColor);
  /// A sprite shows its new gradient when it is drawn anew for another reason.
  static void SetWidgetGradientColor(const Ptr<UiSprite>& sprite, const Color& from, const Color& to);
  static void SetWidgetGradientColor(const Ptr<UiSprite>& sprite, const std::string& fromColor,
                                     const std::string& toColor);

  // ---- Textures by name. Of several requests for one widget the last counts; an unknown name never calls back.
  static void LoadUITexture(const Node& trans, const std::string& iconName, bool prefectSize = false,
                            const Delegate<void()>& callback = nullptr, JobPriority priority = JobPriority::UI_Normal,
                            bool rightNow = false);
  static void SetUITexture(const Ptr<UiTexture>& texture, const std::string& iconName, bool prefectSize = false,
                           const Delegate<void()>& callback = nullptr, JobPriority priority = JobPriority::UI_Normal,
                           bool rightNow = false);
  /// One of the launcher's, at once.
  static void SetVerUpdateUITexture(const Ptr<UiTexture>& texture, const std::string& iconName,
                                    bool prefectSize = false);
  /// For the mesh of an effect.
  static void SetFxTexture(const Node& trans, const std::string& textureName);

  // ---- Sprites; they tell whether there is one of that name. Without the name of an atlas the present one counts.
  /// In the player's language if there is such a variant. A failure is logged.
  static bool LoadUISpriteNew(const Node& trans, const std::string& spriteName, const std::string& atlasName,
                              bool prefectSize = false);
  static bool SetUISprite(const Ptr<UiSprite>& sprite, const std::string& spriteName, const std::string& atlasName,
                          bool prefectSize = false);
  /// Only from the atlas of the player's language, and in silence.
  static bool SetUISpriteLocal(const Ptr<UiSprite>& sprite, const std::string& spriteName, const std::string& atlasName,
                               bool prefectSize = false);

  // ---- Tweens
  /// Plays those of the node, and of all below it if asked for: from their beginning or, without `playOrNot`, from
  /// their end. Calls back at once.
  static void PlayTweens(const Node& trans, bool isForward, bool playOrNot, bool includeChidren,
                         const Delegate<void()>& callBack = nullptr);
  /// The callback takes the place of all that the tween had. `notPlay` puts it at factor 1 first.
  static void PlayUITween(const Ptr<Tween>& uiTween, const Delegate<void(const Ptr<Object>&)>& finishCallback,
                          bool isForward, bool bNeedReset, bool notPlay = false,
                          const Ptr<Object>& callbackParam = nullptr);
  static void TweenerSample(const Ptr<Tween>& tween);

  /// Whether the press that is going on began on a widget. Found out once per frame.
  static bool CheckClickUI();

  // ---- A script's list in the form {count = n, data = {...}}
  /// Of `int` or of `Ptr<Object>`; among objects holes are left out.
  template <class T>
  static List<T> ConvertLuaTableToList(const Ptr<ScriptTable>& table);
};

}  // namespace brelm
