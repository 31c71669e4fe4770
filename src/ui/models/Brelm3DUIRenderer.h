#pragma once
#include <optional>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "ui/models/Creator.h"
#include "ui/models/ModelBackground.h"

namespace brelm {

/// Where a view's camera stands on its stage, and its lens.
struct ModelCameraPose {
  Vector3 position, rotation;
  float nearClipPlane = 0, farClipPlane = 0, fieldOfView = 0;
};

/// The shadow that a view is asked for.
struct ModelShadow {
  ShadowType type = ShadowType::PlaneShadow;
  /// Of a projected one: offset x, y, z; turn about x and y; size; and, if given, darkness, alpha and blur radius.
  List<float> parameters;
};

/// The base of all views that show a model in a texture widget, on whose object they sit. Far away from the scene a
/// stage hangs on the widget; its camera draws into a texture that the widget shows.
///
/// A kind of view writes its creation as a routine (see `Creator`) and hands it to `StartCreateProcess`. Views are made
/// and disposed of by `Brelm3DUIRendererMgr`; one that was disposed of stays on its object and can be used again.
class Brelm3DUIRenderer : public Component {
 public:
  enum class ModelType { Player, Monster, Weapon, Scene };
  using PartCallback = Creator::PartCallback;

  /// How a model is to answer to the finger; each type reads its own part of it.
  struct DragSetup {
    List<std::string> animList;
    Delegate<void()> callback;
    std::string defaultAniName;
    Ptr<Transform> dragBoxRoot;
    bool isScale = false, needDouble = false;
    int weaponId = 0, viewId = 0;
  };

  Brelm3DUIRenderer();
  ~Brelm3DUIRenderer() override;

  /// Where in the world its stage is to stand.
  void SaveRootPosition(const Vector3& position) { m_prefabRootPos = position; }

  // ---- Camera and texture

  /// Takes the camera over. A widget that is turned stands for the camera's pose: it is straightened until `Dispose`.
  void InitRenderCamera(const Ptr<Transform>& textureTrans, const Ptr<Transform>& cameraTrans);
  void InitCameraTexture();
  void SetCamera(const ModelCameraPose& pose);
  /// Made once, with a pixel for each of the screen's that the widget covers.
  const Ptr<RenderTexture>& GetRenderTexture(bool hdr);
  const Ptr<RenderTexture>& GetRenderTexture21(bool hdr, int width, int height);
  void ReleaseRenderTexture();

  // ---- The window's background

  void InitStageBg(const Ptr<Transform>& bgTrans) { m_background.Take(bgTrans); }
  void ClearUIBgRender1() { m_background.Pause(); }
  void InitStageBgCommandBuffer() { m_background.Record(m_camera, m_texture, m_RenderTexture1); }

  // ---- Creations

  /// Interrupts the binder's earlier creation and gives back all that it has made. The first step runs at once.
  void StartCreateProcess(const Ptr<Transform>& binder, const Routine& routine);
  /// Throws KeyMissing.
  const Ptr<Creator>& GetCreator(const Ptr<Transform>& binder) const { return m_creatorDic.at(binder); }
  void ClearCreator(const Ptr<Transform>& binder);
  void StopCreator(const Ptr<Transform>& binder);
  void StopAllCreator();
  void StopLoad(ResType type);
  void StopAllLoad();
  void RecycleInstanceByType(ResType type);
  virtual void RecycleAllResInstance();
  /// Empties the stage; mirror and extras stay.
  virtual void ClearModel();
  virtual void Dispose();

  static void SetCDragRotate(const Ptr<Transform>& trans, ModelType type, const DragSetup& setup);
  /// The lowest float for a parameter that is not given.
  static float GetFloatParam(const List<float>& parameters, int index);

  void onLateFrame() override;
  void onDestroy() override;

  bool m_enableSkin = true, m_enableBloom = true, m_allowHDR = true;

 protected:
  /// `onLoaded` comes when the stage is in its place, before its camera is taken over.
  void CreateStageAsync(const Ptr<Transform>& textureTrans, const std::string& path,
                        const PartCallback& onLoaded = nullptr);
  static void LoadCommonResAsync(Creator& creator, ResType type, const std::string& path,
                                 const PartCallback& onLoaded = nullptr);
  static void CreateProjectorShadowAsync(Creator& creator);
  static void CreateMirrorPlaneAsync(Creator& creator);
  static void InitProjectorShadow(Creator& creator, const List<float>& parameters, ResType model);
  void InitMirrorPlane(Creator& creator, const Ptr<Transform>& parent);
  static void InitLayer(const Ptr<SceneObject>& object);

  /// Loads what that kind of shadow needs, and later sets it up; `plane` is the model's flat shadow.
  void CreateShadowAsync(const ModelShadow& shadow);
  void InitShadow(const ModelShadow& shadow, const Ptr<Transform>& plane, const Ptr<Transform>& mirrorParent,
                  ResType model);

  /// In the world the stage stands still and is as large as it was made, whatever its widget does: windows grow, slide
  /// and wait far away.
  virtual void HoldStage();

  Ptr<SceneObject> Part(ResType type) const { return m_mainCreator->GetResInstance(type); }
  /// The end of a creation, before its callback: the stage gets its layer and the widget is switched on.
  void ShowStage(const Ptr<Transform>& textureTrans);

  OrderedMap<Ptr<Transform>, Ptr<Creator>> m_creatorDic;
  /// The first one: it loads the stage.
  Ptr<Creator> m_mainCreator;
  /// The node of the stage under which models stand.
  Ptr<Transform> m_prefabRoot;
  Vector3 m_prefabRootPos;
  Ptr<Camera> m_camera;
  Ptr<UiTexture> m_texture;
  Ptr<RenderTexture> m_RenderTexture1;
  ModelBackground m_background;

 private:
  /// The local place that a node had when the view took it.
  struct Borrowed {
    Borrowed() = default;
    explicit Borrowed(const Ptr<Transform>& node);
    void Restore() const;

    Ptr<Transform> node;
    Vector3 position, angles, scale;
  };

  void CachePrefabRoot(const Ptr<Transform>& stage);
  void RevertPrefabRoot();
  void LeaveStage();
  void ReleaseDragRotate();
  void InitPostEffects();
  void OnUIPreRender1(const Ptr<Camera>& camera);

  Ptr<Transform> m_stage;
  /// The version of the widget's place for which the stage was last put into its own.
  uint32_t m_heldAt = 0;
  Borrowed m_oriPrefabRoot, m_oriCamera;
  /// Only of a widget that was straightened.
  Borrowed m_oriTexture;
};

}  // namespace brelm
