/*
 * Checks how resources are loaded ahead of a map. A PreloadResourceCollector gathers paths without
 * repeating them, a PreLoadJob works through such lists over several frames, and
 * PreLoadSys::PreLoadMap makes the job for a map and hands it back. The tests that run jobs use a
 * started client or an entered map, then advance frames until the job reports its end, and look at
 * its counters, the instance pool or the logged errors. Empty, missing and cancelled resources
 * recur, since a job that never ended would keep the map waiting.
 */
#include <gmock/gmock.h>

#include "actors/equipment/MountSystem.h"
#include "client/ClientStage.h"
#include "client/MapStage.h"
#include "core/logging/DebugBr.h"
#include "engine/assets/AssetStore.h"
#include "engine/device/DeviceFacts.h"
#include "engine/trees/TreeTask.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/preload/PreLoadSys.h"
#include "resources/preload/StoryPreload.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"
#include "tools/ResoureceRecord.h"

using namespace brelm;

namespace {

std::string effectPath(const char* name) { return ResourceMgr::GetRessTypePath(RessType::RT_SkillItem, name); }

TEST(Preloading, APathThatIsCollectedTwiceKeepsItsPlaceAndTheMostThatWasAsked) {
  PreloadResourceCollector collector;
  collector.Collect2PreLoad("a", CacheType::Permanent, 2);
  collector.Collect2PreLoad("b");
  // The repeated path asks for Normal and 5 after Permanent and 2. The entry stays first in the
  // list and Permanent, and takes the larger number.
  collector.Collect2PreLoad("a", CacheType::Normal, 5);
  collector.Collect2PreWarm("c", 7);
  // A smaller number that comes later must not lower the first: 7 and then 3 leaves 7.
  collector.Collect2PreWarm("c", 3);
  const List<PreLoadItem> items = collector.GetPreloadItemList();
  ASSERT_EQ(items.count(), 2);
  EXPECT_EQ(std::tuple(items[0].resPath, items[0].cacheType, items[0].audioNum),
            std::tuple("a", CacheType::Permanent, 5));
  EXPECT_EQ(collector.GetPreWarmItemList()[0].num, 7);
}

TEST(Preloading, AJobCountsEveryStepAndEndsWhateverFails) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  // Both ways of loading, spread over frames and at once, have to give the same counts.
  for (const bool atOnce : {false, true}) {
    const auto job = make<PreLoadJob>(
        List<PreLoadItem>{{effectPath("fx_ball")}, {""}, {effectPath("missing")}, {"a/sound", CacheType::Normal, 2}},
        List<PreWarmItem>{{effectPath("fx_spark"), 3}, {effectPath("missing"), 1}}, atOnce);
    int ends = 0;
    // Counts the calls instead of noting one, as the thirty frames would also show a job that ends
    // twice.
    job->finishAction = [&] { ++ends; };
    job->StartLoad();
    // StartLoad alone completes nothing, even when loading at once; progress begins with the
    // frames.
    EXPECT_EQ(job->Progress(), 0);
    client.stage.frames(30);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(job->LoadCompleteCount(), 7);
    // The empty path and the missing ones count as done, or the progress would stop short of 1.
    EXPECT_EQ(job->Progress(), 1);
    // The second pass runs on the same client and still finds 3, not 6, so a pool is filled up to
    // the number asked and not by that number.
    EXPECT_EQ(PrefabLoaderManager::Instance()->GetInstanceNum(effectPath("fx_spark")), 3);
  }
}

TEST(Preloading, ItemsWithoutAPathTakeNoPlaceInAFrame) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  // The empty items stand in front, where they would use up four of the frame's five places if
  // they counted.
  List<PreLoadItem> items(4, PreLoadItem{""});
  for (const char* name : {"fx_ball", "fx_spark", "missing", "missing", "missing", "missing"})
    items.add({effectPath(name)});
  const auto job = make<PreLoadJob>(items, List<PreWarmItem>{}, /*loadSync=*/false);
  job->StartLoad();
  client.stage.frames(1);
  // Five paths are begun: the ball, the spark and three of the four missing ones. The four empty
  // items and the three missing ones are surely complete after one frame, while the two real
  // effects may take longer, hence a lower bound.
  EXPECT_GE(job->LoadCompleteCount(), 1 + 4 + 3) << "five were begun, of which three are missing";
}

struct TaskOfNoTree : TreeTask {
  // Counting in the constructor shows every object made, whether or not anything ever runs it.
  TaskOfNoTree() { ++made; }
  static inline int made = 0;
};

TEST(Preloading, TasksOfEveryClassAreMadeAheadOnce) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  // Registering the class with TreeTask as its base is what lets PreLoadMap find it; nothing here
  // names it to the preloader.
  TypeBuilder<TaskOfNoTree>("tests.TaskOfNoTree").base<TreeTask>();
  TaskOfNoTree::made = 0;
  for (int visit = 0; visit < 2; ++visit) {
    PreLoadSys::Instance()->PreLoadMap(make<ReqMap>());
    // The first visit makes 120 and the second must add none, so the number is the same after
    // both.
    EXPECT_EQ(TaskOfNoTree::made, 120);
  }
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Preloading, OnlyADeveloperWhoAsksIsToldHowLongAMapTook) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  for (const bool asks : {false, true}) {
    const Ptr<PreLoadJob> job = PreLoadSys::Instance()->PreLoadMap(make<ReqMap>());
    // The switch is set after the job was made, so what counts is its value while the frames run.
    DebugBr::IsDebugOut() = asks;
    client.stage.frames(10);
    ASSERT_TRUE(job->IsFinish());
    // Times takes the bool as a number: no such message when false, exactly one when true.
    EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("loading pre load item")).Times(asks));
  }
}

