/*
 * Holds one thing of the scene with its levels of detail and picks the renderers for each use.
 * `GetCulingRenderers` returns the level on show, while `GetRenderers` puts together a list of
 * casters and keeps it until the level or the controller's flag changes.
 */
#include "view/shadows/ObjData.h"

#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "view/effects/small/LODController.h"

namespace brelm {

ObjData::ObjData(const Ptr<Renderer>& renderer) : bounds(renderer->bounds()), m_source(renderer) {
  lods.add({renderer});
}

ObjData::ObjData(const Ptr<LodGroup>& group)
    : m_source(group), lodController(group->object()->component<LODController>()) {
  for (const LodGroup::Level& level : group->levels()) lods.add(level.renderers);
  // There is always one level at least, so `lods[0]` and the clamp in `ShownLevel` hold even for
  // an empty group.
  if (lods.empty()) lods.add({});
  for (const Ptr<Renderer>& renderer : lods[0]) {
    if (!renderer) continue;
    if (bounds.extents == Vector3::zero) bounds = renderer->bounds();
    bounds.encapsulate(renderer->bounds());
  }
}

bool ObjData::Remove(const Ptr<SceneObject>& go) {
  if (!IsValid() || m_source->object() != go) return false;
  // Assigns and returns true. A removed record is no longer valid, so it never answers to the same
  // object twice.
  return isRemoved = true;
}

int ObjData::ShownLevel() const {
  return lodController ? std::clamp(lodController->GetLodIndex(), 0, lods.count() - 1) : 0;
}

const List<Ptr<Renderer>>& ObjData::GetCulingRenderers() const { return lods[ShownLevel()]; }

const List<Ptr<Renderer>>& ObjData::GetRenderers() {
  const int level = ShownLevel();
  const bool usesShown = !lodController || lodController->UseGaoMoCastShadow;
  // `lodIdx` begins at -1, which no shown level equals, so the first call always builds the list.
  if (level == lodIdx && usesShown == useGaoMoCaster) return renders;
  lodIdx = level;
  useGaoMoCaster = usesShown;

  const auto castsItself = [&](int index) {
    return usesShown &&
           (!lodController || lodController->GaoMoIndices.empty() || lodController->GaoMoIndices.contains(index));
  };
  const List<Ptr<Renderer>>&shown = lods[level], &coarsest = lods.back();
  renders.clear();
  for (int i = 0; i < shown.count(); ++i) {
    if (!shown[i] || !castsItself(i)) continue;
    renders.add(shown[i]);
    if (&shown == &coarsest) MatchCasting(shown[i], level);
  }
  // The coarsest level fills in for the indices that do not cast themselves. With a, b, c shown,
  // A, B, C coarsest and only index 1 listed, the result is b, A, C.
  for (int i = 0; i < coarsest.count(); ++i) {
    if (!coarsest[i] || castsItself(i)) continue;
    renders.add(coarsest[i]);
    MatchCasting(coarsest[i], level);
  }
  return renders;
}

void ObjData::MatchCasting(const Ptr<Renderer>& coarse, int shownLevel) {
  if (shownLevel == lods.count() - 1) {
    coarse->shadowMode = dimoShadowCastMode.valueOr(coarse, coarse->shadowMode);
    return;
  }
  if (!coarse->sharedMaterial()) return;
  const std::string name = coarse->sharedMaterial()->name();
  for (const Ptr<Renderer>& fine : lods[shownLevel]) {
    if (!fine || !fine->sharedMaterial()) continue;
    const std::string fineName = fine->sharedMaterial()->name();
    // Either name may contain the other, so "rock" matches "rock_low". The first match decides.
    if (fineName.find(name) == std::string::npos && name.find(fineName) == std::string::npos) continue;
    dimoShadowCastMode.add(coarse, coarse->shadowMode);
    coarse->shadowMode = fine->shadowMode;
    return;
  }
}

}  // namespace brelm
