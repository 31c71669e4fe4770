#include "combat/buffs/effects/BuffDisplay.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/effects/GhostType.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/CBuffEffect.h"
#include "combat/buffs/CBuffFx.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/BuffScreen.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/Thousandths.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/text/TextData.h"
#include "core/time/ActorClock.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/buffs.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/effects/small/RepeateConstructor.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

constexpr int kDefaultBuffSoundText = 1001101;
/// An effect with this sign is shown only where the hero is carrier or source.
constexpr int kFxSignHeroOnly = 3;
/// A place on the screen.
constexpr char kTint[] = "tint";

/// The row's `matEffect`.
enum class ModelEffect { WeaponGlow = 1, BodyGlow = 2, Trail = 3, Fury = 4, Frost = 5, Material = 6, Ghost = 7 };

/// What stays for ever does so still.
void prolong(ActorEffectController& effect, VInt time) {
  if (effect.destroyTime() >= VInt::zero) effect.SetDestroyTime(time < VInt::zero ? VInt::negativeOne : time);
}

void showOnEffectLayer(const Ptr<SceneObject>& object) {
  BrelmTools::SetLayerRecursive(object->transform(), LayerConstants::Fx());
  object->setActive(true);
}

void highlight(SceneActor& actor, int part, int type, int priority, float time, int buffId) {
  HighLightEvent light;
  light.m_target = part;
  light.m_type = type;
  light.m_priority = priority;
  light.m_time = time;
  light.m_causeBuffId = buffId;
  if (buffId != 0) light.m_causeType = HighLightEvent::HighLightEventCauseType::Buff;
  actor.HandleHightLightEvent(light);
}

void showMaterial(SceneActor& actor, const ResBuffEffect& row, float time, int buffId) {
  CustomMaterialEvent material;
  material.m_time = time;
  material.m_color = CBuffEffect::MaterialColorOf(row);
  material.m_scale = row.matscale;
  material.m_power = row.matpower;
  material.m_priority = row.matlevel;
  material.m_causeBuffId = buffId;
  actor.OnCustomMaterialEvent(material);
}

}  // namespace

BuffDisplay::BuffDisplay(BaseBuff& effect, const ResBuff& buff)
    : m_effect(effect),
      m_fx(BuffDataMgr::Instance()->GetBuffFxData(buff)),
      m_soundEffect(buff.buffsound.empty() ? TextData::GetText(kDefaultBuffSoundText) : buff.buffsound[0]),
      m_areaCenterType(FromThousandths(buff.areacenterType).scalar()) {}

void BuffDisplay::Reset() {
  m_isInitBuffFx = false;
  m_tint = Tint::Waiting;
}

bool BuffDisplay::IsSkipped() const {
  return !m_effect.m_targetCreature ||
         (LockStepNetMsgLogic::IsInStartingPhase() && m_effect.OwnBuff().m_buffRealLastTime() > VInt::zero);
}

void BuffDisplay::ResumeEffect() {
  // What has not begun, or is over, has nobody to switch it off.
  if (m_effect.m_executedStackCount == 0) return;
  if (m_effect.m_isShowFx) ShowFX();
  ShowLooks();
}

void BuffDisplay::UpdateBuffEffectState() {
  if (m_isInitBuffFx || !m_effect.m_targetCreature) return;
  ShowFX();
  if (!m_soundEffect.empty() && !LockStepNetMsgLogic::IsInStartingPhase())
    BattleSoundCtrlSys::Instance()->Play(m_soundEffect, m_effect.m_targetCreature->GetPosition(), 1, nullptr, 0);
}

// ---- The screen and the model

void BuffDisplay::ShowLooks() {
  ShowOnScreen();
  ShowOnModel();
}

void BuffDisplay::EndLooks() {
  BuffScreen::Shared().EndAll(m_effect);
  if (m_effect.Row().matEffect == 0) return;
  SwitchModelLook(false);
  if (m_effect.m_component()) m_effect.m_component()->ShowLooks();
}

