/*
 * Turns damage requests into labels over actors and takes them away again. AddDamagePopup puts a
 * request in the waiting queue; Update ends old pop-ups, makes room and moves requests to the
 * showing queue, each with a label from a pool kept by side and kind. Labels that are done are
 * parked off screen for reuse, and Cleanup destroys them. Until InitData has succeeded, both
 * requests and updates are ignored.
 */
#include "ui/hud/DamagePopupMgr.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "actors/data/CreatureData.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/text/TextData.h"
#include "core/time/GameTime.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiPanel.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "ui/BaseUITools.h"
#include "ui/BrelmUITools.h"
#include "ui/hud/HudEvents.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

constexpr float kPopupSeconds = 1, kLongestPopupWait = 0.5f, kYoungPopupSeconds = 0.5f, kNoPopupLimit = -1;
constexpr Vector3 OutScreenPos(10001, 0, 0);
/// The player's setting that switches them off.
constexpr int kNoTipsWanted = 2;
constexpr int kOverNpc = 1, kOverHero = 2;
constexpr int kExtraAttackText = 11122123, kBlockedText = 1016000;
/// By quality level.
constexpr int kPopupShapeConstants[] = {2008146, 2008145, 2008141};

// `group` names the node that instances of a kind are put under, and `label` the node inside the
// instance that shows the text. The rows are indexed by the enum's value, so they must keep its
// order. The last row shares the node of the first but has a pool of its own.
struct PopupNodeNames {
  const char *group, *label;
};
/// By DamagePopupType.
constexpr PopupNodeNames kPopupNodes[] = {
    {"normal", "Normal_label"},    {"shield", "shield_label"},   {"crit", "Crit_label"}, {"bufftip", "buff_tip_label"},
    {"add", "add_label"},          {"block", "Block_label"},     {"buff", "Buff_label"}, {"KnockOff", "KnockOff_label"},
    {"Fetter", "Fetter_labelNum"}, {"normal", "ExtraAtk_label"},
};

struct PopupNumbers {
  int UniqeResID = 1000;
};

// Waiting and showing times are both measured on this clock, so a start time taken from another
// one could not be compared.
double popupClock() { return GameTime::Shared().m_gameTime; }

DamagePopupType kindOf(const DamagePopupInfo& info) {
  using enum DamagePopupType;
  // The first row that applies wins, so the order is the rule: a critical hit with a shield damage
  // of 5 is a Shield pop-up, and a blocked one is Block whatever else is set.
  const std::pair<bool, DamagePopupType> byPrecedence[] = {
      {info.damageLabelType == extraAtk, extraAtk},
      {info.mIsBlock, Block},
      {info.m_shieldDamage >= 1, Shield},
      {info.m_isKnockOff, KnockOff},
      {info.m_prefix >= 1, Prefix},
      {info.mIsCrit, Crit},
      {!info.m_tipStr.empty(), BuffTip},
      {info.m_addBlood, Add},
      {info.m_buffer, Buff},
  };
  for (const auto& [applies, kind] : byPrecedence) {
    if (applies) return kind;
  }
  return Normal;
}

std::string textOf(const DamagePopupInfo& info, DamagePopupType kind) {
  if (kind == DamagePopupType::extraAtk) return concat(TextData::GetText(kExtraAttackText), " ", info.mDamage);
  if (kind == DamagePopupType::Block) return TextData::GetText(kBlockedText);
  if (kind == DamagePopupType::Shield) return concat("吸收", info.m_shieldDamage);
  if (kind == DamagePopupType::BuffTip) return info.m_tipStr;
  // A negative damage is shown as a gain: -12 gives "+12", and 12 gives "12". Widening before the
  // negation keeps the lowest int from overflowing.
  return info.mDamage < 0 ? concat("+", -int64_t{info.mDamage}) : concat(info.mDamage);
}

std::string prefixText(int prefix) {
  const List<int> textsByPrefix[] = {
      {11110300, 11110301}, {11110302, 11110304, 11110305, 11110307}, {11110302, 11110303}};
  std::string text;
  // Prefix 2 joins the four texts of the second row in their order. Above 3 the result is empty,
  // but the index below needs a prefix of at least 1, which the caller checks.
  if (prefix > std::ssize(textsByPrefix)) return text;
  for (const int id : textsByPrefix[prefix - 1]) text += TextData::GetText(id);
  return text;
}

/// What is missing or cannot be read is as in the template.
void colourBuffText(UiLabel& label, std::array<Color, 3> read, const List<std::string>& colours) {
  // `read` is a copy, so the colours kept in the record stay those of the template for the label's
  // next use. With two colours given, the third keeps the template's value.
  for (int i = 0; i < std::min(colours.count(), 3); ++i) Color::parse("#" + colours[i], read[i]);
  label.setGradientTop(read[0]);
  label.setGradientBottom(read[1]);
  label.setEffectColor(read[2]);
}

