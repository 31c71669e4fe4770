/*
 * Gives access to an NPC's table row and supplies defaults when there is none. The two ids are
 * copied at construction, while everything else is read from the row at each call, so later
 * changes to the row show through.
 */
#include "map/props/SceneTableData.h"

#include "schema/tables/npcs.h"
#include "schema/tables/shared_records.h"

namespace brelm {

SceneTableData::SceneTableData(const Ptr<ResNPC>& npc)
    : m_sceneNPC(npc), m_Id(npc ? npc->ID : 0), m_MonsterID(npc ? npc->monsterID : 0) {}

int SceneTableData::talkContent() const { return m_sceneNPC ? m_sceneNPC->talkContent : 0; }
std::string SceneTableData::chatContent() const { return m_sceneNPC ? std::string(m_sceneNPC->chatContent) : ""; }
std::string SceneTableData::model() const { return m_sceneNPC ? std::string(m_sceneNPC->model) : ""; }
std::string SceneTableData::name() const { return m_sceneNPC ? std::string(m_sceneNPC->name) : ""; }
Vector3 SceneTableData::scale() const { return Vector3::one * (m_sceneNPC ? m_sceneNPC->scale : 1); }
bool SceneTableData::IsRotate() const { return m_sceneNPC && m_sceneNPC->spin == 0; }

Vector3 SceneTableData::GetVec(int index) const {
  // A short list is no error: with two entries, `position` and `eulerAngle` are filled and
  // `boxSize`, which asks for index 4, is zero.
  if (!m_sceneNPC || index < 0 || index >= m_sceneNPC->bornPos.count()) return Vector3::zero;
  const auto& entry = m_sceneNPC->bornPos[index];
  return {entry->x, entry->y, entry->z};
}

}  // namespace brelm
