/*
 * Turns the bullet entries of a skill into flying summon items. InitByCombo queues a timed copy of
 * each entry for each repetition, and Execute later shoots that copy, or the members of its group,
 * through a BulletShot. A shot looks up the row, asks the manager whether there is room, creates
 * the items and starts to load their models. An item exists before its model does, so the
 * callbacks of the load must cope with an item that has gone meanwhile.
 */
#include "combat/summons/bullets/FlyBulletHandle.h"

#include "actors/creation/CreateActorParam.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/summons/SummonItemManager.h"
#include "combat/summons/bullets/Bullet.h"
#include "combat/summons/bullets/FailLoadBulletMgr.h"
#include "combat/summons/bullets/FlyBullet.h"
#include "combat/summons/bullets/FlyBulletAI.h"
#include "core/settings/LayerConstants.h"
#include "core/text/TextData.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/Ask.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "schema/tables/bullets.h"
#include "schema/tables/weapons.h"
#include "tables/TableLoader.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

/// What a bullet does to the shooter's bullets of its target tag: one begins in the place of each.
struct BulletExchange {
  // Rule 1 keeps the old direction and ends the old bullet, 2 only keeps the direction, 3 only
  // ends the old one. Any other number does neither: the new bullet just begins at the old one's
  // place.
  int rule;
  bool KeepsDirection() const { return rule == 1 || rule == 2; }
  bool EndsTheOld() const { return rule == 1 || rule == 3; }
};

/// A hero's bullets look after its suit, or else after its weapon's quality.
std::string bulletVariantOf(SceneActor& shooter) {
  const SharedLogic::ForTheView onlySeen;
  const auto* card = dynamic_cast<const CardActor*>(&shooter);
  if (!card) return {};
  if (const auto param = as<CreateCardParam>(card->GetCreateActorParamData())) {
    const Ptr<Object> suit =
        CSCallLua::Ask<CLuaDelegates::i_o>("GuanfuSys", "GetVudoRemakeSuitFxStr", nullptr, param->m_suitID);
    // An empty text counts as no suit, so that the weapon's quality decides below.
    if (const auto text = as<Boxed<std::string>>(suit); text && !text->value.empty()) return text->value;
  }
  const auto weapon = TableLoader::Instance()->GetEntry<ResWeaponbasicList>(card->WaponBasicID());
  return weapon ? concat(weapon->quality) : std::string();
}

void InitBullet(const Ptr<InstanceObject>& instance, SummonItem& item) {
  const SceneActor* shooter = item.SummonActor();
  const Ptr<SceneObject> model = instance->m_GameObject;
  // Without a shooter or a model there is nothing to show, so the instance goes back before the
  // item learns of it.
  if (!shooter || !model) return instance->Recycle();
  if (const Ptr<ActorEffectController> effect = model->component<ActorEffectController>()) effect->SetDestroyTime(-1);
  item.SetInstanceObject(instance);
  // A model that arrives while its shooter is hidden must not show up alone.
  BrelmTools::SetLayer(model, shooter->IsForceHide() ? LayerConstants::HideActor() : LayerConstants::SkillCaster(),
                       true);
  model->transform()->setParent(nullptr);
}

// The item is null when it ended before its model arrived. Nobody would recycle the model later,
// so it goes back here.
void InstanceBullet(const Ptr<InstanceObject>& instance, SummonItem* item) {
  item ? InitBullet(instance, *item) : instance->Recycle();
}

/// The bullet flies and hits unseen.
void InstanceBulletFail(const std::string& path, SummonItem* item) {
  Log::error("Fly Bullet Instance Fail  :   " + path);
  LockStep::Log("Fly Bullet Instance Fail ", path);
  if (item) InitBullet(make<FailBulletInstanceObject>(), *item);
}

/// The bullets of one entry of the timeline.
struct BulletShot {
  /// False when the bullet has no row.
  bool Shoot(const Bullet& bullet) const {
    const auto row = TableLoader::Instance()->GetEntry<ResBulletEffectList>(bullet.m_id);
    if (!row) {
      Log::error(concat("Bullet ", bullet.m_id, " of skill ", bullet.m_skillID, " is not shot: it has no row"));
      // False makes Execute give up the rest of the group.
      return false;
    }
    SummonItemManager& manager = *SummonItemManager::Instance();
    // A refused bullet still counts as shot, so the other members of its group get their turn.
    if (!manager.CheckCanAddBullet(*row, &shooter)) return true;
    const auto* tagged =
        row->exchangeTag != 0 ? manager.GetAllBulletByTag(shooter.m_SerialID, row->targetTag) : nullptr;
    // An exchange makes one bullet for each old one, so an empty list shoots nothing, while null
    // leads to an ordinary shot.
    if (tagged) {
      ExchangeBulletByTag(bullet, *tagged, {row->exchangeTag});
    } else {
      CreateSummonItem(bullet, VInt3::zero, VInt3::zero);
    }
    return true;
  }

