#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResBulleteffectgroup;
}

namespace brelm {

/// One shot of a skill, as an entry of its timeline: a bullet, or a volley of them. Each cast queues copies.
class Bullet : public BaseEffectInfo {
 public:
  /// Whether an id in a skill's list of bullets names a volley.
  static constexpr bool IsGroupID(int id) { return id >= 10000 && id <= 99999; }

  Bullet() = default;
  /// Times are milliseconds. Members without a row are left out.
  Bullet(int skillID, int groupID, int createTime, int createInterval, int repeatTimes, const ResBulleteffectgroup& row,
         int skillNumber, int bulletIndex);
  Bullet(int skillID, int bulletID, int createTime, int createInterval, int repeatTimes, int duration, int delay,
         std::string flyFx);

  /// Shares the members of a volley; delay, level and index are not copied.
  Ptr<Bullet> Clone() const;

  /// Of the bullet's row or the volley's.
  int m_id = 0;
  /// Milliseconds between two shots, and how many there are.
  int m_interval = 0, m_repeatTimes = 0;
  float m_delay = 0;
  std::string m_flyFx;
  int m_skillNumber = 0, m_skillLevel = 0, m_skillID = 0, m_fxIndex = 0;
  bool m_isGroup = false;
  List<Ptr<Bullet>> m_groupBullets;
  /// The bullets of the volley share whom they have hit; they aim at different enemies.
  bool m_mutex = false, m_groupTargetMutex = false;
};

}  // namespace brelm
