#pragma once
#include "Ground.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "core/systems/TCoreSystem.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"
#include "ui/models/ModelTypes.h"

namespace engine {
class SceneObject;
class ScriptTable;
class Transform;
}  // namespace engine

namespace brelm {

class Brelm3DUIRenderer;
class BrelmMulti3DUIRenderer;
class ShaderControllerDLL;

/// Where windows ask for views of models. It keeps one view for each texture widget, gives each a place of its own far
/// below the scene, and disposes of all when a scene begins to load.
///
/// A creation takes the place of whatever the widget showed or waited for; only the callback of the last one is called.
/// Calls about a widget without a view do nothing. Scale and offset of backgrounds are accepted and mean nothing.
class Brelm3DUIRendererMgr : public TCoreSystem<Brelm3DUIRendererMgr> {
 public:
  using Node = const Ptr<Transform>&;
  using Text = const std::string&;
  using Action = const Delegate<void()>&;
  using Shown = const Delegate<void(const Ptr<SceneObject>& model)>&;
  using HeroShown = const Delegate<void(const Ptr<SceneObject>& hero, const Ptr<SceneObject>& weapon)>&;
  using Table = const Ptr<ScriptTable>&;

  Brelm3DUIRendererMgr();
  ~Brelm3DUIRendererMgr() override;

  // ---- Views. On weak devices every shadow is a flat one.

  void Create3DView_Hero(Node texture, Text stageName, bool dragable, Action clickCB, int monsterID, Text modelPath,
                         MonsterAnimType animTypeIndex, ShadowType shadowType, const List<float>& shadowParams,
                         int weaponBsicID, int level, bool hideEffect, int skin, Text flagName, const Vector3& flagPos,
                         const Vector3& flagRot, float flagScale, Node bgTrans, const Vector2& bgScale,
                         const Vector2& bgOffset, HeroShown successCallback, Table otherParam);
  void Create3DView_HeroWithMount(Node texture, Text stageName, bool dragable, Action clickCB, int monsterID,
                                  bool needShadow, Text modelPath, MonsterAnimType animTypeIndex,
                                  const List<int>& mountGeneList, const Vector3& mountRot, const Vector3& mountScale,
                                  ShadowType shadowType, const List<float>& shadowParams, const Vector3& camPos,
                                  const Vector3& camRot, float nearClipPlane, float farClipPlane, float fieldOfView,
                                  int weaponBsicID, int level, bool hideEffect, int skin, Text flagName,
                                  const Vector3& flagPos, const Vector3& flagRot, int flagScale, Node bgTrans,
                                  const Vector2& bgScale, const Vector2& bgOffset, Shown successCallback,
                                  Table otherParam);
  void Create3DView_Mount(Node texture, Text stageName, const List<int>& geneArray, const Vector3& modelRotation,
                          const Vector3& modelScale, const Vector3& camPos, const Vector3& camRot, float nearClipPlane,
                          float farClipPlane, float fieldOfView, Node bgTrans, const Vector2& bgScale,
                          const Vector2& bgOffset, Shown successCallBack, Action failCallBack);
  void Create3DView_Mount_WithShadow(Node texture, Text stageName, const List<int>& geneArray,
                                     const Vector3& modelRotation, const Vector3& modelScale, ShadowType shadowType,
                                     const List<float>& shadowParams, const Vector3& camPos, const Vector3& camRot,
                                     float nearClipPlane, float farClipPlane, float fieldOfView, Node bgTrans,
                                     const Vector2& bgScale, const Vector2& bgOffset, Shown successCallBack,
                                     Action failCallBack);
  void Create3DView_Weapon(Node texture, int weaponID, Text modelName1, Text modelName2, Text fxName1, Text fxName2,
                           int viewID, bool isDragable, Node dragBoxRoot, bool isScalable, Node bgTrans,
                           const Vector2& bgScale, const Vector2& bgOffset, Shown successCallback);
  void Create3DView_Monster(Node texture, Text stageName, Text modelName, bool dragable, Shown successCallback);
  void Create3DView_Buliding(Node texture, Text stageName, Text modelName, bool dragable, Shown successCallback);
  /// For a stage that the window brings along, as the widget's first child.
  Ptr<BrelmMulti3DUIRenderer> CreateMulti3DUIRenderer(Node texture, Node cameraTrans);

  void ClearHeroModel(Node texture);
  void ClearUIBgRender1(Node texture);
  /// These three throw InvalidCast for a view that is not of a monster, a weapon, a hero.
  void SetUIRenderBackground(Node texture, Table extraParams);
  void SetWeaponUIRenderBackground(Node texture, Table extraParams);
  void ChangeUISuperWeaponShow(Node texture, bool showSuperWeapon);
  /// An error is logged and ends here.
  void DestroyRenderer(Node texture);
  /// Forgets the view and frees its place.
  void OnRendererDestroy(const Ptr<Brelm3DUIRenderer>& renderer);

  // ---- Models without a view

  /// The fine model, shaded as in a window, under a node of the scene.
  void CreateNPCAtScene(Node parent, Text npcPath, Shown initCallback);
  void EnableGlowGhostTrail1(const Ptr<ShaderControllerDLL>& controller, float enable, const Vector4& tintColor,
                             float texture, float exponent, float intensity, float opacity) {
    SetGlow(controller, enable, tintColor, texture, exponent, intensity, opacity);
  }
  /// The same for who must not bring the system to life.
  static void SetGlow(const Ptr<ShaderControllerDLL>& controller, float enable, const Vector4& tintColor, float texture,
                      float exponent, float intensity, float opacity);

  void Init() override;
  void Release() override;

 private:
  /// A view of another kind makes way.
  template <class View>
  Ptr<View> GetOrAdd3DView(Node texture);
  template <class View>
  Ptr<View> Find(Node texture) const;
  Vector3 GetRootPosition(const Ptr<Brelm3DUIRenderer>& renderer);
  static Vector3 CalRootPosition(int slot) { return {100.0f * static_cast<float>(slot), -1000, 1000}; }
  void OnStartLoadingScene(const Ptr<Object>&, const Ptr<Object>&);
  void Destroy(Ptr<Brelm3DUIRenderer> renderer);

  OrderedMap<Ptr<Transform>, Ptr<Brelm3DUIRenderer>> m_rendererDic;
  /// By their places; a free one is empty.
  List<Ptr<Brelm3DUIRenderer>> renderers;
};

}  // namespace brelm