  void ExchangeBulletByTag(const Bullet& bullet, SummonItemManager::Items olds, BulletExchange exchange) const {
    // Counting down from the number at the start leaves out bullets that are appended meanwhile,
    // and the removal of the current one does not shift those still to come.
    for (int i = olds.count() - 1; i >= 0; --i) {
      const SummonAI& old = *olds[i]->m_ai;
      CreateSummonItem(bullet, old.m_logicPos, exchange.KeepsDirection() ? old.GetForward() : VInt3::zero);
      // The old bullet ends last, because its AI supplies the place and the direction of the new
      // one.
      if (exchange.EndsTheOld()) olds[i]->BaseLiefEnd(true);
    }
  }

  // The callers pass zero vectors when there is no exchange, or when the old direction is not
  // kept.
  void CreateSummonItem(const Bullet& bullet, const VInt3& exchangePos, const VInt3& exchangeForward) const {
    SummonConfig config;
    config.m_actor = &shooter;
    config.m_skillNumber = bullet.m_skillNumber;
    // InitByCombo writes the level and the sequence on the queued entry, not on the members of its
    // group, so both are read from the entry.
    config.m_skillLevel = entry.m_skillLevel;
    config.m_skillID = bullet.m_skillID;
    config.m_effectIndex = config.m_fxIndex = bullet.m_fxIndex;
    // Repetitions live equally long, as InitByCombo moves both ends alike: 0.2 to 1.2 moved by 0.6
    // is 0.8 to 1.8, still 1.0.
    config.m_lefeTime = bullet.m_time.y - bullet.m_time.x;
    config.m_groupID = groupID;
    config.m_groupMutex = bullet.m_mutex;
    config.m_groupTargetMutex = bullet.m_groupTargetMutex;
    config.m_bulletID = bullet.m_id;
    config.m_skillSeq = entry.m_skillSeq;
    config.m_exchangePos = exchangePos;
    config.m_exchangeForward = exchangeForward;
    const Ptr<SummonItem> item = SummonItemManager::Instance()->AddSummonControll(SummonAIType::FlyBullet, config);
    if (!item) return;
    make<FlyBulletCollider>()->Init(*item);
    // The variant goes in as an argument of the effect's name, so one bullet can lead to different
    // models. It is empty for shooters that are not cards.
    LoadModel(*item, TextData::GetText(bullet.m_flyFx, {variant}));
  }

  void LoadModel(SummonItem& item, const std::string& name) const {
    // The load can outlast the item, so the callbacks hold this pointer instead of the reference.
    const LifePtr<SummonItem> life = &item;
    const auto arrived = [life](const Ptr<InstanceObject>& model, const Ptr<Object>&) { InstanceBullet(model, life); };
    const auto failed = [life](const std::string& path, const Ptr<Object>&) { InstanceBulletFail(path, life); };
    item.SetResLoaderId(ResourceMgr::CreateInstanceAsyncInQualtiySet(
        &shooter, QualityType::ParticleQuality, concat(ResourcePathConst::SKILL_ITEM_PATH, name), arrived, nullptr,
        RessStorgeType::RST_Never, failed));
  }

  SceneActor& shooter;
  const Bullet& entry;
  int groupID;
  std::string variant;
};

}  // namespace

void FlyBulletHandle::InitByCombo(CSkill& combo, int skillSeq, ActorFightLogicComponent& componenet) {
  const VInt now = ActorClock::Now();
  for (const Ptr<Bullet>& prototype : combo.m_flyBulletList) {
    const VInt interval = FromThousandths(prototype->m_interval);
    // A repeat count of 0 or less still shoots once. With an interval of 250 thousandths, the
    // third copy has its times moved by 0.5.
    for (int i = 0; i < std::max(prototype->m_repeatTimes, 1); ++i) {
      // Times, skill and sequence are written into the shot, so each repetition needs a copy and
      // the prototype stays unchanged for the next use of the skill.
      const Ptr<Bullet> shot = prototype->Clone();
      shot->m_time.x += interval * i;
      shot->m_time.y += interval * i;
      shot->m_SkillStartPlayTime = i == 0 ? now : now + interval;
      shot->m_skillSeq = skillSeq;
      shot->m_skillID = combo.m_id;
      shot->m_skillLevel = combo.m_level;
      shot->m_type = EffectType::FlyBulletEffect;
      componenet.QueueEffect(shot);
    }
  }
}

void FlyBulletHandle::Execute(ActorFightLogicComponent& componenet, BaseEffectInfo& effecInfo) {
  const auto& entry = static_cast<const Bullet&>(effecInfo);
  SceneActor& shooter = *componenet.GetOwner();
  // Taken once before the first shot, so that all members carry the same number. 0 stands for no
  // group.
  const int groupID = entry.m_isGroup ? SummonItemManager::Instance()->GroupID() + 1 : 0;
  const BulletShot shot{shooter, entry, groupID, bulletVariantOf(shooter)};
  if (!entry.m_isGroup && shooter.CanExecuteLogic()) shot.Shoot(entry);
  // The entry of a group is not shot itself, only its members are.
  for (const Ptr<Bullet>& member : entry.m_groupBullets) {
    if (!shot.Shoot(*member)) break;
  }
}

}  // namespace brelm
