#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm_resource {
struct ResNPC;
}

namespace brelm {

/// The row of the NPC table that an NPC of a scene carries. Without a row it has no name, size 1 and stands at zero.
class SceneTableData : public Object {
 public:
  explicit SceneTableData(const Ptr<brelm_resource::ResNPC>& npc);

  int Id() const { return m_Id; }
  int monsterId() const { return m_MonsterID; }
  int talkContent() const;
  std::string chatContent() const;
  std::string model() const;
  std::string name() const;
  Vector3 scale() const;
  Vector3 position() const { return GetVec(0); }
  Vector3 eulerAngle() const { return GetVec(1); }
  Vector3 boxSize() const { return GetVec(4); }
  /// It turns to whom it talks with.
  bool IsRotate() const;
  /// An entry of the row's `bornPos`; zero when it has no such.
  Vector3 GetVec(int index) const;

  Ptr<brelm_resource::ResNPC> m_sceneNPC;

 private:
  int m_Id = 0, m_MonsterID = 0;
};

}  // namespace brelm
