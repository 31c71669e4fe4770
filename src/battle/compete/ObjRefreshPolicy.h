#pragma once
#include "Ground.h"

namespace brelm_resource {
struct ResObjRefresh;
}

namespace brelm {

/// Which of the points where pick-ups come again and again belong to this lockstep battle, and how they come back.
class BaseObjRefreshPolicy : public Object {
 public:
  virtual void Init(int areaType) { m_areaType = areaType; }
  virtual bool CheckCfgValid(const brelm_resource::ResObjRefresh& cfg) const;
  virtual bool NeedCoolDownFX() const { return true; }
  /// A point's time starts anew when its object comes; otherwise only when that has been collected.
  virtual bool FixedRefreshTime() const { return true; }

 private:
  int m_areaType = 0;
};

/// Those of the boss's chapter, difficulty and line.
class GuildBossObjRefreshPolicy : public BaseObjRefreshPolicy {
 public:
  void Init(int areaType) override;
  bool CheckCfgValid(const brelm_resource::ResObjRefresh& cfg) const override;
  bool FixedRefreshTime() const override { return false; }

 private:
  int m_chapterID = 0, m_difficult = 0, m_line = 0;
};

/// Those of the chapter.
class TeamPVEObjRefreshPolicy : public BaseObjRefreshPolicy {
 public:
  void Init(int areaType) override;
  bool CheckCfgValid(const brelm_resource::ResObjRefresh& cfg) const override;
  bool FixedRefreshTime() const override { return false; }

 private:
  int m_chapterID = 0;
};

}  // namespace brelm
