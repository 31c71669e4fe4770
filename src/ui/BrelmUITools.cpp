/*
 * Finds interface nodes and changes what their widgets show: activity, colour, depth, text,
 * pictures and tweens. Versions that take a node look up its component and often hand it to the
 * version that takes the widget, and a null target is usually passed over in silence. Textures
 * arrive later through a callback, which first tests whether its target is still there, while
 * sprites are set at once from an atlas that TextureManager gives. The only state kept here is
 * PressOnUI, which remembers where the current press began.
 */
#include "ui/BrelmUITools.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/UiLookup.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/layout/UiLayout.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiTexture.h"
#include "lua/interface/Forward.h"
#include "net/lockstep/CFrameData.h"
#include "resources/textures/TextureManager.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/windows/BrWindow.h"
#include "ui/windows/BrelmUIAttr.h"

namespace brelm {
namespace {

/// Whether the present press began on a widget.
struct PressOnUI {
  bool _m_clickUI = false;
  // The lambda stores the answer as well as returning it, because Test reads it back while the
  // press goes on. It holds the address of this object, so the object must not be copied or moved.
  CFrameData<bool> m_clickUI{[this] { return _m_clickUI = Test(); }};

  bool Test() const {
    const Ptr<BrelmWindowMgr>& windows = BrelmWindowMgr::InstanceIfExists();
    const bool isMouse = Input::isHeld(Key::MouseLeft);
    if (!windows || !windows->m_uicamera || (!isMouse && Input::touches().empty())) return false;
    const bool begins = isMouse ? Input::wentDown(Key::MouseLeft) : Input::touches()[0].phase == TouchPhase::Began;
    // A press that goes on keeps the answer from its beginning: one that began on the bare scene
    // stays false even when it is dragged over a widget. With several touches only the first
    // counts.
    if (!begins) return _m_clickUI;
    const Camera& camera = *windows->m_uicamera;
    const Ray ray = camera.screenRay(isMouse ? Input::mousePosition() : Input::touches()[0].position);
    // While PauseUIView is open a new press counts as on the interface wherever it lands.
    return PhysicsQuery::ray(ray, PhysicsQuery::kEndless, {camera.cullingMask}).collider ||
           windows->CheckWindowOpen(BrelmViewName::PauseUIView);
  }
};

void showTexture(UiTexture& widget, const Ptr<Texture>& texture, bool prefectSize) {
  widget.setMainTexture(texture);
  widget.setEnabled(true);
  if (prefectSize) widget.makePixelPerfect();
}

bool showSprite(UiSprite& widget, const Ptr<UiAtlas>& atlas, const std::string& name, bool prefectSize) {
  // Tested before anything is changed, so a sprite that the atlas lacks leaves the widget as it
  // was and lets the caller try another atlas.
  if (!atlas || !atlas->sprite(name)) return false;
  widget.setAtlas(atlas);
  widget.setEnabled(true);
  widget.setSpriteName(name);
  if (prefectSize) widget.makePixelPerfect();
  return true;
}

/// From the root of its template.
std::string pathInTemplate(Ptr<Transform> node) {
  std::string path = node->object()->name();
  // The parent's name is added before the test, so the template's root is part of the path, as in
  // "Root/Body/Icon". Without a BrelmUIAttr above, the path goes up to the top of the tree.
  while ((node = node->parent())) {
    path = concat(node->object()->name(), "/", path);
    if (node->object()->component<BrelmUIAttr>()) break;
  }
  return path;
}

}  // namespace

// ---- Finding

Ptr<Transform> BrelmUITools::GetTrans(const Node& parentTrans, std::string_view needTransName) {
  // An empty name means the parent itself, and a null parent comes back as null.
  if (!parentTrans || needTransName.empty()) return parentTrans;
  if (auto child = parentTrans->find(needTransName)) return child;
  // Each child's whole branch is searched before the next child, so a deep match under the first
  // child wins over a shallow one under the second.
  for (int i = 0; i < parentTrans->childCount(); ++i) {
    if (auto found = GetTrans(parentTrans->child(i), needTransName)) return found;
  }
  return nullptr;
}

Ptr<Transform> BrelmUITools::GetTransFast(const Node& parentTrans, std::string_view needTransName) {
  return parentTrans ? parentTrans->find(needTransName) : nullptr;
}

Ptr<Transform> BrelmUITools::GetTransByDepth(const Node& parentTrans, std::string_view needTransName, int depth) {
  // Unlike in GetTrans, the starting node itself can be the answer.
  if (!parentTrans || parentTrans->object()->name() == needTransName) return parentTrans;
  if (auto child = parentTrans->find(needTransName)) return child;
  // Each level takes one from the depth. At 0 only the node and its own find are asked, and no
  // child is entered.
  for (int i = 0; depth > 0 && i < parentTrans->childCount(); ++i) {
    if (auto found = GetTransByDepth(parentTrans->child(i), needTransName, depth - 1)) return found;
  }
  return nullptr;
}

Ptr<BrWindow> BrelmUITools::GetWindow(const Node& trans) {
  return trans ? trans->object()->componentInParents<BrWindow>(true) : nullptr;
}

// Adds up local positions from the node to just below its window, whose own position is left out.
// Turning and scaling on the way do not count: a node at (10, 0, 0) in a parent at (5, 20, 0)
// gives (15, 20, 0).
Vector3 BrelmUITools::CaculateToWindowPos(const Node& trans) {
  if (!trans) return Vector3::zero;
  Vector3 sum = trans->localPosition();
  for (Node above = trans->parent(); above && !above->object()->component<BrWindow>(); above = above->parent())
    sum += above->localPosition();
  return sum;
}

// ---- Showing

void BrelmUITools::Show(const Node& trans, bool bShow, bool) { UiTools::show(trans, bShow); }

void BrelmUITools::SetActive(const Node& trans, bool state, bool includeChild) {
  // Nothing happens when the node already has the state, not even to the children with
  // includeChild.
  if (trans && trans->object()->activeSelf() != state) UiTools::setActive(trans->object(), state, includeChild);
}

void BrelmUITools::SetActive(const Ptr<SceneObject>& gb, bool state) { BrelmTools::SetActive(gb, state); }

void BrelmUITools::SetTransformLayer(const Node& trans, int layer) {
  if (trans) UiTools::setLayer(trans->object(), layer);
}

void BrelmUITools::DestoryChildsInTrans(const Node& trans, const Node& exceptTrans) {
  if (!trans) return;
  for (const Node& child : trans->children()) {
    // With a null exceptTrans no child is spared.
    if (child && child != exceptTrans) destroy(child->object());
  }
}

void BrelmUITools::Clear() { UiLookup::clearCaches(); }

// ---- Widgets

void BrelmUITools::SetSpriteScale(const Node& trans, int scale) {
  // The scale is in thousandths and multiplies the present one, so 500 halves the node and a
  // second 500 leaves a quarter. The cast avoids a whole-number division, which would make 500 /
  // 1000 zero.
  if (trans) trans->setLocalScale(trans->localScale() * (static_cast<float>(scale) / 1000));
}

void BrelmUITools::SetSpriteOffest(const Node& trans, int xOffest, int yOffest) {
  // This replaces x and y rather than adding to them; z stays, as it is not part of the call.
  if (trans)
    trans->setLocalPosition({static_cast<float>(xOffest), static_cast<float>(yOffest), trans->localPosition().z});
}

void BrelmUITools::SetWidgetGray(const Node& trans, bool gray, bool Untouched, float colorSet) {
  const Ptr<UiWidget> widget = trans ? trans->object()->component<UiWidget>() : nullptr;
  // Greying twice would save the grey as the widget's own colour, so a widget already in the
  // wanted state is left alone, its boxes included. A name that ends in "_NOGRAY" opts out.
  if (!widget || widget->isGray == gray || trans->object()->name().ends_with("_NOGRAY")) return;
  widget->isGray = gray;
  // Greying stores the present colour, and ungreying takes it out and leaves clear behind, which
  // stands for nothing saved. The level runs from 0 to 255, so a colorSet of 51 gives 0.2 for
  // anything that is not a picture.
  const Color saved = std::exchange(widget->savedColor, gray ? widget->color() : Color::clear);
  // Black tells the shader of pictures to draw them grey.
  const float level = as<UiPicture>(widget) ? 0 : colorSet / 255;
  if (gray) {
    widget->setColor({level, level, level});
  } else if (saved != Color::clear) {
    widget->setColor(saved);
  }
  // Untouched counts in both directions: ungreying with it set also switches the boxes off.
  SetClick(trans, !Untouched);
}

void BrelmUITools::SetClick(const Node& trans, bool touched) {
  if (!trans) return;
  for (const Ptr<BoxCollider>& box : trans->object()->components<BoxCollider>()) box->setEnabled(touched);
}

void BrelmUITools::SetAlpha(const Node& trans, float value) {
  if (!trans) return;
  Ptr<UiRect> rect = trans->object()->component<UiSprite>();
  if (!rect) rect = trans->object()->component<UiPanel>();
  // A sprite goes before a panel when the node has both. Only the upper end is limited here.
  if (rect) rect->setAlpha(std::min(value, 1.0f));
}

void BrelmUITools::SetWidgetAlpha(const Ptr<UiWidget>& widget, float alpha) {
  if (widget) widget->setAlpha(alpha);
}

void BrelmUITools::SetWidgetColor(const Ptr<UiWidget>& widget, float r, float g, float b, float a) {
  if (widget) widget->setColor({r, g, b, a});
}

void BrelmUITools::SetWidgetColorByStr(const Ptr<UiWidget>& widget, const std::string& strColor) {
  // A string that cannot be parsed leaves the colour as it was.
  if (Color color; widget && Color::parse(strColor, color)) widget->setColor(color);
}

void BrelmUITools::SetDepth(const Ptr<UiWidget>& widget, int depth) {
  if (widget) widget->depth = depth;
}

void BrelmUITools::SetDepth(const Ptr<UiPanel>& panel, int depth) {
  if (panel) panel->depth = depth;
}

// Adds to the depths instead of setting them, so the panels keep their order among themselves.
// BrelmUILayerMgr relies on this to undo a showing: 5 plus 2000 is 2005, and minus 2000 is 5
// again.
void BrelmUITools::ResetUIPanelDepth(const Node& rootTrans, int changeDepth) {
  if (!rootTrans) return;
  // The sum is made in 64 bits because overflow of a signed int is undefined.
  for (const Ptr<UiPanel>& panel : rootTrans->object()->componentsInChildren<UiPanel>(true))
    panel->depth = static_cast<int>(int64_t(panel->depth) + changeDepth);
}

void BrelmUITools::RepositionGrid(const Ptr<UiLayout>& grid, bool now) {
  if (grid) now ? grid->layOut() : grid->layOutLater();
}

void BrelmUITools::SetSlider(const Ptr<UiProgressBar>& bar, float value) {
  if (bar) bar->setValue(value);
}

void BrelmUITools::SetSlider(const Ptr<UiSprite>& sprite, float value) {
  // Other sprite types are passed over.
  if (sprite && sprite->type() == UiPicture::Type::Filled) sprite->setFillAmount(value);
}

// ---- Labels and gradients

void BrelmUITools::SetLabel(const Node& trans, const std::string& txt) {
  if (trans) SetLabel(trans->object()->component<UiLabel>(), txt);
}

void BrelmUITools::SetLabel(const Ptr<UiLabel>& label, const std::string& txt) {
  if (label) label->setText(txt);
}

void BrelmUITools::SetLabelGradientColor(const Ptr<UiLabel>& label, const Color& top, const Color& bottom) {
  if (!label) return;
  label->setHasGradient(true);
  label->setGradientTop(top);
  label->setGradientBottom(bottom);
}

void BrelmUITools::SetLabelGradientColorByStr(const Ptr<UiLabel>& label, const std::string& topColor,
                                              const std::string& bottomColor) {
  if (!label) return;
  // Parsing begins with the label's present colours, and the gradient is switched on whatever the
  // strings hold.
  Color top = label->gradientTop(), bottom = label->gradientBottom();
  Color::parse(topColor, top);
  Color::parse(bottomColor, bottom);
  SetLabelGradientColor(label, top, bottom);
}

void BrelmUITools::SetWidgetGradientColor(const Ptr<UiSprite>& sprite, const Color& from, const Color& to) {
  if (!sprite) return;
  sprite->hasGradient = true;
  sprite->gradientTop = from;
  sprite->gradientBottom = to;
}

void BrelmUITools::SetWidgetGradientColor(const Ptr<UiSprite>& sprite, const std::string& fromColor,
                                          const std::string& toColor) {
  if (!sprite) return;
  sprite->hasGradient = true;
  Color::parse(fromColor, sprite->gradientTop);
  Color::parse(toColor, sprite->gradientBottom);
}

// ---- Textures

void BrelmUITools::LoadUITexture(const Node& trans, const std::string& iconName, bool prefectSize,
                                 const Delegate<void()>& callback, JobPriority priority, bool rightNow) {
  // With an empty name nothing is loaded and the callback is not called.
  if (trans && !iconName.empty())
    SetUITexture(trans->object()->component<UiTexture>(), iconName, prefectSize, callback, priority, rightNow);
}

void BrelmUITools::SetUITexture(const Ptr<UiTexture>& texture, const std::string& iconName, bool prefectSize,
                                const Delegate<void()>& callback, JobPriority priority, bool rightNow) {
  if (!texture) return;
  // Noted before loading starts, so that the callback can tell whether this is still the picture
  // wanted.
  texture->textureName = iconName;
  const auto loaded = [=](const Ptr<Object>& resource, const std::string&, const Ptr<Object>&) {
    // Loads can finish in another order than they were asked for. If A and then B are requested, a
    // late A finds B's name here and is dropped without its callback; an empty textureName lets
    // the result through.
    if (!texture || (!texture->textureName.empty() && texture->textureName != iconName)) return;
    if (!as<Texture>(resource))
      return Log::error(concat("LoadUITexture Error: TextureName : ", iconName, " can not Find"));
    showTexture(*texture, as<Texture>(resource), prefectSize);
    if (callback) callback();
  };
  TextureManager::Instance()->LoadTextureAsync(iconName, loaded, nullptr, 0, /*isMonster=*/false, priority, rightNow);
}

void BrelmUITools::SetVerUpdateUITexture(const Ptr<UiTexture>& texture, const std::string& iconName, bool prefectSize) {
  if (texture) showTexture(*texture, TextureManager::Instance()->LoadVerUpdateTexture(iconName), prefectSize);
}

void BrelmUITools::SetFxTexture(const Node& trans, const std::string& textureName) {
  const auto loaded = [trans](const Ptr<Object>& resource, const std::string&, const Ptr<Object>&) {
    // The node may be gone by the time the texture arrives. Its renderer is looked up only now, so
    // one that was added meanwhile is found too.
    if (!trans) return Log::plain("SetFxTexture Error: curTrans is null");
    const Ptr<MeshRenderer> renderer = trans->object()->component<MeshRenderer>();
    if (renderer && renderer->material() && as<Texture>(resource))
      renderer->material()->setMainTexture(as<Texture>(resource));
  };
  TextureManager::Instance()->LoadTextureAsync(textureName, loaded);
}

// ---- Sprites

bool BrelmUITools::LoadUISpriteNew(const Node& trans, const std::string& spriteName, const std::string& atlasName,
                                   bool prefectSize) {
  if (!trans || spriteName.empty()) return false;
  const Ptr<UiSprite> sprite = trans->object()->component<UiSprite>();
  // Only logged here; SetUISprite then answers false for the missing component.
  if (!sprite) Log::error(trans->object()->name() + " has no sprite component");
  return SetUISprite(sprite, spriteName, atlasName, prefectSize);
}

bool BrelmUITools::SetUISpriteLocal(const Ptr<UiSprite>& sprite, const std::string& spriteName,
                                    const std::string& atlasName, bool prefectSize) {
  if (!sprite || (atlasName.empty() && !sprite->atlas())) return false;
  // Without a name the sprite's present atlas gives its own, and the atlas is fetched again under
  // that name from TextureManager.
  const std::string name = atlasName.empty() ? sprite->atlas()->object()->name() : atlasName;
  return showSprite(*sprite, TextureManager::Instance()->GetUIAtlas(TextureManager::FixAtlasName(name)), spriteName,
                    prefectSize);
}

// Tries the atlas under its corrected name first, then under the name as given, and last reports
// the failure. Without an atlas name the second try uses the atlas that the sprite already has.
bool BrelmUITools::SetUISprite(const Ptr<UiSprite>& sprite, const std::string& spriteName, const std::string& atlasName,
                               bool prefectSize) {
  if (!sprite) return false;
  if (SetUISpriteLocal(sprite, spriteName, atlasName, prefectSize)) return true;
  if (!atlasName.empty()) {
    const Ptr<UiAtlas> atlas = TextureManager::Instance()->GetUIAtlas(atlasName);
    if (!atlas) {
      Log::error(" loadUIIcon error:  not find atlas : " + atlasName);
      return false;
    }
    // Set before the sprite name is tested, since the next step reads the atlas from the sprite.
    // If the name is missing there too, the new atlas stays.
    sprite->setAtlas(atlas);
  }
  if (showSprite(*sprite, Ptr<UiAtlas>(sprite->atlas()), spriteName, prefectSize)) return true;
  // The general error is written only when LogAltalsName answers false.
  if (!TextureManager::Instance()->LogAltalsName(sprite, spriteName, atlasName))
    Log::error(concat("[Exception] No atlas holds the sprite ", spriteName, "; it may be a texture\n",
                      pathInTemplate(sprite->transform())));
  return false;
}

// ---- Tweens

void BrelmUITools::PlayTweens(const Node& trans, bool isForward, bool playOrNot, bool includeChidren,
                              const Delegate<void()>& callBack) {
  if (trans) {
    const Ptr<SceneObject>& gb = trans->object();
    for (const Ptr<Tween>& tween : includeChidren ? gb->componentsInChildren<Tween>() : gb->components<Tween>()) {
      // Playing starts at the end it runs away from: 0 forward, 1 backward. With playOrNot false
      // it is the other way round, so the tween begins where its run would finish.
      tween->setFactor(playOrNot == isForward ? 0 : 1);
      // Applies the starting value at once, before play is called.
      TweenerSample(tween);
      tween->play(isForward);
    }
  }
  // Called right after the tweens are started, not when they finish, and also for a null node.
  if (callBack) callBack();
}

void BrelmUITools::PlayUITween(const Ptr<Tween>& uiTween, const Delegate<void(const Ptr<Object>&)>& finishCallback,
                               bool isForward, bool bNeedReset, bool notPlay, const Ptr<Object>& callbackParam) {
  if (!uiTween) return;
  // A list of its own: the old one may be shared.
  uiTween->onFinished = make<UiCallbacks>();
  uiTween->setEnabled(true);
  if (bNeedReset) {
    // The direction is turned before the reset when the sign of the step does not fit the wanted
    // one; a step of 0 fits neither.
    if (isForward ? uiTween->step() <= 0 : uiTween->step() >= 0) uiTween->toggle();
    uiTween->reset();
  }
  if (finishCallback) uiTween->onFinished->add([=] { finishCallback(callbackParam); });
  if (notPlay) {
    // The delay is taken away for one play call that starts from factor 1, so that it does not
    // hold this call back, and is restored afterwards.
    const float delay = std::exchange(uiTween->delay, 0);
    uiTween->setFactor(1);
    uiTween->play(isForward);
    uiTween.raw()->delay = delay;
  }
  // Tested again, since the tween may have gone during the play call above.
  if (uiTween) uiTween->play(isForward);
}

void BrelmUITools::TweenerSample(const Ptr<Tween>& tween) {
  if (tween) tween->sample(tween->factor(), false);
}

// ---- Other

bool BrelmUITools::CheckClickUI() { return processState<PressOnUI>().m_clickUI.ReturnValue(); }

// Null entries are dropped from lists of objects, so such a list can be shorter than the table.
// Numbers are kept as they are, zeros included.
template <class T>
List<T> BrelmUITools::ConvertLuaTableToList(const Ptr<ScriptTable>& table) {
  List<T> entries = countedData<T>(table);
  if constexpr (!std::is_arithmetic_v<T>) entries.removeIf([](const T& object) { return !object; });
  return entries;
}
// The template's body is only in this source file, so each element type that others use has to be
// instantiated here, or linking fails.
template List<int> BrelmUITools::ConvertLuaTableToList(const Ptr<ScriptTable>&);
template List<Ptr<Object>> BrelmUITools::ConvertLuaTableToList(const Ptr<ScriptTable>&);

}  // namespace brelm
