#include "client/autoplay/Arena.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "client/Options.h"
#include "client/autoplay/Witness.h"
#include "engine/device/HostNames.h"
#include "engine/render/Camera.h"
#include "engine/scene/Request.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "sdk/account/CAccMgr.h"
#include "standin/StandIn.h"
#include "tools/LogUIMgr.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

/// As the player sees it: x metres to the right and z ahead. Zero without an enemy.
Vector3 wayToNearestEnemy() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!hero || !camera) return Vector3::zero;
  std::optional<Vector3> nearest;
  for (const SceneActor* enemy : GameActorMgr::Instance()->GetEnemys(hero)) {
    const Vector3 way = enemy->GetPosition() - hero->GetPosition();
    // Distance counts height too, though the result leaves it out. Of two enemies equally near,
    // the first stays.
    if (enemy->IsInSight() && (!nearest || way.length() < nearest->length())) nearest = way;
  }
  const Vector3 way = nearest.value_or(Vector3::zero), right = camera->transform()->right();
  // Only the camera's right is needed: ahead is right turned by a quarter in the ground plane,
  // (-right.z, right.x). With right at (0, 0, -1) and way at (5, 0, 0), x is 0 and z is 0 - 5 * -1
  // = 5, so the enemy stands straight ahead.
  return {way.x * right.x + way.z * right.z, 0, way.z * right.x - way.x * right.z};
}

void setDevice(QualityLevel quality, int framesPerLoad) {
  QualitySys::SetAllQualityLevels(quality, true);
  Request::setLeastFrames(framesPerLoad);
}

/// As a client does with whom its display has no room for.
void hideModels(bool areHidden) {
  for (const SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) {
    const Ptr<SceneObject> model = actor->m_isHero() ? nullptr : actor->gameObject();
    if (model) model->setActive(!areHidden);
  }
}

}  // namespace

Arena::Arena(const Options& options, standin::StandIn& servers) : m_options(options), m_servers(servers) {
  if (!options.join.empty()) HostNames::alias(standin::StandIn::kHost, options.join);
}

Arena::~Arena() = default;

// False until the script has called callReferee, as there is no Witness to wait with.
bool Arena::Pace(int framesPerSecond) { return m_witness && m_witness->Pace(framesPerSecond); }

void Arena::Offer(ScriptTable& arena) {
  arena.set("isFirst", m_options.join.empty());
  OfferToBoth(arena);
  if (m_options.join.empty()) OfferToFirst(arena);
}

void Arena::OfferToBoth(ScriptTable& arena) {
  using Text = const std::string&;
  arena.set("frames", m_options.battleFrames);
  arena.set("seeds", m_options.seeds);
  arena.set("setDevice", Delegate<void(QualityLevel, int)>(&setDevice));
  arena.set("hideModels", Delegate<void(bool)>(&hideModels));
  arena.set("wayToEnemy", Delegate<Vector3()>(&wayToNearestEnemy));
  arena.set("frame", Delegate<int()>(&LockStepNetMsgLogic::GetCurServerFrame));

  // The RID is taken when the script calls, so the client must have logged in by then.
  arena.set("callReferee", Delegate<void()>([this] {
              // Only internal builds exchange hashes.
              LogUIMgr::IsIntrannet() = true;
              m_witness = make<Witness>(HostNames::aliasOf(standin::StandIn::kHost), CAccMgr::Instance()->RID);
            }));
  arena.set("watch", Delegate<void(bool)>([this](bool isOn) { isOn ? m_witness->Begin() : m_witness->End(); }));
  arena.set("say", Delegate<void(Text)>([this](Text words) { m_witness->Say(words); }));
  arena.set("hasHeard",
            Delegate<bool(Text, bool)>([this](Text words, bool waits) { return m_witness->HasHeard(words, waits); }));
  arena.set("hasSeen", Delegate<bool(Text)>([this](Text what) { return m_witness->HasSeen(what); }));
  arena.set("spoil", Delegate<void()>([this] { m_witness->Spoil(); }));
  arena.set("firstSpoiledFrame", Delegate<int()>([this] { return m_witness->FirstSpoiledFrame(); }));
}