void BuffDisplay::ShowOnScreen() const {
  if (IsSkipped()) return;
  for (const CBuffUIFx& fx : m_fx->m_buffUIFxList) {
    if (fx.m_pos < 0 || fx.m_pos >= std::ssize(CBuffUIFx::ms_posToEventMap)) continue;
    const auto show = [event = CBuffUIFx::ms_posToEventMap[fx.m_pos], name = fx.m_fxName](bool isOn) {
      EventSys::AddEventNow(event, box(name), box(isOn));
    };
    // Each has a place of its own.
    BuffScreen::Shared().Show(m_effect, {concat("effect ", fx.m_pos, fx.m_fxName), fx.m_fxName,
                                         fx.m_filter == CBuffUISourceFilterType::HeroOnly, show});
  }
}

void BuffDisplay::ShowOnModel() {
  if (m_effect.Row().matEffect != 0) SwitchModelLook(true);
}

void BuffDisplay::SwitchModelLook(bool isOn) {
  constexpr int kGlow = 1, kFuryGlow = 2;
  if (IsSkipped()) return;
  SceneActor& actor = *m_effect.m_targetCreature;
  const float time = m_effect.m_duration.scalar();
  const int id = m_effect.m_id();
  const auto remove = [&](int part) {
    actor.HandleRemoveHighLightEvent(static_cast<int>(RemoveHighLightEvent::RemoveHighLightCauseType::Buff), part, id);
  };
  const auto glow = [&](int part, int type, int priority) {
    isOn ? highlight(actor, part, type, priority, time, id) : remove(part);
  };

  switch (ModelEffect{m_effect.Row().matEffect}) {
    case ModelEffect::WeaponGlow:
      return glow(HighLightEvent::Weapon, kGlow, 2);
    case ModelEffect::BodyGlow:
      return glow(HighLightEvent::Body, kGlow, 300);
    case ModelEffect::Fury:
      return glow(HighLightEvent::Body, kFuryGlow, 1);
    case ModelEffect::Trail:
      m_trailCount += isOn;
      for (int i = isOn ? 1 : std::exchange(m_trailCount, 0); i > 0; --i)
        actor.HandleShowGhost(isOn, static_cast<int>(GhostType::SPEED_BUFF), time, 10);
      return;
    case ModelEffect::Material:
      return isOn ? showMaterial(actor, m_effect.Row(), time, id) : remove(HighLightEvent::Body);
    case ModelEffect::Ghost:
      return actor.SetGhostLightEffect(isOn);
    case ModelEffect::Frost:
      return actor.SetFrozenEffect(isOn);
  }
}

void BuffDisplay::UpdateTint() {
  const ResBuffEffect& row = m_effect.Row();
  if (row.lightColor.empty() || m_tint == Tint::Over) return;
  if (m_tint == Tint::Waiting && m_effect.m_isDelayEnd) {
    m_tint = Tint::On;
    const auto show = [colour = row.lightColor.str()](bool isOn) {
      EventSys::AddEventNow(EEventType::UI_Msg_PlayDebuffFx, box(isOn), box(colour));
    };
    BuffScreen::Shared().Show(m_effect, {kTint, row.lightColor.str(), /*isOnlyHeros=*/true, show});
  }
  if (row.lightTime > 0 &&
      ActorClock::Now() - m_effect.m_startTime >= FromThousandths(row.lightTime) + m_effect.m_delayTime)
    EndTint();
}

void BuffDisplay::EndTint() {
  m_tint = Tint::Over;
  BuffScreen::Shared().End(m_effect, kTint);
}

// ---- Effects on actors

