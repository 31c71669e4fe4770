/*
 * Draws the range that belongs to a land level: above level zero a frame of four edges and four
 * corners, otherwise one dark sheet with a hole in it. OnEnterScene works out the ranges and must
 * come before StartLoadRes, which builds the pieces from them. The pieces load one after another
 * under a hidden root, which is shown after the last. Leaving the scene hides the root and
 * releases the models.
 */
#include "battle/strategy/SixStateGridRange.h"

#include "battle/strategy/SixStateLattice.h"
#include "battle/strategy/SixStateLayer.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "lua/calls/ScenarioCalls.h"

namespace brelm {

namespace {

/// Cells by which the dark reaches beyond the map.
constexpr int kDarkMargin = 50;
/// The part of a cell by which an edge reaches into its two corners together.
constexpr float kEdgeOverlap = 0.604f;

}  // namespace

SixStateGridRange::SGridRange SixStateGridRange::GetGridRange(int level) {
  // The scripts give two opposite corners: (30, 28) and (20, 20) become x 20, y 20, width 10,
  // height 8. Values left at zero make an empty range.
  int upX = 0, upY = 0, downX = 0, downY = 0;
  CSCallLua::GetSLGViewRange(level, upX, upY, downX, downY);
  return {downX, downY, upX - downX, upY - downY};
}

void SixStateGridRange::OnEnterScene(const Ptr<Transform>& parent, int gridSize) {
  // Each level lies 0.01 higher than the one below, level 2 at 0.12, so that ranges do not share
  // one plane.
  m_Root = sixStateLayerRoot(parent, concat("GridRangeRoot_", m_nLevel), static_cast<float>(m_nLevel) * 0.01f + 0.1f);
  BrelmTools::SetActive(m_Root, false);
  if (m_nLevel > 0) {
    m_curRange = GetGridRange(m_nLevel);
  } else {
    m_nextRange = GetGridRange(CSCallLua::GetSLGMaxLandLevel());
    // A map of 100 cells gets a sheet of 200 that starts at -50.
    m_curRange = {-kDarkMargin, -kDarkMargin, gridSize + 2 * kDarkMargin, gridSize + 2 * kDarkMargin};
  }
  // An empty range has nothing to load and counts as done at once.
  if ((isLoadResDone = m_curRange.width < 1)) return;
  const Vector3 corner = kSixStateCells.ToScene(m_curRange.x, m_curRange.y);
  // Only x and z move to the range's corner; the height set for the level stays.
  m_Root->setLocalPosition({corner.x, m_Root->localPosition().y, corner.z});
}

void SixStateGridRange::OnExitScene() {
  BrelmTools::SetActive(m_Root, false);
  for (InstanceSlot& model : m_models) model.Release();
}

List<SixStateGridRange::GridRangeItem> SixStateGridRange::Pieces() const {
  const int w = m_curRange.width, h = m_curRange.height;
  if (m_nLevel <= 0) {
    const auto side = static_cast<float>(std::max(w, h) + 1);
    return {{"center", "SLG_Small_AnSeQu", 0, {}, {side, 1, side}}};
  }
  const auto at = [](int x, int y) { return kSixStateCells.ToScene(x, y); };
  // An edge of 10 cells is scaled to 9.604: one cell less for the corners, plus the overlap that
  // closes the joints.
  const auto stretched = [](int cells) { return Vector3(static_cast<float>(cells - 1) + kEdgeOverlap, 1, 1); };
  const auto shape = [this](char letter) { return concat("SLG_Small_Leve", m_nLevel, '_', letter); };
  const Vector3 overlap(kEdgeOverlap * kSixStateCells.side, 0, 0);
  constexpr float kSkew = SixStateLattice::m_Angle;
  return {{"left", shape('C'), kSkew, at(0, h), stretched(h)},
          {"right", shape('C'), kSkew - 180, at(w + 1, 1), stretched(h)},
          {"top", shape('C'), 180, at(w, h + 1) + overlap, stretched(w)},
          {"down", shape('C'), 0, at(1, 0) - overlap, stretched(w)},
          {"left_down", shape('B'), 180, at(1, 1)},
          {"right_top", shape('B'), 0, at(w, h)},
          {"left_top", shape('A'), 180, at(1, h + 1)},
          {"right_down", shape('A'), 0, at(w, 0)}};
}

void SixStateGridRange::StartLoadRes(const Delegate<void()>& done) { CreateRangeObj(0, done); }

void SixStateGridRange::CreateRangeObj(int index, const Delegate<void()>& done) {
  // The list is made anew for each piece, so the range must not change until loading is done.
  const List<GridRangeItem> pieces = Pieces();
  if (index == pieces.count()) {
    BrelmTools::SetActive(m_Root, true);
    isLoadResDone = true;
    return done();
  }
  const auto next = [this, index, done] { CreateRangeObj(index + 1, done); };
  // The piece is copied because the list is gone by the time the model arrives.
  const auto arrive = [this, piece = pieces[index], next](const Ptr<SceneObject>& model) {
    Place(piece, model);
    next();
  };
  m_models[index].Request(RessType::RT_MapElement, pieces[index].resName, arrive, next);
}

void SixStateGridRange::Place(const GridRangeItem& piece, const Ptr<SceneObject>& model) const {
  model->setName(piece.name);
  putOnSixStateLayer(model, m_Root, piece.position);
  model->transform()->setLocalEulerAngles({0, piece.yaw, 0});
  if (piece.scale != Vector3::zero) model->transform()->setLocalScale(piece.scale);
  // Without an inner range there is no hole to cut, and the sheet is hidden.
  if (m_nLevel <= 0 && m_nextRange.width < 1) return model->setActive(false);

  const auto renderer = model->component<MeshRenderer>();
  const Ptr<Material> material = renderer ? renderer->material() : nullptr;
  if (!material) return;
  if (m_nLevel > 0) return material->setFloat("_Alpha", 0.5f);
  const SGridRange &dark = m_curRange, &hole = m_nextRange;
  // Divides by one more than the width, as the sheet's side does. For a sheet from -50 of width
  // 200 and a hole at 20 of width 10, the hole runs from 70/201 to 81/201.
  const auto part = [](int cells, int whole) { return static_cast<float>(cells) / static_cast<float>(whole + 1); };
  material->enableKeyword("_MASK_ON");
  material->setVector("_ClipRect",
                      {part(hole.x - dark.x, dark.width), part(hole.x + hole.width - dark.x + 1, dark.width),
                       part(hole.y - dark.y, dark.height), part(hole.y + hole.height - dark.y + 1, dark.height)});
}

}  // namespace brelm
