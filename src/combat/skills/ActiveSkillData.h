#pragma once
#include <unordered_map>

#include "Ground.h"

namespace brelm {

class CCard;
struct cardActiveSkill;

/// The levels of one card's skills, by begin id and by site. A skill below level 1 cannot be cast. Levels that nobody
/// has given are asked of the scripts, once.
class ActiveSkillData : public Object {
 public:
  /// From the server's list. An empty one makes every skill level 1.
  void Init(int cardID, const List<Ptr<cardActiveSkill>>& skills);
  /// From the card's own levels, if it has any.
  void Init(int cardID, const Ptr<CCard>& card);

  int GetSkillLevelByBegin(int begin);
  int GetSkillLevelBySite(int site);

 private:
  void AddGiven(int begin, int level);

  int m_cardID = 0;
  /// Levels were given: what is not among them is 0.
  bool m_usingNetData = false;
  bool m_isAllActive = false;
  std::unordered_map<int, int> m_skillBeginLevelDic, m_skillSiteLevelDic;
};

}  // namespace brelm