void restartTweens(const Ptr<Transform>& node) {
  BrelmUITools::PlayTweens(node, /*isForward=*/true, /*playOrNot=*/true, /*includeChidren=*/true);
}

}  // namespace

// ---- Setting up

void DamagePopupMgr::InitData(const Ptr<Transform>& root, const List<int>& npcPreloadCounts,
                              const List<int>& playerPreloadCounts) {
  // A repeated call starts afresh: the old labels go first, and the old subscription is removed so
  // that a request is not heard twice.
  Cleanup();
  EventSys::RemoveHander(this);
  Hear(EEventType::UI_Msg_UpdateDamagePopup, this,
       [this](EventArg actor, EventArg info) { AddDamagePopup(argAs<SceneActor>(actor), as<DamagePopupInfo>(info)); });
  // The subscription already stands at this point, but m_bInited is still false on this and the
  // later early returns, so requests are discarded on arrival.
  if (!root) return;
  Ptr<Transform> node = BrelmUITools::GetTrans(root, DamagePopupRootNodeName);
  if (!node) {
    m_damagePopupNodeGB =
        ResourceMgr::GetInstantiateAsset(RessType::RT_UIItem, DamagePopupRootNodeName, RessStorgeType::RST_Never, root);
    if (!m_damagePopupNodeGB) return;
    node = m_damagePopupNodeGB->transform();
  }
  const Ptr<Transform> npc = BrelmUITools::GetTrans(node, NpcDamagePopupRootNodeName);
  const Ptr<Transform> player = BrelmUITools::GetTrans(node, PlayerDamagePopupRootNodeName);
  if (!npc || !player) return Log::error("prefab missing node!");
  for (size_t kind = 0; kind < std::size(kPopupNodes); ++kind) {
    m_npc.groups[kind].node = BrelmUITools::GetTrans(npc, kPopupNodes[kind].group);
    m_player.groups[kind].node = BrelmUITools::GetTrans(player, kPopupNodes[kind].group);
  }
  // The caps apply to each kind and only to labels made in advance: 20, or 4 on low quality.
  // TakeRecord makes more when a pool runs out.
  Preload(m_npc, npcPreloadCounts, QualitySys::isLowQuality() ? MaxPopupNumPerFrame : MaxExistPopupNum);
  Preload(m_player, playerPreloadCounts, std::numeric_limits<int>::max());
  m_bInited = true;
}

void DamagePopupMgr::Cleanup() {
  m_bInited = false;
  m_popupTaskQueue.clear();
  m_damagePopupQueue.clear();
  for (Side* side : {&m_npc, &m_player}) {
    for (DamagePopupGroup& group : side->groups) {
      // std::exchange returns the old group by value, and the loop's binding to its member keeps
      // that temporary alive until the loop ends. The group itself is empty from the start, node
      // included.
      for (const Ptr<DamagePopupRecord>& record : std::exchange(group, {}).popupList)
        ResourceMgr::DestroyInstance(record->gb);
    }
  }
  // The batches hang below a node that may belong to the window and outlive this cleanup, so they
  // are destroyed one by one.
  for (const Ptr<Transform>& batch : std::exchange(m_npcNormalBatchNodes, {})) {
    if (batch) destroy(batch->object());
  }
  if (const auto node = std::exchange(m_damagePopupNodeGB, nullptr)) ResourceMgr::DestroyInstance(node);
}

// Ends the subscription and drops both queues; destroying the labels is left to Cleanup.
void DamagePopupMgr::Release() {
  EventSys::RemoveHander(this);
  m_popupTaskQueue.clear();
  m_damagePopupQueue.clear();
}

// AddDamagePopup does not ask this, so a sender that wants the setting and the size respected has
// to call it first.
bool DamagePopupMgr::CheckDamagePopupEnable(SceneActor* actor) const {
  return CacheLuaVariable::Shared().m_tipsNoticeVal != kNoTipsWanted && actor && actor->GetCreatureData() &&
         actor->GetCreatureData()->m_shape >= PopupFilterShape;
}

void DamagePopupMgr::UpdateQualitySet(QualityLevel level) {
  // A negative level becomes a huge index in the cast and fails the bound like one that is too
  // high; the filter then keeps its value.
  if (const auto index = static_cast<size_t>(level); index < std::size(kPopupShapeConstants))
    PopupFilterShape = ConstantsData::GetIntValue(kPopupShapeConstants[index]);
}

