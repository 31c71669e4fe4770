#pragma once
#include "resources/preload/PreloadResourceCollector.h"

namespace brelm_resource {
struct ResMonster;
struct ResMonsterModelResources;
struct ResSkillDisplay;
}  // namespace brelm_resource

namespace brelm {

/// Names all that a monster or a card will need: model, weapon, skills, armour, sounds and buffs.
class MonsterPreload {
 public:
  /// What it is on the map for.
  struct Use {
    bool isMyPlayer = false, collectFightRes = true;
    /// Instances of each template; with 0 the templates alone.
    int num = 1;
    bool isPlayerModel = false, needBubbleVoice = false;
    /// Others will see the player's effects too, at low quality.
    bool needLowFx = false;
    /// It only joins another card's skill.
    bool isCombineSkillCard = false;
  };

  MonsterPreload(PreloadResourceCollector& collector, const Use& use) : m_collector(collector), m_use(use) {}

  /// The level chooses its armour; 0 for none.
  void CollectMonster(int monsterID, int level = 0) const;
  void CollectSkillById(int skillId) const;

  /// Paths of effects whose particles are to move with a rider. The list in Json/Resources/riderEffects.json, if any.
  static OrderedSet<std::string>& m_filterSkillFxList1() { return processState<Settings>().followingEffects; }

 private:
  struct Settings {
    Settings();
    OrderedSet<std::string> followingEffects;
  };
  using Monster = brelm_resource::ResMonster;
  using Model = brelm_resource::ResMonsterModelResources;

  void CollectModel(const Monster& monster, const Model& model) const;
  void CollectWeapon(int weaponID, bool isMerged) const;
  void CollectFight(const Monster& monster, const Model& model, int level) const;
  void CollectArmourEffect(int effectID) const;
  void CollectSounds(int soundsID) const;
  void CollectBubbleVoices(int weaponID, const Model& model) const;
  void CollectClash() const;
  void CollectBuff(int buffID, int num = 1) const;

  void CollectSkills(int weaponID, bool isCard) const;
  void CollectSkillEffects(const brelm_resource::ResSkillDisplay& skill) const;
  void CollectBullet(int bulletID) const;
  void CollectEffect(const std::string& name) const;
  void CollectDamage(int damageID) const;

  PreloadResourceCollector& m_collector;
  Use m_use;
};

}  // namespace brelm
