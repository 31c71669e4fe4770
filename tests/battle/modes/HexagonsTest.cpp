/*
 * Checks the geometry of the hexagon table: the conversion between grid and position, the vertices
 * that CHexagonMesh writes for outlines and states, and the clip that tells the scripts about
 * skipping. The mesh tests share HexagonField, where cells have to be added before build, since
 * the mesh is made from that list and bound to five fresh renderers. Results are read back from
 * the shared mesh of each renderer.
 */
#include <gtest/gtest.h>

#include "battle/sandtable/CHexagonMesh.h"
#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioHexagonInfo.h"
#include "battle/sandtable/SkipPlayableTrack.h"
#include "core/events/DllBridge.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace {

using namespace brelm;
using Hexagon = EnumHexagonState;

struct HexagonField {
  void add(int x, int y, Hexagon state, int stage = 1, bool isOpen = false) {
    const auto cell = make<ScenarioHexagonInfo>();
    cell->x = x, cell->y = y, cell->state = static_cast<int>(state);
    cell->stageID = stage, cell->stageOpen = isOpen;
    cells.add(cell);
  }
  void build() {
    for (auto& layer : layers) layer = SceneObject::create()->addComponent<MeshRenderer>();
    mesh = make<CHexagonMesh>(1, cells);
    mesh->Bind(layers[kRings]->transform(), layers[kFill]->transform(), layers[kLock]->transform(),
               layers[kColor]->transform(), layers[kUnpassed]->transform());
  }
  enum Layer { kRings, kFill, kLock, kColor, kUnpassed };
  const Mesh& shown(Layer layer) const { return *layers[layer]->sharedMesh(); }
  /// Corners of outlines in the band of the texture that begins there.
  int outlineCorners(float band) const {
    return static_cast<int>(std::ranges::count_if(
        shown(kRings).uv(), [=](const Vector2& uv) { return approximately(uv.x, band + 0.01f); }));
  }

  // Declared first, so that the stage is constructed before the cells, mesh and renderers and
  // destroyed after them.
  TestStage stage;
  CHexagonMesh::Cells cells;
  Ptr<CHexagonMesh> mesh;
  std::array<Ptr<MeshRenderer>, 5> layers;
};

TEST(Hexagons, EveryPointOfACellLeadsBackToIt) {
  TestStage stage;
  for (int x = -5; x <= 5; ++x) {
    for (int y = -5; y <= 5; ++y) {
      // The offsets stay just inside a cell, which reaches further along the first axis (0.038)
      // than along the second (0.034). Negative indices are covered too, where truncating instead
      // of rounding down could pick a neighbour.
      for (const Vector2 aside : {Vector2(0, 0), Vector2(0.038f, 0), Vector2(-0.018f, 0.033f), Vector2(0, -0.034f)}) {
        const Vector2 cell = CreateHexgonMeshSys::PositionToGrid(CreateHexgonMeshSys::GridToPosition(x, y) + aside);
        ASSERT_EQ(cell, Vector2(x, y)) << x << ", " << y;
      }
    }
  }
}

TEST(Hexagons, OutlinesRunAlongTheRimAndBetweenStages) {
  HexagonField field;
  field.add(0, 0, Hexagon::EHS_Lock, 1, true);
  field.add(0, 1, Hexagon::EHS_Lock, 1);
  field.add(1, 0, Hexagon::EHS_Lock, 2);
  field.build();

  // 12 edges of rim, 2 between the stages. The first cell speaks for its stage, and an open stage for a shared edge.
  EXPECT_EQ(field.outlineCorners(0.375f), (8 + 2) * 8);
  // Three cells have 18 sides. Three pairs of them are shared, so 12 remain as rim, 4 to each
  // cell. The open stage 1 takes 8 of these and the 2 edges shared with stage 2, which leaves 4
  // pieces for the closed stage, at 8 corners each.
  EXPECT_EQ(field.outlineCorners(0.5f), 4 * 8);
  const Mesh& rings = field.shown(HexagonField::kRings);
  for (const Vector3& normal : rings.normals()) ASSERT_EQ(normal, Vector3::up);
  // Both halves of each piece lie along the same edge.
  for (int piece = 3 * 12; piece < rings.vertexCount(); piece += 8)
    EXPECT_LT(Vector3::distance(rings.vertices()[piece], rings.vertices()[piece + 6]), 0.2f) << piece;

  // The mesh outlasts a visit, and shows the stages as they stand at the next.
  field.cells[0]->stageOpen = false;
  field.cells[2]->stageOpen = true;
  field.mesh->RefreshCellState(field.cells);
  // With the stages swapped, the open one has 4 sides of rim and again both shared edges: 6
  // pieces, or 48 corners.
  EXPECT_EQ(field.outlineCorners(0.375f), (4 + 2) * 8);
}

TEST(Hexagons, EachStateFillsItsLayers) {
  struct Case {
    Hexagon state;
    int fill, color, lock, unpassed;
  };
  HexagonField field;
  field.add(3, 2, Hexagon::EHS_Null);
  field.build();
  for (const Case& expected : {Case{Hexagon::EHS_Lock, 0, 6, 0, 0}, Case{Hexagon::EHS_UnPass, 0, 6, 0, 6},
                               Case{Hexagon::EHS_LockAdjacent, 0, 6, 6, 0}, Case{Hexagon::EHS_Passed, 12, 0, 0, 0},
                               Case{Hexagon::EHS_SelectAdjacent, 0, 0, 0, 0}, Case{Hexagon{77}, 0, 0, 0, 0}}) {
    // One mesh goes through all the cases, so each count also shows that the vertices of the state
    // before are gone.
    field.mesh->SetHexagonState(3, 2, expected.state);
    field.mesh->Refresh();
    EXPECT_EQ(field.shown(HexagonField::kFill).vertexCount(), expected.fill);
    EXPECT_EQ(field.shown(HexagonField::kColor).vertexCount(), expected.color);
    EXPECT_EQ(field.shown(HexagonField::kLock).vertexCount(), expected.lock);
    EXPECT_EQ(field.shown(HexagonField::kUnpassed).vertexCount(), expected.unpassed);
  }
  EXPECT_FALSE(field.mesh->SetHexagonState(2, 3, Hexagon::EHS_Passed));
}

TEST(SkipTrack, ItsClipTellsTheScriptsIfTheyListen) {
  TestStage stage;
  const auto behaviour = make<SkipPlayableAsset>()->createBehaviour(nullptr);
  behaviour->onPlay();
  DllBridge::InjectionSkipCallback([](bool maySkip) { TestStage::note(maySkip ? "may" : "may-not"); });
  behaviour->onPlay();
  behaviour->onPause();
  // Neither the first play, when no callback was installed, nor the pause may add a note: exactly
  // one call is expected.
  EXPECT_EQ(TestStage::takeCalls(), "may");
}

}  // namespace
