#include "actors/presentation/ActorMountComponent.h"
#include "client/OnlineStage.h"
#include "engine/ui/text/UiLabel.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "schema/enums/ViewUpdateAction.h"
#include "schema/wire/main_city.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_cards.h"
#include "schema/wire/shared_items.h"

using namespace brelm;

namespace {

TEST(OtherPlayers, OneWhoChangesHeroAndMountsIsMadeAnewWhereHeStood) {
  constexpr int64_t kStranger = 5'000'000'001;
  OnlineStage client;
  // In the city only bodies of an elite's quality have a name.
  client.addRows("ResMonsterList",
                 "- {ID: 102, monsterAttrID: 102, monsterModelResourcesID: 102, quality: 3, team: 1}");
  client.logIn();
  client.enter(MapStage::kCity);
  const Vector3 birthPlace = MapDatas::Instance()->GetPlayBornPos();
  const auto stranger = [&] { return dynamic_cast<CardActor*>(GameActorMgr::Instance()->GetActorByID(kStranger)); };
  MapStage::script(
      concat("classes.MapTools.InitPlayerInfoChangedNetWorkHandle() classes.MapTools.CreatePlayerListByLua({{rid = ",
             kStranger, ", name = 'Stranger', x = 2200, y = 100, z = 2100, card = {id = 101}, ",
             "mount = {id = 0, genes = {{id = 0}}}}})"));
  ASSERT_TRUE(stranger());
  client.run(1);

  client.Game().On(CS_CMD::CS_PROXY_GET_ROLE_SIMPLE_INFO, [&](const standin::GameServer::Request& request) {
    const auto role = make<RoleInfoSimpleItem>();
    role->rid = kStranger;
    role->name = "Stranger";
    role->mount = make<ViewRideMount>();
    role->mount->genes.add(make<MountGene>());
    role->mount->id = role->mount->genes[0]->id = 301;
    const auto reply = make<SCPackageBody>();
    reply->getRoleInfoSimpleRsp = make<SCProxyGetRoleInfoSimpleRsp>();
    reply->getRoleInfoSimpleRsp->roles.add(role);
    request.Answer(reply);
  });
  const auto push = make<SCPackageBody>();
  const auto update = push->viewUpdatePush = make<SCActivityViewUpdate>();
  update->view = make<ActivityViewNotify>();
  update->view->rid = kStranger;
  update->view->card = make<ViewCardItem>();
  update->view->card->id = MapStage::kSwordsman;
  update->actions = {static_cast<int>(ViewUpdateAction::EVIEW_UPDATE_MAIN_CARD),
                     static_cast<int>(ViewUpdateAction::EVIW_UPDATE_MOUNT_RIDE)};
  client.Game().Links().back()->Send(CS_CMD::SC_LOGIC_CMD_VIEW_UPDATE_PUSH, 0, push);

  ASSERT_TRUE(client.await([&] { return stranger() && stranger()->m_cardID == MapStage::kSwordsman; }));
  EXPECT_TRUE(
      client.runUntil([&] { return stranger()->mountComponent && stranger()->mountComponent->IsMounting(); }, 4));
  EXPECT_TRUE(client.runUntil([] {
    return std::ranges::any_of(SceneObject::findComponents<UiLabel>(),
                               [](const auto& label) { return label->text() == "Stranger"; });
  }));
  EXPECT_LT(Vector3::distance(stranger()->GetPosition(), {22, 1, 21}), 0.5f);
  EXPECT_EQ(MapDatas::Instance()->GetPlayBornPos(), birthPlace);
}

}  // namespace
