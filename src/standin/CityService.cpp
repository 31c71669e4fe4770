/*
 * Answers requests about mounts and passes each walk on to the other players; the set of riders,
 * kept by role, is the only state and lives as long as the handlers do.
 */
#include "standin/CityService.h"

#include <set>

#include "schema/wire/envelope.h"
#include "schema/wire/main_city.h"
#include "schema/wire/mounts.h"
#include "schema/wire/shared_items.h"

namespace standin {

namespace {

constexpr int kTheHorse = 301;

Ptr<brelm::SCPackageBody> mountsOf(bool isRiding) {
  const auto horse = engine::make<brelm::Mount>();
  horse->seq = horse->id = kTheHorse;
  const auto body = engine::make<brelm::SCPackageBody>();
  body->mountClientInfoRsp = engine::make<brelm::SCMountClientInfoRsp>();
  body->mountClientInfoRsp->all.add(horse);
  body->mountClientInfoRsp->city_mount = kTheHorse;
  body->mountClientInfoRsp->ridden = isRiding;
  return body;
}

void relayMove(const GameServer& game, const GameServer::Request& request) {
  // A request without a body or without a move is dropped, and no one hears of it.
  if (!request.package->body || !request.package->body->viewMoveReq) return;
  const brelm::CSActivityViewMove& walk = *request.package->body->viewMoveReq;
  const auto body = engine::make<brelm::SCPackageBody>();
  const auto move = body->viewMoveRsp = engine::make<brelm::SCActivityViewMove>();
  // The role comes from the link, not from the request, so a client moves only itself.
  move->rid = request.link->rid.load();
  move->x = walk.x, move->y = walk.y, move->z = walk.z;
  move->path = walk.path;
  for (const auto& link : game.Links()) {
    // A link whose rid is 0 is skipped, as is every link with the sender's own rid. The sender
    // gets no reply here.
    if (link->rid != 0 && link->rid != request.link->rid) link->Send(CS_CMD::SC_LOGIC_CMD_VIEW_MOVE_NOTIFY, 0, body);
  }
}

}  // namespace

void serveCity(GameServer& game) {
  using Request = const GameServer::Request&;
  // The three mount handlers share this set by pointer, since they run after this function has
  // returned.
  const auto riders = std::make_shared<std::set<int64_t>>();
  game.On(CS_CMD::CS_LOGIC_CMD_MOUNT_CLIENT_INFO_PULL,
          [riders](Request request) { request.Answer(mountsOf(riders->contains(request.link->rid))); });
  game.On(CS_CMD::CS_LOGIC_CMD_MOUNT_RIDE, [riders](Request request) {
    // Riding twice leaves one entry, and getting off without a horse changes nothing, so both
    // requests can be repeated.
    riders->insert(request.link->rid);
    request.Answer();
  });
  game.On(CS_CMD::CS_LOGIC_CMD_MOUNT_STOP_RIDE, [riders](Request request) {
    riders->erase(request.link->rid);
    request.Answer();
  });
  game.On(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE, [&game](Request request) { relayMove(game, request); });
}

}  // namespace standin