void Arena::OfferToFirst(ScriptTable& arena) {
  standin::BattleServer& battle = m_servers.Battle();
  arena.set("hireReferee", Delegate<void()>([this] { m_referee.emplace(m_servers.Battle(), m_servers.Address()); }));
  arena.set("startPartner", Delegate<void()>([this] { StartPartner(); }));
  // Tells only that the partner has ended, well or badly; awaitPartner tells which, and blocks
  // this client until then.
  arena.set("hasPartnerEnded", Delegate<bool()>([this] { return m_partner.value().HasSucceeded().has_value(); }));
  arena.set("awaitPartner", Delegate<bool()>([this] { return m_partner.value().Wait(); }));
  // A link with rid 0 counts as not logged in. With links 0, 7 and 9 and this client as 7, the
  // answer is 9.
  arena.set("partnersRole", Delegate<int64_t()>([this] {
              for (const auto& link : m_servers.Game().Links()) {
                if (link->rid != 0 && link->rid != CAccMgr::Instance()->RID) return link->rid.load();
              }
              throw InvalidOperation("the partner has not logged in");
            }));
  arena.set("setWeather",
            Delegate<void(double)>([&battle](double share) { battle.Link().SetWeather({share, share, share}); }));
  arena.set("cutLink", Delegate<void(int64_t)>([&battle](int64_t rid) { battle.CutLink(rid); }));
  arena.set("isInStep", Delegate<bool(int64_t)>([&battle](int64_t rid) {
              return battle.PresenceOf(rid) == standin::BattleServer::Presence::InStep;
            }));
  arena.set("begin", Delegate<void(const Ptr<ScriptTable>&)>([this](const auto& rules) { BeginBattle(rules); }));
  arena.set("tally", Delegate<void(const Ptr<ScriptTable>&)>([this](const auto& tally) { WriteTally(tally); }));
  arena.set("terminate", Delegate<void()>([&battle] { battle.Terminate(); }));
}

void Arena::StartPartner() {
  // The partner plays the same script with the same seed, frames and rounds. --join makes it the
  // second: its options then name an address, so it is offered no startPartner and cannot start a
  // third client.
  std::vector<std::string> arguments{"--package", m_options.package,
                                     "--autoplay", m_options.autoplay,
                                     "--seed", concat(m_options.seed),
                                     "--battle", concat(m_options.battleFrames),
                                     "--seeds", concat(m_options.seeds),
                                     "--rounds", concat(m_options.rounds),
                                     "--join", m_servers.Address(),
                                     "--log", m_options.log};
  // A folder of its own below this client's, for example play/partner for play, keeps the two from
  // writing over each other's data.
  if (!m_options.data.empty()) arguments.insert(arguments.end(), {"--data", m_options.data + "/partner"});
  m_partner.emplace(m_options.partner, arguments);
}

void Arena::BeginBattle(const Ptr<ScriptTable>& rules) {
  std::vector<standin::BattleServer::Player> players;
  for (const Ptr<ScriptTable>& player : rules->get<List<Ptr<ScriptTable>>>("players")) {
    const auto cards = player->get<List<int>>("cards"), buffs = player->get<List<int>>("buffs");
    players.push_back({player->get<int64_t>("rid"),
                       player->get<int>("health"),
                       player->get<int>("attack"),
                       {cards.begin(), cards.end()},
                       {buffs.begin(), buffs.end()}});
  }
  // Throws bad_optional_access unless hireReferee came first. Watching forces real time, whatever
  // the rules say; otherwise it is off where the rules leave it out.
  m_referee.value().Begin({.players = players,
                           .waitsForAll = rules->get<bool>("waitsForAll"),
                           .isRealTime = m_options.watch || rules->get<bool>("isRealTime", false),
                           .mostMissedFrames = rules->get<int>("mostMissedFrames")});
}

void Arena::WriteTally(const Ptr<ScriptTable>& tally) {
  // The Referee's count of frames and the battle server's count of hashes are separate, so a
  // script has to look at both differing and differingHashes.
  const standin::Referee::Tally frames = m_referee.value().Compared();
  const standin::BattleServer::Hashes hashes = m_servers.Battle().ComparedHashes();
  tally->set("compared", frames.compared);
  tally->set("differing", frames.differing);
  tally->set("firstDifference", frames.firstDifference);
  tally->set("differences", frames.differences);
  tally->set("hashes", hashes.compared);
  tally->set("differingHashes", hashes.differing);
}

}  // namespace brelm