TEST(Preloading, OnlyTheEditorNotesWhatWasNotLoadedAhead) {
  TestStage stage;
  const ResoureceRecord::State& record = ResoureceRecord::Shared();
  // Comes before the platform is set to the editor, so it must leave no trace; that is why only
  // two names are counted below.
  ResoureceRecord::Record("device.scene");
  DeviceFacts::current().platform = Platform::WindowsEditor;
  ResoureceRecord::Record("ahead.scene");
  // From this call on, a recorded name also counts as not preloaded. "ahead.scene" came before it
  // and is in `used` alone.
  ResoureceRecord::SetRecordMap(true);
  ResoureceRecord::Record("late.scene");
  EXPECT_EQ(record.used.count(), 2);
  EXPECT_EQ(record.notPreloaded.count(), 1);
  EXPECT_TRUE(record.notPreloaded.contains("late.scene"));
}

TEST(Preloading, AMapsMonstersWaitInThePoolWithTheirWeapons) {
  ClientStage client;
  client.addRows("ResMonsterList", "- {ID: 9001, monsterModelResourcesID: 202, weaponID: 202, team: 2}");
  ASSERT_TRUE(client.start());
  const auto map = make<ReqMap>();
  // The same monster stands at two points, yet the pool gets one archer and one bow, as checked
  // below. The point with 404 must not keep the job from finishing.
  for (const int monsterID : {9001, 9001, 404}) {
    const auto point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_Monster);
    point->m_id = monsterID;
    map->m_mapItemList.add(point);
  }
  const Ptr<PreLoadJob> job = PreLoadSys::Instance()->PreLoadMap(map);
  client.stage.frames(10);
  EXPECT_TRUE(job->IsFinish());
  for (const auto& [type, name] :
       {std::pair(RessType::RT_MonsterPrefab, "archer"), std::pair(RessType::RT_Weanpon, "bow")})
    EXPECT_EQ(PrefabLoaderManager::Instance()->GetInstanceNum(ResourceMgr::GetRessTypePath(type, name)), 1) << name;
}

TEST(Preloading, AMountThatFailsOrIsDroppedKeepsNoMapWaiting) {
  MapStage map;
  map.addRows("ResMountGeneList", "- {ID: 9001, geneType: 1, mountType: 1, mountId: 301, prefab: unicorn}");
  map.addScript("Systems.MountsSystem", R"(
function MountsSystem.GetFightMountDataForCS()
  local gene = MountsSystem.gene or 301
  return {mountID = 301, excelID = 301, speciesID = 301, geneList = {gene}, suitGene = gene}
end)");
  map.enter();
  // From here on the system knows of the hero's mount.
  MountSystem::Instance()->GetFightMountModel(
      [](const Ptr<SceneObject>& horse) { ResourceMgr::DestoryResource(horse); }, nullptr);
  map.run(0.5);
  ASSERT_GT(MountSystem::Instance()->FightMoountID(), 0);
  const auto preload = [] { return PreLoadSys::Instance()->PreLoadMap(make<ReqMap>()); };

  // Drops the horse that the call above left loaded, so that the next preload has to fetch it
  // again and can be held back.
  ResourceMgr::ClearNoUse();
  const std::string horse = ResourceMgr::GetRessTypePath(RessType::RT_Mount, "horse");
  AssetStore::holdBack(horse);
  const Ptr<PreLoadJob> dropped = preload();
  map.run(0.5);
  // The job waits for the mount as long as its asset is held back. Cancelling then drops that
  // load, and the job must finish although the mount never came.
  EXPECT_FALSE(dropped->IsFinish());
  ResourceMgr::CancelLoadingRes();
  AssetStore::letGo(horse);
  EXPECT_TRUE(map.runUntil([&] { return dropped->IsFinish(); }, 1));

  // The script now reports the gene 9001, whose row names a prefab "unicorn" that cannot be
  // loaded.
  MapStage::script("MountsSystem.gene = 9001");
  const Ptr<PreLoadJob> failing = preload();
  EXPECT_TRUE(map.runUntil([&] { return failing->IsFinish(); }, 1));
  // Exactly one error in all: the failed mount is reported, and the cancelled one before it is
  // not.
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("unicorn")));
}

TEST(Preloading, AChainOfPlotBubblesEndsAtARingAndAtAnOpening) {
  ClientStage client;
  client.addRows(
      "ResPlotBubbleList",
      "- {ID: 9001, type: 3, voice: one, nextBubbleID: 9002}\n- {ID: 9002, type: 3, voice: two, nextBubbleID: 9001}\n- "
      "{ID: 9003, type: 7, voice: three, nextBubbleID: 9004}\n- {ID: 9004, type: 3, voice: four}");
  ASSERT_TRUE(client.start());
  PreloadResourceCollector collector;
  // 9001 and 9002 point at each other, so following them must stop on coming back to 9001. 9003 is
  // of type 7: its own voice is taken, but its chain is not followed, and "four" stays out.
  for (const int bubbleID : {9001, 9003}) StoryPreload(collector).CollectPlotBubble(bubbleID);
  std::vector<std::string> sounds;
  for (const PreLoadItem& item : collector.GetPreloadItemList())
    if (item.audioNum > 0) sounds.push_back(item.resPath);
  EXPECT_THAT(sounds, testing::ElementsAre("one", "two", "three"));
}

}  // namespace
