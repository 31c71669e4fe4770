#include "client/autoplay/Witness.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/data/CreatureData.h"
#include "actors/states/ActorStateType.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonItem.h"
#include "combat/summons/SummonItemManager.h"
#include "core/systems/SystemManager.h"
#include "core/time/LockStep.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepManager.h"
#include "schema/enums/CreatureAttributeType.h"
#include "standin/Referee.h"

namespace brelm {
namespace {

std::string rawText(const VInt3& vector) { return concat(vector.x.i, ",", vector.y.i, ",", vector.z.i); }

List<SceneActor*> actorsByUniqueID() {
  List<SceneActor*> actors;
  for (const auto& [serialID, actor] : GameActorMgr::Instance()->GetSceneActorAllPlayer()) {
    if (auto* fighter = dynamic_cast<SceneActor*>(actor); fighter && fighter->GetCreatureData()) actors.add(fighter);
  }
  std::ranges::stable_sort(actors, std::less(), &SceneActor::m_uniqueID);
  return actors;
}

/// Whatever buffs, triggers and tasks do shows here before it moves anybody.
std::string describeData(const CreatureData& data) {
  using enum CreatureAttributeType;
  constexpr std::pair<const char*, CreatureAttributeType> kShown[] = {
      {"attack", PhysicalAttack}, {"defence", Defense}, {"speed", MoveSpeed}, {"guard", BlockValue}, {"rage", CurrentPeerless}};
  std::string text;
  for (const auto& [name, type] : kShown) text += concat(" ", name, " ", data.GetTotal(type).i);
  return text;
}

std::string describeBuffs(const SceneActor& actor) {
  if (!actor.buffComponent) return "";
  std::string text = " buffs";
  for (const Ptr<Buff>& buff : actor.buffComponent->BuffList())
    text += concat(" ", buff->m_id, "x", buff->m_buffStackCount());
  return text;
}

}  // namespace

Witness::Witness(const std::string& address, int64_t rid) : m_line(Endpoint(address, standin::Referee::kPort)) {
  m_line.Write(concat("is ", rid));
}

void Witness::Begin() {
  m_isInBattle = true;
  m_spoils = false;
  m_caught.clear();
  m_shownFrames = m_openFrame = m_toldFrame = m_firstSpoiledFrame = 0;
  SystemManager::Instance()->RegisterUpdateLogicEnd(bind(this, &Witness::Look));
}

void Witness::End() {
  m_isInBattle = false;
  SystemManager::Instance()->UnRegisterUpdateLogicEnd(bind(this, &Witness::Look));
}

// ---- The line

void Witness::Listen(std::chrono::milliseconds patience) {
  constexpr std::string_view kOpen = "open ", kSay = "say ";
  for (; const auto text = m_line.Read(patience); patience = {}) {
    if (text->starts_with(kOpen)) parseNumber(text->substr(kOpen.size()), m_openFrame);
    if (text->starts_with(kSay)) m_heard.insert(text->substr(kSay.size()));
  }
}

bool Witness::HasHeard(const std::string& words, bool waits) {
  Listen(std::chrono::milliseconds(waits && !m_heard.contains(words) ? 100 : 0));
  if (m_heard.contains(words)) return true;
  if (!m_line.IsOpen()) throw IoError("the first client has gone");
  return false;
}

bool Witness::Pace(int framesPerSecond) {
  if (!m_isInBattle || !LockStep::IsOn() || LockStep::ServerFrame() == 0) return false;
  const double step = double{standin::Referee::kFramesPerSecond} / framesPerSecond;
  m_shownFrames = std::min<double>(m_shownFrames + step, m_openFrame);
  const int followed = std::min(static_cast<int>(m_shownFrames), LockStep::ServerFrame());
  if (std::exchange(m_toldFrame, followed) != followed) m_line.Write(concat("at ", followed));
  Listen(std::chrono::milliseconds(m_shownFrames < m_openFrame ? 0 : 1000 / framesPerSecond));
  return true;
}

// ---- What it sees

void Witness::Look() {
  const int frame = LockStep::ServerFrame();
  if (m_spoils && frame % LockStepManager::FRAMES_PER_HASH == 0) SpoilFrame(frame);
  m_line.Write(concat("saw ", frame, " hash ", GameActorMgr::Instance()->GetFrameHashCode(), ";generator ",
                      RandomMgr::Instance()->GetRandomSeed(), ";", DescribeActors(), DescribeSummons()));
}

void Witness::SpoilFrame(int frame) {
  for (const SceneActor* actor : actorsByUniqueID()) {
    if (!actor->IsInSight() || actor->CurrentHP() <= VInt(2)) continue;
    actor->GetCreatureData()->SetCurrentHPVint(actor->CurrentHP() - VInt::One);
    if (m_firstSpoiledFrame == 0) m_firstSpoiledFrame = frame;
    return;
  }
}

void Witness::Notice(const char* what, bool hasHappened) {
  if (hasHappened) m_seen.insert(what);
}

std::string Witness::DescribeActors() {
  using State = ActorStateType;
  std::string text;
  for (const SceneActor* actor : actorsByUniqueID()) {
    const bool isCard = actor->GetSceneActorType() == ActorType::Player;
    // A player's own card sets out ahead of the server; where it is, it learns from there like all others.
    const int state = isCard && actor->StateType == State::Move ? State::Idle : actor->StateType;
    text += concat("actor ", actor->m_uniqueID, " at ", rawText(actor->GetLogicPosition()), " facing ",
                   rawText(actor->GetLogicForward()), " state ", state, " health ", actor->CurrentHP().i);
    text += concat(describeData(*actor->GetCreatureData()), describeBuffs(*actor), ";");

    Notice("move", isCard && actor->StateType == State::Move);
    Notice("skill", isCard && state == State::Skill);
    Notice("guard", isCard && state == State::Block);
    Notice("wound", state == State::Damage);
    Notice("buff", actor->buffComponent && !actor->buffComponent->BuffList().empty());
    const bool wasCaught = m_caught.erase(actor->m_uniqueID) > 0;
    if (DamageState::IsCaught(actor)) m_caught.insert(actor->m_uniqueID), text += "and is held;";
    Notice("grab", wasCaught);
    // One who is merely let go of drops; only the blow that releases him fells him.
    Notice("throw", wasCaught && state == State::Damage && DamageState::Of(actor)->IsBeatenDown());
  }
  return text;
}

std::string Witness::DescribeSummons() {
  std::string text;
  for (const auto& item : SummonItemManager::Instance()->AllSummons()) {
    if (!item->IsAlive()) continue;
    text += concat("summon at ", rawText(item->m_ai->m_logicPos), ";");
    Notice("bullet", item->m_type() == SummonAIType::FlyBullet);
    Notice("ball", item->m_type() == SummonAIType::TaveshQiu);
  }
  return text;
}

}  // namespace brelm
