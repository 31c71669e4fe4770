/*
 * Covers players in the city: guests made from server data, a hero who changes his card, riding,
 * and the parameters that scripts add to a card. Models load over several frames, so the tests
 * poll with runUntil and the shows helper, which accepts a null actor and looks for the model's
 * name within the path of the loaded prefab.
 */
#include "actors/data/SceneCardData.h"
#include "actors/presentation/ActorClickComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/registry/RegistryStage.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "resources/instances/InstanceObject.h"
#include "schema/wire/main_city.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_cards.h"
#include "view/quality/QualitySys.h"

using namespace brelm;

namespace {

struct CityPlayersTest : RegistryStage {
  static bool shows(const SceneActor* actor, const std::string& model) {
    return actor && actor->m_isInView() &&
           actor->m_ActorInstance->m_ResourcePrefabPath.find(model) != std::string::npos;
  }
};

TEST_F(CityPlayersTest, AnotherPlayerIsShownEvenWithACardThatNobodyKnows) {
  enter(kCity);
  const auto data = make<SceneCardData>();
  data->m_ID = 5000;
  data->m_id = data->m_monsterID = kSwordsman;
  data->m_level = 1;
  data->m_pos = hero()->GetPosition() + Vector3(1, 0, 2);
  CardActor* guest = helper().CreatePlayer(data);
  EXPECT_TRUE(runUntil([&] { return shows(guest, "hero_sword"); }, 5));
  EXPECT_FALSE(guest->m_isHero());
  EXPECT_FALSE(guest->IsDead());

  // Keeps the card that the event brings, so that the test can wait for the event.
  struct Ear : Object {
    void hear(const Ptr<Object>& card, const Ptr<Object>&) { shown = card; }
    Ptr<Object> shown;
  };
  const auto ear = make<Ear>();
  EventSys::AddHandler(EEventType::ClickPlayer, bind(ear.get(), &Ear::hear));
  guest->clickComponent->HandleClickEvent(3, /*bClick=*/true);
  // The event does not come with the click but after the walk, which is why this waits instead of
  // checking at once.
  EXPECT_TRUE(runUntil([&] { return ear->shown != nullptr; }, 5)) << "a tap walks the hero up to him";
  // The binding holds a raw pointer and has to go before the ear does.
  EventSys::RemoveHander(ear.get());

  const auto view = make<ActivityViewNotify>();
  view->card = make<ViewCardItem>();
  view->card->id = 777;
  const auto info = make<RoleInfoSimpleItem>();
  info->rid = 5000;
  info->position = make<PositionTitleDirection>();
  info->position->position = 7;
  info->u_fight_title = make<CardUFightTitleItem>();
  // Frees the id 5000, which the same player takes again in the next call.
  helper().Destroy(5000, true);
  helper().ChangeCardInfo(pointOf(0, {1, 0, 2}), view, info, nullptr);
  // Card 777 is in no table: one error is logged, yet the player still appears, with the spear
  // model.
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("Card 777")));
  // ChangeCardInfo is not asked for an actor here, so the player is looked up anew on each try
  // until he is there and in view.
  EXPECT_TRUE(runUntil([] { return shows(dynamic_cast<SceneActor*>(actors().GetActorByID(5000)), "hero_spear"); }, 5));
  const auto* changed = dynamic_cast<CardActor*>(actors().GetActorByID(5000));
  ASSERT_TRUE(changed);
  EXPECT_EQ(changed->positionID, 7);
  EXPECT_TRUE(changed->m_ufightTitle);
}

TEST_F(CityPlayersTest, TheHeroTakesAnotherCardWhereHeStands) {
  enter(kCity);
  const Vector3 place = hero()->GetPosition();
  // The same card with another weapon needs no new actor.
  const LifePtr<CardActor> before = hero();
  helper().ChangeCardActorPrefabModel(hero(), kSpearman, pointOf(0, {5, 0, 5}), "Hero", true);
  run(0.3);
  // The LifePtr still holds, so the first actor was kept and only its model changed.
  EXPECT_TRUE(shows(before, "hero_spear"));

  helper().ChangeCardActorPrefabModel(hero(), kHalberdier, pointOf(0, {5, 0, 5}), "Hero", true);
  ASSERT_TRUE(runUntil([] { return shows(hero(), "hero_halberd"); }, 5));
  // The point (5, 0, 5) is not used for a hero who already stands somewhere; he keeps his place.
  EXPECT_NEAR(Vector3::distance(hero()->GetPosition(), place), 0, 0.1f);
  EXPECT_THAT(actors().GetActorsByMonsterID(kHalberdier), testing::ElementsAre(hero()));
  // The old id must be gone from the list, or the replaced card would still be found under it.
  EXPECT_THAT(actors().GetActorsByMonsterID(kSpearman), testing::IsEmpty());
}

TEST_F(CityPlayersTest, RidesAlsoAtLowQuality) {
  constexpr int kHorse = 301;
  enter(kCity);
  QualitySys::SetQualityLevel(QualityType::PlayerQuality, QualityLevel::Low, false);
  // Low quality for players is set before the ride, so that the mount has to load under that
  // setting.
  RideSwitchPlay::RideSwitch(hero(), kHorse, {kHorse}, 0, 0, true);
  EXPECT_TRUE(runUntil([] { return hero()->mountComponent->IsMounting(); }, 5));
}

TEST_F(CityPlayersTest, TheScriptsTurnACardsTextIntoCombosAndOrnaments) {
  // Stands in for the script that reads the text. It has to be added before start() and required
  // after it, as the parameter calls it by its name.
  addScript("Systems.UITools", R"(
    UITools = UITools or {}
    function UITools.HandleCardCreateHotFixParams(param, text)
      param.m_suitID = tonumber(text)
      return {tacticsCombos = {[0] = 1, 11, 12}, superWeapon = {5, 6}, num = 3,
              list = {{id = 1, resPath = 'wings', placeNode = 'back'}, [3] = {id = 2, resPath = 'hat'}}}
    end)");
  ASSERT_TRUE(start());
  script("require 'Systems.UITools'");
  const auto param = make<CreateCardParam>();
  param->CreateHotFixCreateModelParam("4");
  EXPECT_EQ(param->m_suitID, 4);
  // The value at index 0 is left out and the table is read from 1, giving 11 and 12. Of the pair
  // {5, 6} the second becomes the super weapon.
  EXPECT_THAT(param->m_tacticsCombos1, testing::ElementsAre(11, 12));
  EXPECT_EQ(param->m_superWeapon, 6);
  // The list has a gap at 2, so the entry at 3 is not taken, although num says 3.
  ASSERT_EQ(param->m_otherParamsCsharpData.count(), 1);
  EXPECT_EQ(param->m_otherParamsCsharpData[0].placeNode, "back");
}

}  // namespace