void BuffDisplay::ShowFX() {
  const SharedLogic::ForTheView onlySeen;
  if (IsSkipped() || !m_effect.m_targetCreature->m_isInView()) return;
  std::optional<int> draw;
  const VInt age = ActorClock::Now() - m_effect.m_startTime - m_effect.m_delayTime;
  for (const CBuffFx& fx : m_fx->m_buffFxList) {
    // The model may have come when it was over.
    if (fx.LifeTime() >= VInt::zero && age > fx.LifeTime()) continue;
    if (fx.m_limitShape > 0 && !draw) draw = Random::range(0, 1000);
    if (fx.m_limitShape > 0 && fx.m_limitShape >= Fighter::ShapeOf(m_effect.m_targetCreature) && fx.m_limitRate < *draw)
      continue;
    if (fx.m_target == CBuffFx::Target::Carrier) ShowFxItem(fx);
    if (fx.m_target == CBuffFx::Target::LineToSource || fx.m_target == CBuffFx::Target::LineFromSource)
      ShowConnectFxItem(fx);
    m_isInitBuffFx = true;
  }
  SetStartTime(m_effect.m_startTime);
}

BuffDisplay::Anchor BuffDisplay::GetFxDisplayParam(BuffDisplayPos position, const std::string& boneName,
                                                   const SceneActor* actor) const {
  using enum BuffDisplayPos;
  if (!actor || !actor->viewComponent || position < BDP_Head || position > BDP_PlayerStartPos) return {};
  const ActorMainModelComponent& model = *actor->viewComponent->m_mainModelComponent;
  Anchor anchor{model.GetTrans(""), {0, 0, m_areaCenterType}};
  if (position == BDP_Head) anchor.offset.y = model.height.scalar();
  if (position == BDP_Body) anchor.offset.y = model.height.scalar() / 2;
  if (position == BDP_Bonus || (position == BDP_PlayerStartPos && model.GetTrans(boneName)))
    anchor.node = model.GetTrans(boneName);
  return anchor;
}

void BuffDisplay::ShowFxItem(const CBuffFx& fx) {
  const Anchor anchor = GetFxDisplayParam(fx.m_pos, fx.m_boneName, m_effect.m_targetCreature);
  if (!anchor.node || CheckHasAddFx(*anchor.node, fx)) return;
  CreateFx(fx, [this, anchor, fx](const Ptr<InstanceObject>& instance) {
    if (!anchor.node) return ResourceMgr::DestroyInstance(instance);
    const Ptr<Transform> place = instance->m_GameObject->transform();
    place->setParent(anchor.node);
    place->setLocalPosition(anchor.offset);
    place->setLocalRotation({});
    instance->m_GameObject->setName(fx.m_fxName);
    if (fx.m_pos == BuffDisplayPos::BDP_PlayerStartPos) {
      place->setParent(nullptr);
      place->setPosition(anchor.node->position());
    }
    Control(instance, fx.LifeTime(), false);
  });
}

bool BuffDisplay::CheckHasAddFx(const Transform& parent, const CBuffFx& fx) {
  for (int i = parent.childCount() - 1; i >= 0; --i) {
    const Ptr<SceneObject> child = parent.child(i)->object();
    const Ptr<ActorEffectController> shown =
        child->name() == fx.m_fxName ? child->component<ActorEffectController>() : nullptr;
    if (!shown) continue;
    const bool isInUse = shown->destroyTime() != VInt::zero;
    prolong(*shown, fx.LifeTime());
    if (m_effectList.contains(shown)) return true;
    if (isInUse) ++shown->m_buffReUseNum;
    AddActorEffect(shown);
    return true;
  }
  return false;
}

