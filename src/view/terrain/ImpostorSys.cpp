/*
 * Sends each picture to the draw call for its impostor id and creates that call when the first
 * picture needs it. Changes are collected by the draw calls, and `LateUpdate` brings them into the
 * meshes with the actors' clock.
 */
#include "view/terrain/ImpostorSys.h"

#include "core/time/ActorClock.h"
#include "engine/scene/SceneObject.h"
#include "tables/TableHelper.h"
#include "view/terrain/ImpostorData.h"
#include "view/terrain/ImpostorDrawCall.h"

namespace brelm {

const List<Ptr<ImpostorDrawCall>>& ImpostorSys::DrawCalls() {
  // A draw call may have been destroyed with its object, so empty entries go before each use of
  // the list.
  m_drawCallList.removeIf([](const Ptr<ImpostorDrawCall>& call) { return !call; });
  return m_drawCallList;
}

Ptr<ImpostorDrawCall> ImpostorSys::FindDrawCall(int impostorId, bool create) {
  for (const Ptr<ImpostorDrawCall>& call : DrawCalls()) {
    if (call->ID() == impostorId) return call;
  }
  // Only adding may create a draw call. A failure is not remembered, so the next picture tries
  // again.
  const auto row = create ? TableHelper::GetResImpostor(impostorId) : nullptr;
  const auto call = row ? ImpostorDrawCall::CreateDrawCall(row) : nullptr;
  if (call) m_drawCallList.add(call);
  return call;
}

void ImpostorSys::AddImpostor(const Ptr<ImpostorData>& item) {
  if (item->m_enable) return;
  if (const auto call = FindDrawCall(item->m_id, true)) call->AddImpostor(item);
}

void ImpostorSys::UpdateImpostor(const Ptr<ImpostorData>& item) {
  if (const auto call = FindDrawCall(item->m_id, false)) call->UpdateImpostor(item);
}

void ImpostorSys::RemoveImpostor(const Ptr<ImpostorData>& item) {
  if (const auto call = FindDrawCall(item->m_id, false)) call->RemoveImpostor(item);
  // Also needed when the draw call is gone, or the item could not be added again.
  item->m_enable = false;
}

void ImpostorSys::SetViewCutDisCof(float coefficient) {
  for (const Ptr<ImpostorDrawCall>& call : DrawCalls()) call->SetViewCutDisCof(coefficient);
}

void ImpostorSys::RevertViewCutDisCof() {
  for (const Ptr<ImpostorDrawCall>& call : DrawCalls()) call->RevertViewCutDisCof();
}

void ImpostorSys::Clear() {
  // Destroying the object lets `onDestroy` release the pictures, which can then be added anew.
  for (const Ptr<ImpostorDrawCall>& call : DrawCalls()) destroyNow(Ptr<SceneObject>(call->object()));
  m_drawCallList.clear();
}

void ImpostorSys::LateUpdate() {
  for (const Ptr<ImpostorDrawCall>& call : DrawCalls()) call->UpdateByTime(ActorClock::Now().scalar());
}

void ImpostorSetterMono::onEnable() {
  // Does not create the system, and reaches only draw calls that exist now; later ones start with
  // the constant's value.
  if (const auto& impostors = ImpostorSys::InstanceIfExists()) impostors->SetViewCutDisCof(m_disCutCof);
}

void ImpostorSetterMono::onDisable() {
  if (const auto& impostors = ImpostorSys::InstanceIfExists()) impostors->RevertViewCutDisCof();
}

}  // namespace brelm
