/*
 * Plays a game server that tells the client about one other player, and checks the actor the
 * client makes of him. The fixture enters the city, lets Lua create the stranger from a list, and
 * then pushes changes of hero, mount and place over the link. A change may make the client ask for
 * the stranger's role data, which tell() answers. Since the actor can be replaced along the way,
 * the tests look him up anew by his id and wait on conditions rather than hold on to a pointer.
 */
#include "actors/presentation/ActorMountComponent.h"
#include "actors/states/ActorStateType.h"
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

/// Somebody else in the city, as the server tells of him.
struct OtherPlayers : testing::Test, OnlineStage {
  // Larger than 32 bits can hold (4294967295), so an id that is narrowed on its way through Lua or
  // the network finds nobody.
  static constexpr int64_t kStranger = 5'000'000'001;

  void SetUp() override {
    // In the city only bodies of an elite's quality have a name.
    addRows("ResMonsterList", "- {ID: 102, monsterAttrID: 102, monsterModelResourcesID: 102, quality: 3, team: 1}");
    logIn();
    enter(kCity);
    script("classes.MapTools.InitPlayerInfoChangedNetWorkHandle()");
    // A default answer for each test; the last test replaces it with silence.
    Game().On(CS_CMD::CS_PROXY_GET_ROLE_SIMPLE_INFO,
              [](const standin::GameServer::Request& request) { tell(request); });
  }

  // Null while no actor has this id, which is why waits that span a replacement test the pointer
  // first.
  static CardActor* stranger() { return dynamic_cast<CardActor*>(GameActorMgr::Instance()->GetActorByID(kStranger)); }
  static bool rides() { return stranger()->mountComponent && stranger()->mountComponent->IsMounting(); }
  // The tolerance of 1.3 metres leaves room for the height and for the exact spot where a walk
  // stops.
  static bool isAt(float x, float z) { return Vector3::distance(stranger()->GetPosition(), {x, 1, z}) < 1.3f; }

  static void list(int card, int x, int z) {
    // Positions are in hundredths of a metre, so x = 2200 puts him at 22. Mount id 0 means that he
    // comes on foot.
    script(concat("classes.MapTools.CreatePlayerListByLua({{rid = ", kStranger, ", name = 'Stranger', x = ", x,
                  ", y = 100, z = ", z, ", card = {id = ", card, "}, mount = {id = 0, genes = {{id = 0}}}}})"));
  }
  /// Who he is, and that he has a horse.
  static void tell(const standin::GameServer::Request& request) {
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
  }
  // Only names what changed; the horse itself is not in the push and comes with the answer from
  // tell().
  void pushChange(int card, std::initializer_list<ViewUpdateAction> actions) {
    const auto push = make<SCPackageBody>();
    const auto update = push->viewUpdatePush = make<SCActivityViewUpdate>();
    update->view = make<ActivityViewNotify>();
    update->view->rid = kStranger;
    update->view->card = make<ViewCardItem>();
    update->view->card->id = card;
    for (const ViewUpdateAction action : actions) update->actions.add(static_cast<int>(action));
    Game().Links().back()->Send(CS_CMD::SC_LOGIC_CMD_VIEW_UPDATE_PUSH, 0, push);
  }
  void pushWalk(int x, int z) {
    const auto push = make<SCPackageBody>();
    const auto move = push->viewMoveRsp = make<SCActivityViewMove>();
    const auto point = make<ViewPosition>();
    move->rid = kStranger;
    // The target and the single point of the path are the same spot, so he walks there in a
    // straight line.
    move->x = point->x = x, move->y = point->y = 100, move->z = point->z = z;
    move->path.add(point);
    Game().Links().back()->Send(CS_CMD::SC_LOGIC_CMD_VIEW_MOVE_NOTIFY, 0, push);
  }
};

using enum ViewUpdateAction;

