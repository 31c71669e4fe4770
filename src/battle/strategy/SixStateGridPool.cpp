/*
 * Keeps a marker on each cell the scripts name and one pulsing marker on the tapped cell. Entering
 * the scene sets the root and the size, and until then every cell counts as outside. A marker is
 * recorded first and placed when its model arrives; on removal its model goes to a pool of its
 * kind for the next marker. A tap likewise requests a model, and its arrival makes the selection
 * and informs the scripts and the event system. Each update then fades the selection, together
 * with enemy markers of the same group.
 */
#include "battle/strategy/SixStateGridPool.h"

#include "battle/strategy/SixStateLayer.h"
#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "lua/calls/ScenarioCalls.h"

namespace brelm {

namespace {

constexpr int kEnemyLand = 1;
/// By kind, from 1.
constexpr const char* kMarkerNames[] = {"SLG_Small_DiFang", "SLG_Small_YouFang", "SLG_Small_WoFang", "SLG_Small_YeFei",
                                        "SLG_Small_KuangChan"};
constexpr char SLG_GRID_NAME_CLICK[] = "SLG_Small_XuanZhong", SLG_GRID_NAME_SHIELD[] = "fx_SLG_Shield_02";
constexpr float kMarkerHeight = 0.1f, kSelectionHeight = 0.05f, kPulsePerFrame = 0.02f;

}  // namespace

void SixStateGridItem::SetAlpha(float alpha) {
  // A model that has not arrived is skipped. The material is looked up at the first change and
  // kept for later ones.
  if (!model.obj()) return;
  if (!m_material) {
    const auto renderer = model.obj()->component<MeshRenderer>();
    if (!renderer || !(m_material = renderer->material())) return;
  }
  m_material->setFloat("_Alpha", alpha);
}

// ---- A visit

void SixStateGridPool::OnEnterScene(const Ptr<Transform>& parent, int gridSize) {
  m_nClickPointX = m_nClickPointY = m_nClickLandGid = -1;
  m_nMaxGridItemLength = gridSize;
  m_Root = sixStateLayerRoot(parent, "GridRoot", kMarkerHeight);
  LoadShieldObjPrefab();
  BrelmTools::SetActive(m_Root, true);
}

void SixStateGridPool::LoadShieldObjPrefab() {
  // Leaving the scene only stops a load in progress, so a shield that has already come is still
  // there at the next visit.
  if (m_ShieldObjPrefab.obj()) return;
  m_ShieldObjPrefab.Request(RessType::RT_SkillItem, SLG_GRID_NAME_SHIELD, [this](const Ptr<SceneObject>& shield) {
    shield->setActive(false);
    BrelmTools::SetParent(shield->transform(), m_Root);
  });
}

void SixStateGridPool::OnExitScene() {
  // The alpha can be reset only while the markers still have their models.
  ResetGridAlpha();
  for (const auto& [key, marker] : m_GridItems) {
    ResourceMgr::DestoryResource(marker->shieldObj.Take());
    marker->model.Release();
  }
  m_GridItems.clear();
  for (auto& [kind, pool] : m_ObjPools) pool.Release();
  m_ShieldObjPrefab.StopLoading();
  ReleaseClickObj();
  // The root is emptied here, and from then on no cell passes Contains.
  BrelmTools::SetActive(std::exchange(m_Root, nullptr), false);
}

void SixStateGridPool::Release() {
  m_ShieldObjPrefab.Release();
  OnExitScene();
}

// ---- Markers

void SixStateGridPool::ShowOrHideGrid(bool show, int x, int y, int kind, bool shield, int gid) {
  if (Contains(x, y)) show ? ShowGridItem(x, y, kind, shield, gid) : RemoveGridItem(x, y);
}

void SixStateGridPool::ShowGridItem(int x, int y, int kind, bool shield, int gid) {
  if (const auto* present = m_GridItems.get(KeyOf(x, y))) {
    if ((*present)->type == kind && (*present)->hasShield == shield) return;
    RemoveGridItem(x, y);
  }
  // This comes after the removal above, so an unknown kind such as 0 clears a cell that had a
  // marker.
  if (kind < 1 || kind > std::ssize(kMarkerNames)) return;
  const auto marker = make<SixStateGridItem>();
  marker->x = x, marker->y = y;
  marker->type = kind;
  marker->gid = gid;
  marker->hasShield = shield;
  // Recorded before the model is there, so that a removal during loading finds the marker.
  m_GridItems.add(KeyOf(x, y), marker);

  // The plain pointer keeps the callback from holding the marker alive.
  const auto place = [this, marker = marker.raw()](const Ptr<SceneObject>&) { SetGridItemObjPosition(*marker); };
  // An idle model is passed through the same callback as a loaded one, so both are placed alike.
  if (const auto idle = m_ObjPools[kind].Take()) return marker->model.Expect(place)(idle);
  marker->model.Request(RessType::RT_MapElement, kMarkerNames[kind - 1], place);
}

void SixStateGridPool::SetGridItemObjPosition(SixStateGridItem& marker) const {
  putOnSixStateLayer(marker.model.obj(), m_Root, kSixStateCells.ToScene(marker.x, marker.y));
  if (!marker.hasShield) return;
  // The shield hangs on the marker's model, so it is requested only once that stands, and dropped
  // from placing if the model has gone meanwhile.
  marker.shieldObj.Request(RessType::RT_SkillItem, SLG_GRID_NAME_SHIELD, [&marker](const Ptr<SceneObject>& shield) {
    if (!marker.model.obj()) return;
    putOnSixStateLayer(shield, marker.model.obj()->transform(), Vector3::zero);
    shield->transform()->setLocalRotation(Rotation::identity);
  });
}

void SixStateGridPool::RemoveGridItem(int x, int y) {
  const auto marker = m_GridItems.valueOr(KeyOf(x, y), nullptr);
  if (!marker) return;
  // Must come before the model is taken away: a marker removed in mid-pulse would otherwise pass
  // its faded model on to the pool.
  marker->SetAlpha(1);
  marker->shieldObj.Release();
  m_ObjPools[marker->type].Add(marker->model.Take());
  m_GridItems.remove(KeyOf(x, y));
}

void SixStateGridPool::ResetGridAlpha() {
  for (const auto& [key, marker] : m_GridItems) marker->SetAlpha(1);
}

bool SixStateGridPool::IsFreeLandGrid(int x, int y, const OrderedMap<int64_t, SLGGridItem>& taken) const {
  // With a size of 100, cell (3, 7) has key 307. The bounds are checked first because y = 107 in
  // row 2 would give the same key.
  return Contains(x, y) && !taken.contains(KeyOf(x, y));
}

// ---- The selection

void SixStateGridPool::ClickScene(const Vector3& position, bool click) {
  if (!click) return UnClickSLGScene();
  const SLGGridItem cell = kSixStateCells.CellAt(position);
  ClickSceneByGridPoint(cell.x, cell.y);
}

void SixStateGridPool::ClickSceneByGridPoint(int x, int y) {
  ReleaseClickObj();
  if (!Contains(x, y)) return;
  // The selected point is set only when the marker arrives, so a second tap on a cell still
  // loading starts the request again instead of unselecting.
  if (x == m_nClickPointX && y == m_nClickPointY) {
    UnClickSLGScene();
    return EventSys::AddEvent(EEventType::UI_Msg_UnSelectSLGGrid);
  }
  const auto marker = m_ClickGridItem = make<SixStateGridItem>();
  marker->x = x, marker->y = y;
  marker->model.Request(RessType::RT_MapElement, SLG_GRID_NAME_CLICK,
                        [this](const Ptr<SceneObject>&) { ShowClickObj(); });
}

void SixStateGridPool::ShowClickObj() {
  const int x = m_nClickPointX = m_ClickGridItem->x, y = m_nClickPointY = m_ClickGridItem->y;
  putOnSixStateLayer(m_ClickGridItem->model.obj(), m_Root,
                     kSixStateCells.ToScene(x, y) + Vector3::up * kSelectionHeight);
  // The scripts answer with the group of the tapped land; below 1, no other marker pulses along.
  m_nClickLandGid = CSCallLua::ClickSLGScene(x, y, true);
  m_curAlpha = SLG_ALPHA_MAX;
  m_bAddAlpha = false;
  // Markers of the land selected before may be half faded, and Update no longer touches them.
  ResetGridAlpha();
  EventSys::AddEvent(EEventType::UI_Msg_SelectSLGGrid, box(x), box(y));
}

void SixStateGridPool::ReleaseClickObj() {
  if (const auto marker = std::exchange(m_ClickGridItem, nullptr)) marker->model.Release();
}

void SixStateGridPool::UnClickSLGScene() {
  CSCallLua::ClickSLGScene(0, 0, false);
  m_nClickPointX = m_nClickPointY = m_nClickLandGid = -1;
  ResetGridAlpha();
}

void SixStateGridPool::DragEndScene(const Vector3& position, bool showGridInfo) {
  const SLGGridItem cell = kSixStateCells.CellAt(position);
  CSCallLua::DragEndSLGScene(cell.x, cell.y, showGridInfo);
}

void SixStateGridPool::Update() {
  if (!m_ClickGridItem || !m_ClickGridItem->model.obj()) return;
  m_curAlpha += m_bAddAlpha ? kPulsePerFrame : -kPulsePerFrame;
  // Below 0.3 the pulse turns upward, above 1 downward: 0.29 is clamped to 0.3 and the next update
  // gives 0.32. The step is per call, so the speed follows the frame rate.
  if (m_curAlpha > SLG_ALPHA_MAX || m_curAlpha < SLG_ALPHA_MIN) m_bAddAlpha = m_curAlpha < SLG_ALPHA_MIN;
  m_curAlpha = std::clamp(m_curAlpha, SLG_ALPHA_MIN, SLG_ALPHA_MAX);
  m_ClickGridItem->SetAlpha(m_curAlpha);
  if (m_nClickLandGid < 1) return;
  for (const auto& [key, marker] : m_GridItems) {
    if (marker->type == kEnemyLand && marker->gid == m_nClickLandGid) marker->SetAlpha(m_curAlpha);
  }
}

}  // namespace brelm
