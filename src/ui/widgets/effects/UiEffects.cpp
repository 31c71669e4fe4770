/*
 * Registers the components that bring effects and meshes into the UI, with the fields and methods
 * that templates and scripts may use. Plain fields are written directly, while properties pass
 * through their setters and so trigger what these do.
 */
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/widgets/Widgets.h"
#include "ui/widgets/effects/BrelmMeshSprite.h"
#include "ui/widgets/effects/BrelmParticleMask.h"
#include "ui/widgets/effects/BrelmUIFx.h"
#include "ui/widgets/effects/BrelmUIFxBind.h"
#include "ui/widgets/effects/BrelmUIParticleFxClip.h"

namespace brelm {

void registerUiEffects() {
  registerComponent<BrelmUIFx, UiWidget>("BrelmUIFx")
      .field("useSharedMaterials", &BrelmUIFx::useSharedMaterials)
      .method("Init", &BrelmUIFx::Init)
      .method("SetRenderQuene", &BrelmUIFx::SetRenderQuene)
      .method("GetSortQuality", &BrelmUIFx::GetSortQuality);
  // `AddRenderer` and `UpdateClipRect` are not offered: scripts refresh whole lists, and the
  // clipping follows in each frame.
  registerComponent<BrelmParticleMask>("BrelmParticleMask")
      .field("m_uiPanels", &BrelmParticleMask::m_uiPanels)
      .method("RefreshTargets", &BrelmParticleMask::RefreshTargets)
      .method("RefreshPanle", &BrelmParticleMask::RefreshPanle);
  // The names come without numbers, so they have to stand in the order of the enumerators.
  registerEnum<BrelmUIParticleFxClipType>("BrelmUIParticleFxClipType", {"BOTTOM_TO_TOP", "RADIAL"});
  // As a property, the rate is clamped and reaches the materials at once. `m_clipType` and
  // `m_size` are only stored, and show when the values are next written.
  registerComponent<BrelmUIParticleFxClip>("BrelmUIParticleFxClip")
      .field("m_clipType", &BrelmUIParticleFxClip::m_clipType)
      .field("m_size", &BrelmUIParticleFxClip::m_size)
      .property("rate", &BrelmUIParticleFxClip::rate, &BrelmUIParticleFxClip::SetRate);
  registerComponent<BrelmUIFxBind>("BrelmUIFxBind")
      .field("m_fxPath", &BrelmUIFxBind::m_fxPath)
      .field("m_fxTrans", &BrelmUIFxBind::m_fxTrans);
  // Setting the name or a different atlas asks for a new load. `m_Size` does not: a new size shows
  // with the next load.
  registerComponent<BrelmMeshSprite>("BrelmMeshSprite")
      .field("m_Size", &BrelmMeshSprite::m_Size)
      .property("spriteName", &BrelmMeshSprite::spriteName, &BrelmMeshSprite::SetSpriteName)
      .property("atlas", &BrelmMeshSprite::atlas, &BrelmMeshSprite::SetAtlas);
}

}  // namespace brelm