TEST_F(OtherPlayers, OneWhoChangesHeroAndMountsIsMadeAnewWhereHeStood) {
  const Vector3 birthPlace = MapDatas::Instance()->GetPlayBornPos();
  list(kSpearman, 2200, 2100);
  ASSERT_TRUE(stranger());
  run(1);
  // Both changes arrive in one push: the new actor has to take over the ride as well as the place.
  pushChange(kSwordsman, {EVIEW_UPDATE_MAIN_CARD, EVIW_UPDATE_MOUNT_RIDE});
  ASSERT_TRUE(await([] { return stranger() && stranger()->m_cardID == kSwordsman; }));
  EXPECT_TRUE(runUntil(&rides, 4));
  EXPECT_TRUE(runUntil([] {
    return std::ranges::any_of(SceneObject::findComponents<UiLabel>(),
                               [](const auto& label) { return label->text() == "Stranger"; });
  }));
  EXPECT_LT(Vector3::distance(stranger()->GetPosition(), {22, 1, 21}), 0.5f);
  // Making another player anew must leave the birth place of the map alone.
  EXPECT_EQ(MapDatas::Instance()->GetPlayBornPos(), birthPlace);
}

TEST_F(OtherPlayers, AreWhereTheServerSaysWhateverElseItSaysOfThemMeanwhile) {
  list(kSpearman, 2000, 2200);
  run(1);
  // He rides off before his horse is there.
  pushChange(kSpearman, {EVIW_UPDATE_MOUNT_RIDE});
  // Holds the test at the moment when the horse is still loading, so that the walk comes in
  // between.
  ASSERT_TRUE(await([] { return stranger()->mountComponent->bLoadingMountModel(); }));
  pushWalk(2600, 2100);
  ASSERT_TRUE(await([] { return isAt(26, 21); }));
  EXPECT_TRUE(runUntil(&rides, 4));

  pushWalk(2100, 2000);
  ASSERT_TRUE(await([] { return stranger()->StateType == ActorStateType::Move; }));
  // He has to be on his way when the hero changes. From (26, 21) to (21, 20) are 5.1 metres, so an
  // actor that stayed near the start would fail the check below.
  run(0.3);
  pushChange(kSwordsman, {EVIEW_UPDATE_MAIN_CARD});
  ASSERT_TRUE(await([] { return stranger() && stranger()->m_cardID == kSwordsman; }));
  run(3);
  EXPECT_TRUE(isAt(21, 20)) << stranger()->GetPosition().x;

  // Listing the same id again replaces what was known of him: card, place and mount, here none.
  list(kSpearman, 2400, 2000);
  ASSERT_TRUE(runUntil([] { return stranger()->gameObject() != nullptr; }));
  EXPECT_EQ(stranger()->m_cardID, kSpearman);
  EXPECT_FALSE(rides());
  EXPECT_TRUE(isAt(24, 20)) << stranger()->GetPosition().x;
}

TEST_F(OtherPlayers, ALateAnswerAboutThemChangesNobodyInABattle) {
  constexpr CS_CMD kQuestion = CS_CMD::CS_PROXY_GET_ROLE_SIMPLE_INFO;
  // Takes the question without answering, so that the answer can be given after the map has
  // changed.
  Game().On(kQuestion, [](const standin::GameServer::Request&) {});
  list(kSpearman, 2200, 2100);
  pushChange(kSwordsman, {EVIEW_UPDATE_MAIN_CARD});
  ASSERT_TRUE(await([&] { return !Game().Requests(kQuestion).empty(); }));
  enter(kYard);
  // The same id exists in the battle too, so the late answer would find somebody to change.
  list(kSpearman, 0, 0);
  const CardActor* comrade = stranger();
  ASSERT_TRUE(comrade);
  tell(Game().Requests(kQuestion).front());
  bool isAnswered = false;
  // A marker: its answer is sent after the late one, so once it is here the late one has had its
  // turn and the checks below mean something.
  CNetSys::SendNetMsg(CS_CMD::CS_PROXY_HEARTBEAT, nullptr, [&](const Ptr<SCPackage>&) { isAnswered = true; });
  ASSERT_TRUE(await([&] { return isAnswered; }));
  // The pointer is compared as well as the card, since an actor made anew could carry the same
  // card.
  EXPECT_EQ(stranger(), comrade);
  EXPECT_EQ(comrade->m_cardID, kSpearman);
}

}  // namespace
