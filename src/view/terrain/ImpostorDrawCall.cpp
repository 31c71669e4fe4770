/*
 * Keeps many pictures in one mesh and rewrites only the slots that changed. Adding, removing and
 * updating merely mark slots; `UpdateByTime` then closes gaps if that is due, refills the marked
 * corners and uploads the arrays. An item's `m_enable` and `m_idxInDrawCall` tie it to its slot
 * and must agree with `m_impostors`. `Init` has to run before any of this, since the row, the
 * material and the mesh come from it.
 */
#include "view/terrain/ImpostorDrawCall.h"

#include "actors/GameActorMgr.h"
#include "core/settings/ConstantsData.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "view/terrain/ImpostorData.h"

namespace brelm {

using brelm_resource::ResImpostor;

Ptr<ImpostorDrawCall> ImpostorDrawCall::CreateDrawCall(const Ptr<ResImpostor>& row) {
  const Ptr<Shader> shader = MaterialLoadManager::Instance()->FindShader("Morva2/Impostor Alpha Blended");
  if (!shader) return nullptr;
  const Ptr<Texture> sheet =
      TextureLoaderManager::Instance()->LoadTexture("Assets/Morva/Resources/Common/Textures/" + row->AnimaTexture);
  if (!sheet) return nullptr;
  const auto material = make<Material>(shader);
  material->setName("[Impostors]" + shader->name());
  material->setInt("_rows", row->FrameRow);
  material->setInt("_columns", row->FrameColumn);
  material->setInt("_clipRowNum", row->AnimaClipRowCnt);
  material->setInt("_clipColNum", row->AnimaClipColCnt);
  const auto call = SceneObject::create("[Impostor]" + row->AnimaTexture)->addComponent<ImpostorDrawCall>();
  call->Init(row, material, sheet);
  return call;
}

void ImpostorDrawCall::Init(const Ptr<ResImpostor>& row, const Ptr<Material>& material, const Ptr<Texture>& sheet) {
  constexpr int kViewCutConstant = 2000164;
  m_cfg = row;
  // The draw call owns its material, so the former one is destroyed, unless the same one is passed
  // again.
  if (m_mat != material) destroy(std::exchange(m_mat, material));
  m_mat->setMainTexture(sheet);
  m_viewCutDisCof = ConstantsData::GetValue(kViewCutConstant);
  // Writes to the material, so it has to come after the exchange above.
  RevertViewCutDisCof();

  Ptr<MeshRenderer> renderer = object()->component<MeshRenderer>();
  if (!renderer) renderer = object()->addComponent<MeshRenderer>();
  m_mesh = renderer->mesh();
  renderer->setSharedMaterial(m_mat);
  renderer->shadowMode = Renderer::ShadowMode::Off;
  renderer->allowsOcclusion = renderer->receivesShadows = false;
  renderer->usesLightProbes = renderer->usesReflectionProbes = false;
  // Pictures already held must be refilled with the sizes of the new row; the rebuild marks them
  // all, which also gathers the bounds again.
  m_needRebuild = true;
  m_feet.reset();
  m_maxScale = 0;
  transform()->setPosition({0, row->YOffset, 0});
}

void ImpostorDrawCall::SetViewCutDisCof(float coefficient) {
  // The radius is read at this moment; if it changes later, the distance needs another call.
  m_mat->setFloat("_clipDistanceSqr", GameActorMgr::Instance()->SectorViewRadius() * coefficient);
}

void ImpostorDrawCall::onDestroy() {
  // Items outlive the draw call. With the flag left on, `AddImpostor` would refuse them from then
  // on.
  for (const Ptr<ImpostorData>& item : std::exchange(m_impostors, {})) {
    if (item) item->m_enable = false;
  }
  destroyNow(m_mesh);
}

// ---- Slots

bool ImpostorDrawCall::Holds(const Ptr<ImpostorData>& item) const {
  // Flag and index alone could belong to another draw call, so the slot must hold this very item.
  return item->m_enable && item->m_idxInDrawCall < m_impostors.count() && m_impostors[item->m_idxInDrawCall] == item;
}

void ImpostorDrawCall::AddImpostor(const Ptr<ImpostorData>& item) {
  constexpr int kManyGaps = 32;
  if (std::exchange(item->m_enable, true)) return;
  // Gaps are counted only when something is added. The new item still takes a free slot now, and
  // the next update moves it if need be.
  m_needRebuild |= m_unusedImpostorID.count() >= kManyGaps;
  if (m_unusedImpostorID.empty()) {
    // With no free slot a new one goes through the free list: with five slots in use, 5 is added,
    // taken at once, and the list has six.
    m_unusedImpostorID.add(m_impostors.count());
    m_impostors.add(nullptr);
  }
  item->m_idxInDrawCall = m_unusedImpostorID.back();
  m_unusedImpostorID.pop_back();
  m_impostors[item->m_idxInDrawCall] = item;
  m_changedSlots.add(item->m_idxInDrawCall);
}

void ImpostorDrawCall::RemoveImpostor(const Ptr<ImpostorData>& item) {
  // Has to be asked before the flag is cleared, because `Holds` reads it.
  const bool isHere = Holds(item);
  item->m_enable = false;
  if (!isHere) return;
  const int slot = item->m_idxInDrawCall;
  m_unusedImpostorID.add(slot);
  // Marked as well, so that the corners of the empty slot are moved away.
  m_changedSlots.add(slot);
  m_impostors[slot] = nullptr;
}

void ImpostorDrawCall::UpdateImpostor(const Ptr<ImpostorData>& item) {
  if (Holds(item)) m_changedSlots.add(item->m_idxInDrawCall);
}

void ImpostorDrawCall::CheckRebuildDrawCall() {
  if (!std::exchange(m_needRebuild, false)) return;
  // If no picture is left, no slot is marked, and only this flag lets the mesh be emptied.
  m_needUpdate = true;
  m_unusedImpostorID.clear();
  // Old numbers may lie beyond the shortened list. All slots that remain are marked again below.
  m_changedSlots.clear();
  m_impostors.removeIf([](const Ptr<ImpostorData>& item) { return !item; });
  // Items keep their order: with slot 1 free, the item in slot 2 moves to 1 and is told so.
  for (int slot = 0; slot < m_impostors.count(); ++slot) m_changedSlots.add(m_impostors[slot]->m_idxInDrawCall = slot);
}

// ---- The mesh

void ImpostorDrawCall::UpdateByTime(float time) {
  m_mat->setFloat("_actorTime", time);
  CheckRebuildDrawCall();
  CheckUpdateDrawCall();
}

void ImpostorDrawCall::CheckUpdateDrawCall() {
  if (!std::exchange(m_needUpdate, false) && m_changedSlots.empty()) return;
  // Resizing keeps the corners that are there, so unmarked slots need no work.
  m_vertexs.resize(4 * m_impostors.size());
  for (std::vector<Vector2>& channel : m_paramters) channel.resize(m_vertexs.size());
  for (const int slot : m_changedSlots) RefreshImpostorVertex(slot);
  m_changedSlots.clear();
  Upload();
}

void ImpostorDrawCall::RefreshImpostorVertex(int slot) {
  constexpr Vector2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  constexpr float kOutOfSight = 10000;
  const Ptr<ImpostorData>& item = m_impostors[slot];
  const Vector3 foot = item ? item->m_worldPosition : Vector3::one * kOutOfSight;
  // Slot 3 owns the corners 12 to 15.
  size_t vertex = 4 * static_cast<size_t>(slot);
  for (const Vector2& corner : kCorners) {
    if (item) {
      // The foot is at the middle of the lower edge: width 2 and scale 1.5 give x from -1.5 to
      // 1.5.
      m_vertexs[vertex] = {(corner.x - 0.5f) * m_cfg->Width * item->m_scale, corner.y * m_cfg->Height, 0};
      m_paramters[0][vertex] = corner;
      m_paramters[1][vertex] = {item->m_rotation, static_cast<float>(item->m_animaClipID)};
      m_paramters[3][vertex].y = item->m_animaStartTime;
    }
    // A free slot gets only a new foot; the rest of its old data does no harm that far away.
    m_paramters[2][vertex] = foot.xy();
    m_paramters[3][vertex++].x = foot.z;
  }
  // The far place of a free slot must not stretch the bounds.
  if (!item) return;
  // Begins at the first foot, so that the origin is not included without cause.
  if (!m_feet) m_feet = Bounds(foot, Vector3::zero);
  m_feet->encapsulate(foot);
  m_maxScale = std::max(m_maxScale, item->m_scale);
}

void ImpostorDrawCall::Upload() {
  // Another number of corners needs other triangles, so the mesh starts afresh; with no corners it
  // stays empty.
  if (m_mesh->vertexCount() != static_cast<int>(m_vertexs.size())) m_mesh->clear();
  if (m_vertexs.empty()) return;
  m_mesh->setVertices(m_vertexs);
  for (int channel = 0; channel < Mesh::kUvChannels; ++channel) m_mesh->setUv(m_paramters[channel], channel);
  if (m_mesh->submeshCount() == 0) {
    std::vector<int> indices;
    // Two triangles share a diagonal: 0, 1, 2 and 2, 3, 0 for the first picture, 4, 5, 6 and 6, 7,
    // 4 for the next.
    for (int at = 0; at < m_mesh->vertexCount(); at += 4)
      indices.insert(indices.end(), {at, at + 1, at + 2, at + 2, at + 3, at});
    m_mesh->setTriangles(std::move(indices));
  }
  RecalculateMeshBundle();
}

void ImpostorDrawCall::RecalculateMeshBundle() {
  // The corners hold only offsets from the foot, so bounds taken from them would miss where the
  // shader puts the pictures.
  if (m_feet) m_mesh->setBounds(Bounds::fromCorners(m_feet->min(), m_feet->max() + Vector3::up * m_maxScale));
}

}  // namespace brelm