void BuffDisplay::ShowConnectFxItem(const CBuffFx& fx) {
  const std::vector<std::string> bones = splitText(fx.m_boneName, ",");
  Anchor from = GetFxDisplayParam(fx.m_pos, bones.empty() ? "" : bones[0], m_effect.m_sourceActor);
  Anchor to = GetFxDisplayParam(fx.m_pos, bones.size() > 1 ? bones[1] : fx.m_boneName, m_effect.m_targetCreature);
  if (fx.m_target == CBuffFx::Target::LineToSource) std::swap(from, to);
  if (!from.node || !to.node || CheckHasAddConnectFx(from, to, fx.LifeTime())) return;

  CreateFx(fx, [this, from, to, time = fx.LifeTime()](const Ptr<InstanceObject>& instance) {
    if (m_effect.IsEnd || !from.node || !to.node) return ResourceMgr::DestroyInstance(instance);
    const Ptr<RepeateConstructor> line = BrelmTools::GetOrAddComponent<RepeateConstructor>(instance->m_GameObject);
    const Ptr<ActorEffectController> shown = Control(instance, time, true);
    line->Init(from.node, to.node, from.offset, to.offset);
    shown->DisbaleCallBack += [line](ActorEffectController*) {
      if (line) line->Release();
    };
  });
}

bool BuffDisplay::CheckHasAddConnectFx(const Anchor& from, const Anchor& to, VInt time) const {
  for (const Ptr<ActorEffectController>& shown : walk(m_effectList)) {
    const Ptr<RepeateConstructor> line = shown ? shown->object()->component<RepeateConstructor>() : nullptr;
    if (!line || line->m_from != from.node || line->m_to != to.node) continue;
    prolong(*shown, time);
    return true;
  }
  return false;
}

void BuffDisplay::CreateFx(const CBuffFx& fx, const Arrival& arrive) {
  SceneActor* viewer = Fighter::IsHero(m_effect.m_sourceActor) ? m_effect.m_sourceActor : m_effect.m_targetCreature;
  if (fx.m_fxsign == kFxSignHeroOnly && !Fighter::IsHero(viewer)) return;
  // The buff may have ended, and even serve another actor, when the instance comes.
  const auto onLoaded = [buff = Ptr<Buff>(&m_effect.OwnBuff()), seq = m_effect.m_buffSeq(), arrive](
                            const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!instance || !instance->m_GameObject) return;
    const bool isWanted = buff->m_buffSeq() == seq && buff->m_targetActor && !buff->m_isEnd();
    isWanted ? arrive(instance) : ResourceMgr::DestroyInstance(instance);
  };
  ResourceMgr::CreateInstanceAsyncInQualtiySet(
      viewer, QualityType::ParticleQuality,
      ResourceMgr::GetRessTypePathWithoutSuffix(RessType::RT_SkillItem, fx.m_fxName), onLoaded);
}

Ptr<ActorEffectController> BuffDisplay::Control(const Ptr<InstanceObject>& instance, VInt time, bool eraseAfterDie) {
  showOnEffectLayer(instance->m_GameObject);
  const Ptr<ActorEffectController> shown = BrelmTools::GetOrAddComponent<ActorEffectController>(instance->m_GameObject);
  shown->Init({.owner = m_effect.m_component(),
               .instance = instance,
               .destroyTime = time,
               .behit = true,
               .eraseAfterDie = eraseAfterDie});
  shown->m_buffReUseNum = 0;
  AddActorEffect(shown);
  return shown;
}

void BuffDisplay::AddActorEffect(const Ptr<ActorEffectController>& effect) {
  effect->RefreshBakedJoint(true);
  m_effectList.add(effect);
  effect->DisbaleCallBack += weakly(this, &BuffDisplay::RemoveActorEffect);
}

void BuffDisplay::RemoveActorEffect(ActorEffectController* effect) {
  effect->RefreshBakedJoint(false);
  m_effectList.remove(effect);
}

void BuffDisplay::SetStartTime(VInt time) const {
  for (const Ptr<ActorEffectController>& shown : m_effectList) {
    if (shown) shown->m_startTime = time;
  }
}

void BuffDisplay::HandelEndEffect() {
  m_isInitBuffFx = false;
  for (const Ptr<ActorEffectController>& shown : std::exchange(m_effectList, {})) {
    if (shown && shown->destroyTime() < VInt::zero && --shown->m_buffReUseNum < 0) shown->SetDestroyTime(VInt::zero);
  }
}

}  // namespace brelm
