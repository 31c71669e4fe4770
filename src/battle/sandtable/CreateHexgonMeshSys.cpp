/*
 * Keeps the hexagon mesh of one country, converts between cells and places, and marks the selected
 * cell and its locked neighbours. `OnEnter` builds the mesh at once, but it is bound to the
 * scene's objects only when four requested materials have arrived; the clip offset and alpha asked
 * for until then are stored and applied at that moment. Entering the same country again under the
 * same root keeps the mesh and only refreshes its states. `ExitScene`, run when the table's scene
 * is released or the quality changes, drops selection, mesh and material carriers.
 */
#include "battle/sandtable/CreateHexgonMeshSys.h"

#include "battle/sandtable/CHexagonMesh.h"
#include "battle/sandtable/ScenarioManager.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "engine/math/Ray.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/ScenarioCalls.h"
#include "ui/BrelmUITools.h"

namespace brelm {

namespace {

/// The layers whose look is the country's, each with the name of its material before the country's number.
constexpr std::pair<const char*, const char*> kCountryLayers[] = {{"hollowMesh", "zxjq_WangGe_"},
                                                                  {"colorMesh", "zxjq_Color_"},
                                                                  {"lockMesh", "zxjq_Mianban_"},
                                                                  {"unpassMesh", "zxjq_UnPass_"}};

// Halves go to the even neighbour in the default rounding mode: 2.5 gives 2, and 3.5 gives 4.
int nearestCell(float value) { return truncateTo<int>(std::nearbyint(value)); }

}  // namespace

void CreateHexgonMeshSys::Init() {
  EventSys::AddHandler(EEventType::ReleaseAdditiveScene, weakly(this, [this](const auto& name, const auto&) {
                         if (ScenarioManager::IsOwnScene(name)) ExitScene();
                       }));
  EventSys::AddHandler(EEventType::ManualChangeQuality,
                       weakly(this, [this](const auto&, const auto&) { ExitScene(); }));
}

void CreateHexgonMeshSys::Release() { EventSys::RemoveHander(this); }

// ---- Geometry

Vector2 CreateHexgonMeshSys::GridToPosition(int x, int y) {
  const Vector3 center = CHexagonMesh::CenterOf(x, y) * Shared().m_hexagon_side;
  return {center.x, center.z};
}

Vector2 CreateHexgonMeshSys::PositionToGrid(const Vector2& position) {
  // Three axes whose values add up to 0. After rounding, the one that has moved most makes the sum right again.
  const float side = Shared().m_hexagon_side;
  // The factors are 2/3, 1 over the root of 3, and -1/3. With side 0.04, the place (0.06, 0.0346)
  // gives q = 1 and r of about 0, the cell (1, 0).
  const float q = position.x * 0.6666667f / side, r = (position.y * 0.57735026f + position.x * -0.33333334f) / side;
  const float t = -q - r, third = std::nearbyint(t);
  float column = std::nearbyint(q), row = std::nearbyint(r);
  const float dq = std::abs(column - q), dr = std::abs(row - r), dt = std::abs(third - t);
  // For q = 0.45, r = 0.3, t = -0.75 the rounded 0, 0, -1 do not add up to 0. The column has moved
  // most, so it becomes 1 - 0 = 1. If the third value has moved most, nothing is changed, because
  // the result does not use it.
  if (dq > dt && dq > dr) {
    column = -third - row;
  } else if (dt <= dr) {
    row = -column - third;
  }
  // From slanted rows to those of the grid: half the column is added, rounded down. Column 3 adds
  // 1, and column -1 adds -1, since -1 & 1 is 1.
  return {column, row + (column - static_cast<float>(nearestCell(column) & 1)) * 0.5f};
}

Vector3 CreateHexgonMeshSys::GridToWorldPosition(int x, int y) const {
  constexpr float kAbove = 10;
  const Ptr<Transform>& frame = ScenarioManager::Instance()->mMeshcollider;
  if (!frame) return Vector3::one;
  const Vector2 onTable = GridToPosition(x, y);
  const Vector3& own = frame->localPosition();
  // The frame's axes are turned against the table's: rows run towards its negative x, columns
  // along its z.
  const Vector3 point = frame->toWorldPoint({own.y - onTable.y, 0, onTable.x - own.x});
  const PhysicsHit hit = PhysicsQuery::ray({point + Vector3::up * kAbove, Vector3::down}, PhysicsQuery::kEndless,
                                           {static_cast<uint32_t>(LayerConstants::BuildingLayerMask())});
  // A hit after 9.7 puts the place 0.3 above the point, one after 10.5 puts it 0.5 below.
  return hit.collider ? point + Vector3::up * (kAbove - hit.distance) : point;
}

std::array<CreateHexgonMeshSys::Cell, 6> CreateHexgonMeshSys::GetAdjacentCell(int x, int y) {
  // Odd columns stand half a row further: (2, 5) touches (1, 5) and (1, 4), but (3, 5) touches (2,
  // 6) and (2, 5). `ClickHexagon` uses the position in the array as the number of the neighbour's
  // effect, so the order matters.
  const int upper = y + (x & 1), lower = upper - 1;
  return {{{x - 1, upper}, {x, y + 1}, {x + 1, upper}, {x + 1, lower}, {x, y - 1}, {x - 1, lower}}};
}

const CVerticeData& CreateHexgonMeshSys::GetVerticeDataByState(EnumHexagonState state) {
  // In the order of `EnumHexagonState`, and to be changed together with it. The outlines have
  // 0.375 and 0.5, so the offset of `OnlyShowStage` keeps them and cuts the lower bands of
  // ordinary cells.
  static constexpr CVerticeData kLooks[] = {0.f, 0.125f, 0.125f, 0.125f, 0.25f, 0.625f, 0.75f, 0.375f, 0.5f};
  const auto index = static_cast<size_t>(state);
  // A negative number becomes a huge index and ends at the first look too.
  return kLooks[index < std::size(kLooks) ? index : 0];
}

// ---- The country

void CreateHexgonMeshSys::OnEnter(int nCountry, const Ptr<Transform>& hexgonMeshRoot) {
  if (!hexgonMeshRoot) return Log::error("CreateHexagonMeshSys.OnEnter => hexgonProjectorRoot is null");
  const auto& cells = ScenarioManager::Instance()->GetHexagonInfoList(nCountry);
  // With another root the scene is another one, whose objects have never seen the mesh.
  const bool isKept = m_mesh && m_mesh->nCountryID == nCountry && m_hexgonMeshRoot == hexgonMeshRoot;
  m_hexgonMeshRoot = hexgonMeshRoot;
  if (isKept) {
    m_mesh->RefreshCellState(cells);
    return UpdateGridAlpha(0);
  }
  // Camera and flags may ask for places before the materials have come.
  if (const auto rings = BrelmUITools::GetTrans(hexgonMeshRoot, "hollowMesh"))
    Shared().m_hexagon_side = rings->localScale().x;
  // The selection holds cells of the old mesh, so it goes before that mesh does.
  UnClickHexagon();
  if (m_mesh) m_mesh->OnExit();
  m_mesh = make<CHexagonMesh>(nCountry, cells);
  m_loadedCount = 0;
  m_gridAlpha = 0;
  // Comes last, because the requests read the country's number from the new mesh and their
  // arrivals add to the count reset above.
  for (int i = 0; i < std::ssize(kCountryLayers); ++i) RequestMaterial(i);
}

void CreateHexgonMeshSys::RequestMaterial(int index) {
  const auto [layer, name] = kCountryLayers[index];
  const Ptr<Transform> target = BrelmUITools::GetTrans(m_hexgonMeshRoot, layer);
  if (!target) return Log::error("SetMeshRendererTexture Error: curTrans is null");
  const auto arrive = [this, target](const Ptr<SceneObject>& carrier) {
    // The table has been left, and its scene is gone.
    if (!target) return;
    const auto from = carrier->component<Renderer>(), to = target->object()->component<Renderer>();
    if (from && to) to->setMaterial(from->material());
    // A carrier without a renderer still counts. Binding reads the material back from each
    // renderer, so it has to follow the last `setMaterial`.
    if (++m_loadedCount == std::ssize(kCountryLayers)) BindMeshes();
  };
  m_meshRenderObj[index].Request(RessType::RT_MapElement, concat(name, m_mesh->nCountryID), arrive);
}

void CreateHexgonMeshSys::BindMeshes() {
  if (!m_hexgonMeshRoot || !m_mesh) return;
  const auto find = [this](const char* name) { return BrelmUITools::GetTrans(m_hexgonMeshRoot, name); };
  m_mesh->Bind(find("hollowMesh"), find("fillMesh"), find("lockMesh"), find("colorMesh"), find("unpassMesh"));
  m_mesh->SetClipOffset(m_clipOffset);
  m_mesh->UpdateGridAlpha(m_gridAlpha);
}

void CreateHexgonMeshSys::ExitScene() {
  UnClickHexagon();
  if (const auto mesh = std::exchange(m_mesh, nullptr)) mesh->OnExit();
  m_hexgonMeshRoot = nullptr;
  for (auto carrier = m_meshRenderObj.rbegin(); carrier != m_meshRenderObj.rend(); ++carrier) carrier->Release();
}

void CreateHexgonMeshSys::PassCell(int x, int y) {
  if (!m_mesh) return;
  m_mesh->SetHexagonState(x, y, EnumHexagonState::EHS_Passed);
  m_mesh->Refresh();
}

void CreateHexgonMeshSys::UnlockCell(int x, int y, int cellState, bool) {
  if (!m_mesh) return;
  const auto cell = m_mesh->SetHexagonState(x, y, static_cast<EnumHexagonState>(cellState));
  // Whatever the new state is, the cell loses its mark as a locked neighbour. If `cell` is null,
  // the empty slots match, and `HideAdjacent` passes over them.
  for (int i = 0; i < std::ssize(m_selectAdjacentCell); ++i) {
    if (m_selectAdjacentCell[i] == cell) HideAdjacent(i);
  }
  m_mesh->Refresh();
}

void CreateHexgonMeshSys::SetClipOffset(float offset) {
  // Unlike the alpha, this is not set back by `OnEnter`, so the next country starts with it.
  m_clipOffset = offset;
  if (m_mesh) m_mesh->SetClipOffset(offset);
}

void CreateHexgonMeshSys::UpdateGridAlpha(float alpha) {
  m_gridAlpha = alpha;
  if (m_mesh) m_mesh->UpdateGridAlpha(alpha);
}

// ---- The selection

Ptr<CHexgonCellData> CreateHexgonMeshSys::CellAt(const Vector2& point) const {
  return m_mesh ? m_mesh->GetHexagonState(nearestCell(point.x), nearestCell(point.y)) : nullptr;
}

void CreateHexgonMeshSys::ClickHexagon(const Vector2& point, bool bMove) {
  const auto cell = CellAt(point);
  if (!cell) return;
  ScenarioManager& table = *ScenarioManager::Instance();
  const int x = cell->x, y = cell->z;
  const int64_t host = table.GetVisitePlayerID();
  const bool isAllowed = host < 1 ? CSCallLua::Scenario_CheckClickCell(table.nSelectCountry, x, y)
                                  : CSCallLua::Scenario_CheckClickPlayerCell(x, y, host);
  // A second click on the selected cell still asks the scripts, but neither selects again nor
  // moves the view.
  if (!isAllowed || cell == m_selectHexgonCell) return;

  UnClickHexagon();
  m_selectHexgonCell = cell;
  table.SelectCellFXActive(true, x, y);
  const auto neighbours = GetAdjacentCell(x, y);
  for (int i = 0; i < std::ssize(neighbours); ++i) {
    const auto neighbour = m_mesh->GetHexagonState(neighbours[i].x, neighbours[i].y);
    if (!neighbour || neighbour->BaseState != EnumHexagonState::EHS_Lock) continue;
    m_selectAdjacentCell[i] = neighbour;
    table.AdjacentCellFXActive(true, neighbour->x, neighbour->z, i);
  }
  CSCallLua::Scenario_ClickHexagonCell(table.nSelectCountry, x, y);
  if (bMove) table.MoveToCenter(x, y, false);
}

void CreateHexgonMeshSys::UnClickHexagon() {
  const auto cell = std::exchange(m_selectHexgonCell, nullptr);
  // Neighbours are marked only while a cell is selected, so there is nothing left to hide here.
  if (!cell) return;
  ScenarioManager::Instance()->SelectCellFXActive(false, cell->x, cell->z);
  for (int i = 0; i < std::ssize(m_selectAdjacentCell); ++i) HideAdjacent(i);
}

void CreateHexgonMeshSys::HideAdjacent(int index) {
  // The slot is emptied as it is read, so a second call for it does nothing.
  if (const auto cell = std::exchange(m_selectAdjacentCell[index], nullptr))
    ScenarioManager::Instance()->AdjacentCellFXActive(false, cell->x, cell->z, index);
}

}  // namespace brelm
