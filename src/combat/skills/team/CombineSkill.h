#pragma once
#include "Ground.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCombineSkillInfo;
}  // namespace brelm_resource

namespace brelm {

class CardActor;
class CombineBaseSkillPlay;
class SceneActor;

/// The script of a combine skill: who takes part, and its plays in the order in which they begin.
class CombineSkill : public Object {
 public:
  explicit CombineSkill(const ResCombineSkillInfo& row);
  ~CombineSkill() override;
  /// Behind those that begin no later.
  void AddSkillPlay(const Ptr<CombineBaseSkillPlay>& play);
  const List<uint32_t>& GetRequireMembers() const { return m_requireMembers; }
  bool IsRequireActor(uint32_t role) const { return m_requireMembers.contains(role); }

  const int m_skillID;
  /// Roles; the members include the caster.
  const uint32_t m_casterID;
  const List<uint32_t> m_requireMembers;
  List<Ptr<CombineBaseSkillPlay>> m_skillList;
  /// The start of the play that was added last, and the latest end.
  float m_startTime = 0, m_endTime = 0;
};

enum class CombineSkillPlayPhase { Waiting = 0, Casting = 1, End = 2 };

/// One run of such a script. Its cards leave the fight for it; at the end the caster leads again.
class CombineSkillCastInstance : public Object {
 public:
  CombineSkillCastInstance(const Ptr<CombineSkill>& skill, const List<CardActor*>& cards);

  /// Every rendered frame.
  void Update();
  bool IsEnd() const { return m_hasLeft; }
  /// Ends the plays that run, and then the skill.
  void ForceLeave();

  /// None for a role that does not take part.
  SceneActor* GetActor(uint32_t role) const;
  SceneActor* GetCastActor() const { return GetActor(m_skill->m_casterID); }
  /// The one beside whom the next comes in.
  SceneActor* GetCurActor() const { return GetActor(m_curActorID); }
  void SetCurActor(uint32_t role);
  List<SceneActor*> GetActorList() const;
  /// The caster was the hero.
  bool m_isMainPlayer() const { return m_isOfHero; }
  float m_castedTime() const;
  /// A play goes by its place in the skill's list.
  CombineSkillPlayPhase GetSkillPlayPhase(int play) const { return m_phases[play]; }
  void SetSkillPlayPhase(int play, CombineSkillPlayPhase phase) { m_phases[play] = phase; }

 private:
  void Enter();
  void CastSkill();
  void EndPlay(int index);
  void HandBack(SceneActor& actor) const;

  const Ptr<CombineSkill> m_skill;
  const VInt m_castStartTime;
  OrderedMap<uint32_t, LifePtr<SceneActor>> m_actorsDic;
  List<CombineSkillPlayPhase> m_phases;
  uint32_t m_curActorID;
  bool m_isOfHero = false, m_isFirst = true, m_hasLeft = false;
};

}  // namespace brelm