// ---- Labels

void DamagePopupMgr::DamagePopupRecord::Free() {
  // The object stays active and is only moved away, so reuse needs no new instance. It may have
  // been destroyed in the meantime, and TakeRecord passes over such records.
  unUsed = true;
  if (gb) gb->transform()->setLocalPosition(OutScreenPos);
}

void DamagePopupMgr::Preload(Side& side, const List<int>& counts, int most) {
  for (size_t kind = 0; kind < std::min(counts.size(), side.groups.size()); ++kind) {
    const int wanted = std::min(counts.at(kind), most);
    // A failed creation ends the loop, since a missing node or prefab would fail again on the next
    // try. Kinds beyond the end of `counts` get no labels in advance.
    for (int made = 0; made < wanted && CreateRecord(side, kind);) ++made;
  }
}

Ptr<DamagePopupMgr::DamagePopupRecord> DamagePopupMgr::CreateRecord(Side& side, size_t kind) {
  DamagePopupGroup& group = side.groups[kind];
  if (!group.node) return nullptr;
  const auto record = make<DamagePopupRecord>();
  record->gb =
      ResourceMgr::GetInstantiateAsset(RessType::RT_UIItem, side.prefabName, RessStorgeType::RST_Never, group.node);
  if (!record->gb) return nullptr;
  BrelmTools::SetLayer(record->gb, LayerConstants::BrelmUI(), /*setChildren=*/true);
  restartTweens(record->gb->transform());
  record->displayTrans = BrelmUITools::GetTrans(record->gb->transform(), kPopupNodes[kind].label);
  // An instance without the label for this kind could show nothing, so it is destroyed at once and
  // never enters the pool.
  if (!record->displayTrans) {
    ResourceMgr::DestroyInstance(record->gb);
    return nullptr;
  }
  BrelmTools::SetActive(record->displayTrans, true);
  // Read while the label is new, before a request can recolour it.
  if (const auto label = record->displayTrans->object()->component<UiLabel>())
    record->colours = {label->gradientTop(), label->gradientBottom(), label->effectColor()};
  // The counter is shared by both sides, so an id is not given twice; the first is 1001.
  record->recycleId = ++processState<PopupNumbers>().UniqeResID;
  record->Free();
  group.popupList.add(record);
  return record;
}

Ptr<DamagePopupMgr::DamagePopupRecord> DamagePopupMgr::TakeRecord(Side& side, DamagePopupType kind) {
  const auto& records = side.groups[static_cast<size_t>(kind)].popupList;
  // The pool has no limit of its own: when no record is free, a new one joins it and stays until
  // Cleanup.
  const auto free = std::ranges::find_if(records, [](const auto& record) { return record->unUsed && record->gb; });
  const Ptr<DamagePopupRecord> record = free != records.end() ? *free : CreateRecord(side, static_cast<size_t>(kind));
  if (!record) return nullptr;
  record->unUsed = false;
  record->gb->transform()->setLocalPosition(Vector3::zero);
  // It was switched off if its last actor vanished under it.
  record->gb->setActive(true);
  return record;
}

Ptr<Transform> DamagePopupMgr::GetFreeNormalBatchNode() {
  // The first batch with fewer than 10 children is used, so gaps left in earlier ones are filled
  // again. If PopupBatch0 is full and there is no other, PopupBatch1 is made.
  for (const Ptr<Transform>& batch : m_npcNormalBatchNodes) {
    if (batch && batch->childCount() < NodeNumPerBatch) return batch;
  }
  const auto batch = SceneObject::create(concat("PopupBatch", m_npcNormalBatchNodes.count()), m_npc.groups[0].node);
  batch->setLayer(LayerConstants::BrelmUI());
  m_npcNormalBatchNodes.add(batch->transform());
  return batch->transform();
}

void DamagePopupMgr::AddPopupGroupPanel(const Ptr<SceneObject>& gb, int depth) {
  if (gb) gb->addComponent<UiPanel>()->depth = depth;
}

// ---- From a request to its end

void DamagePopupMgr::AddDamagePopup(SceneActor* actor, const Ptr<DamagePopupInfo>& info) {
  // The info is kept by pointer, and Show writes its results into it, so each request needs an
  // object of its own.
  if (m_bInited && actor && info && actor->attributeComponent) m_popupTaskQueue.push_back({popupClock(), actor, info});
}

void DamagePopupMgr::Update() {
  if (!m_bInited) return;
  // The order matters: MakeRoom should count only what is left after expiry, and it must free
  // places before ShowWaiting fills them.
  RemoveExpired();
  MakeRoom();
  ShowWaiting();
}

