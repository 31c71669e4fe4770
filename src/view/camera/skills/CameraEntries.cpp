/*
 * Fills the record of a cut shot from its table row.
 */
#include "view/camera/skills/CameraEntries.h"

#include "schema/tables/skill_display.h"

namespace brelm {

SkillMoveCamreaData::SkillMoveCamreaData(const ResSkillMoveCamera& row, int index)
    : EffectWindow(row.Start, row.End),
      m_aniName(row.AniName.str()),
      m_cameraAniName(row.PlayMainAnim.str()),
      m_beSetMainCamrea(row.SetMain == 1),
      m_index(index),
      m_fov(row.Fov) {
  // A row with a speed below 1 keeps the default of 1000.
  if (row.SmoothSpeed >= 1) m_smoothSpeed = row.SmoothSpeed;
}

}  // namespace brelm