void DamagePopupMgr::RemoveExpired() {
  for (; !m_damagePopupQueue.empty(); m_damagePopupQueue.pop_front()) {
    // Both references point into the front entry, which the loop header pops only after Free. The
    // first entry that is still good ends the walk, and those behind it are not looked at in this
    // frame.
    const DamagePopupContext& oldest = m_damagePopupQueue.front();
    const Ptr<SceneObject>& label = oldest.record->gb;
    // A pop-up ends early when its label or actor is gone or SetPosition returns false. That call
    // comes last because it needs both to exist.
    if (popupClock() - oldest.startTime < kPopupSeconds && label && oldest.actor &&
        BaseUITools::SetPosition(label->transform(), oldest.actor, kNoPopupLimit, kNoPopupLimit, HeadIconType::HP))
      return;
    oldest.record->Free();
  }
}

// For each one too many two are looked at: the second goes, the first only if it has been seen for a while.
void DamagePopupMgr::MakeRoom() {
  const int shown = static_cast<int>(m_damagePopupQueue.size());
  // With 18 showing, 18 + 4 - 20 makes an excess of 2, so four entries are looked at and two to
  // four of them go. At most 16 remain, which leaves room for the four of this frame; with 16 or
  // fewer the loop does not run.
  const int excess = shown + MaxPopupNumPerFrame - MaxExistPopupNum;
  for (int step = 0; step < std::min(2 * excess, shown); ++step) {
    // A copy, because pop_front destroys the entry that may have to be put back.
    const DamagePopupContext oldest = m_damagePopupQueue.front();
    m_damagePopupQueue.pop_front();
    if (step % 2 == 0 && popupClock() - oldest.startTime < kYoungPopupSeconds) {
      m_damagePopupQueue.push_back(oldest);
    } else {
      oldest.record->Free();
    }
  }
}

void DamagePopupMgr::ShowWaiting() {
  // With 30 waiting and 16 showing, 46 / 20 + 1 gives 3, so an actor that is no player is served
  // in one frame out of three. Below 20 in all it is 1 and nobody is held back.
  const int64_t turns = (std::ssize(m_popupTaskQueue) + std::ssize(m_damagePopupQueue)) / MaxExistPopupNum + 1;
  for (int shown = 0; shown < MaxPopupNumPerFrame && !m_popupTaskQueue.empty();) {
    const DamagePopupContext request = m_popupTaskQueue.front();
    // Taken out before the tests, so a request that is too old, out of turn or without a label is
    // dropped and not tried again.
    m_popupTaskQueue.pop_front();
    const SceneActor* actor = request.actor;
    if (!actor || popupClock() - request.startTime > kLongestPopupWait) continue;
    const bool isCard = actor->GetSceneActorType() == ActorType::Player;
    if (!isCard && (Clock::frameCount() - actor->m_SerialID) % turns != 0) continue;
    // Only a pop-up that was really shown counts towards the four, so a frame can clear away many
    // dropped requests.
    shown += Show(request);
  }
}

bool DamagePopupMgr::Show(DamagePopupContext request) {
  DamagePopupInfo& info = *request.damageInfo;
  const DamagePopupType kind = kindOf(info);
  const bool isHero = request.actor->m_isHero();
  info.damageType = isHero ? kOverHero : kOverNpc;
  request.record = TakeRecord(isHero ? m_player : m_npc, kind);
  if (!request.record) return false;

  const Ptr<Transform>& node = request.record->displayTrans;
  const Ptr<UiLabel> label = node->object()->component<UiLabel>();
  if (label && info.m_buffer) colourBuffText(*label, request.record->colours, info.buffPopColor);
  if (info.m_prefix > 0)
    BrelmUITools::SetLabel(BrelmUITools::GetTrans(node, "Fetter_prefix"), prefixText(info.m_prefix));
  BrelmUITools::SetLabel(label, textOf(info, kind));
  // A pooled label may have played its tweens already, so they are started again for each use.
  restartTweens(node);

  info.mTrans = request.record->gb->transform();
  // From here the start time means the beginning of the showing and no longer of the wait. It must
  // be set before the entry is copied into the queue, because RemoveExpired reads it there.
  info.mStartTime = request.startTime = popupClock();
  info.damageLabelType = kind;
  info.resId = request.record->recycleId;
  m_damagePopupQueue.push_back(request);
  // TakeRecord has left the label at the origin of its node, so it is placed over the actor now
  // and not in a later frame.
  BaseUITools::SetPosition(info.mTrans, request.actor, info.mStartTime, kPopupSeconds, HeadIconType::HP);
  return true;
}

}  // namespace brelm
