#include "resources/preload/StoryPreload.h"

#include "resources/instances/InstanceObject.h"
#include "resources/preload/PreloadRows.h"
#include "schema/map/map_file.h"
#include "schema/tables/battle_modes.h"
#include "schema/tables/maps.h"
#include "schema/tables/npcs.h"
#include "schema/tables/scene_triggers.h"
#include "schema/tables/stories.h"
#include "ui/widgets/effects/BrelmUIFx.h"

namespace brelm {
namespace {

struct WindowOfType {
  int type;
  const char* window;
};

constexpr WindowOfType kBubbleWindows[] = {{3, "TalkUIView"},
                                           {7, "EnterScenarioWindow"},
                                           {8, "CombatReminderWindow"},
                                           {9, "EscortBattleTextUIWindow"},
                                           {10, "BattleBubbleUIWindow"},
                                           {11, "BattleCupUIWinodw"},
                                           {11, "EnterScenarioWindow"},
                                           {12, "BattleTargetTextUIWindow"},
                                           {13, "EnterScenarioWindow"},
                                           {14, "EnterScenarioWindow"}};

constexpr WindowOfType kGuideWindows[] = {
    {1, "GuideMainWindow"},       {2, "GuideShortTextUIWindow"}, {3, "GuideLongTextUIWindow"},
    {4, "GuideMainWindow"},       {5, "GuideFullScreenWindow"},  {6, "GuideMainWindow"},
    {7, "GuidePageTipsUIWindow"}, {8, "GuideDragTipsUIWindow"},  {9, "GuideJoystickDragTipsUIWindow"}};

void prewarmWindow(PreloadResourceCollector& collector, const std::string& name) {
  collector.PreWarm(RessType::RT_UIView, name, 1, [](const Ptr<InstanceObject>& window) {
    for (const Ptr<BrelmUIFx>& effect : window->m_GameObject->componentsInChildren<BrelmUIFx>(true)) effect->Init();
  });
}

}  // namespace

void StoryPreload::CollectTrigger(int triggerID) {
  enum Type { BossArrives = 2, Task = 10001, PlotBubble = 10002, Sequence = 10008 };
  constexpr std::array kTypesWithSound{48, 55, 58, 85};
  const auto trigger = PreloadRow<ResSceneTriggerList>(triggerID);
  if (!trigger) return;
  const auto number = [&](int index) { return index < trigger->numParam.count() ? trigger->numParam[index] : 0; };
  const std::string text = trigger->strParam.empty() ? std::string() : std::string(trigger->strParam[0]);
  switch (trigger->type) {
    case BossArrives:
      return CollectBossArrival(number(2));
    case Task:
      return CollectTask(number(0));
    case PlotBubble:
      return CollectPlotBubble(number(0));
    case Sequence:
      return m_collector.PreLoad(RessType::RT_Timeline, text);
    default:
      if (std::ranges::count(kTypesWithSound, trigger->type) > 0) m_collector.PreLoadSound(text);
  }
}

void StoryPreload::CollectBossArrival(int arrivalID) {
  if (const auto arrival = PreloadRow<ResBOSSComeItemList>(arrivalID)) {
    for (const auto& effect : arrival->Effect) m_collector.PreLoad(RessType::RT_SkillItem, effect->Name);
    for (const auto& sound : arrival->Sound) m_collector.PreLoadSound(sound->Name);
  }
  m_collector.PreLoad(RessType::RT_UIView, "BossShowUpWindow");
}

void StoryPreload::CollectTask(int taskID) {
  prewarmWindow(m_collector, "DungeonTaskView");
  prewarmWindow(m_collector, "BattleTaskTipUIWindow");
  const auto task = PreloadRow<ResMapTaskList>(taskID);
  if (!task) return;
  m_collector.PreLoadAll(RessType::RT_Uifx,
                         {"fx_renwuwancheng", "fx_fuben_ms_guang", "fx_fuben_renwuc_guang", "fx_fuben_renwus_guang"});
  for (const auto& points : task->apertureID)
    for (const std::string& point : splitText(points, ",", false))
      if (int32_t pointID = 0; parseNumber(point, pointID)) CollectGlitter(pointID);
}

void StoryPreload::CollectGlitter(int pointID) {
  const Ptr<ReqMapItem>* point = miniMapPoints.get(pointID);
  if (!point || (*point)->m_customInts.count() < 3) return;
  const auto& marks = (*point)->m_customInts;
  const bool isRound = marks[0] == 1, isWhite = marks[1] == 3, isTask = marks[2] == 1;
  if (isWhite) return m_collector.PreLoad(RessType::RT_Uifx, "fx_whileOnce_ui");
  if (isRound) return m_collector.PreLoad(RessType::RT_Uifx, isTask ? "branchTask" : "fx_cirOnce_ui");
  if (isTask) m_collector.PreLoad(RessType::RT_UIItem, "TopNameLeftIconItem");
  m_collector.PreLoad(RessType::RT_Uifx, isTask ? "mainTask" : "fx_squOnce_ui");
}

void StoryPreload::CollectStory(int storyID) {
  if (const auto story = PreloadRow<ResStoryList>(storyID))
    for (const auto& talk : story->talk) CollectTalk(talk->id);
}

void StoryPreload::CollectTalk(int talkID) {
  const auto talk = PreloadRow<ResTalkList>(talkID);
  if (!talk) return Log::error(concat("CollectTalkRes can not find cfg in ResTalkList, talkId: ", talkID));
  if (talk->talk.empty()) return Log::error(concat("CollectTalkRes talkList is empty , talkId : ", talkID));
  for (const auto& line : talk->talk) CollectTalkLine(*line, talkID);
}

void StoryPreload::CollectTalkLine(const ResTalk& line, int talkID) {
  const auto missing = [](const auto&... what) { Log::error(concat("CollectTalkRes can not find ", what...)); };
  if (int32_t soundID = 0;
      !line.Voice.empty() && !(parseNumber(line.Voice, soundID) && PreloadSpecialSound(m_collector, soundID)))
    return missing("talk.Voice int ResSoundSpecialList, talkId : ", talkID);
  if (line.From <= 0) return;

  const auto npc = PreloadRow<ResNPCList>(line.From);
  if (!npc) return missing("_npc in ResNPCList , talkId : ", talkID, " , npcID ; ", line.From);
  if (line.cardition > 0 && line.cardition <= npc->cardition.count() && !npc->cardition[line.cardition - 1].empty())
    return PreloadTexture(npc->cardition[line.cardition - 1]);

  const auto monster = PreloadRow<ResMonsterList>(npc->monsterID);
  if (!monster) return missing("_monster in ResMonsterList , monsterID : ", npc->monsterID);
  if (const auto model = PreloadModelRow(npc->monsterID)) return PreloadTexture(model->cardicon);
  missing("_monsterModel in ResMonsterModelResourcesList , monsterModelResourcesID : ",
          monster->monsterModelResourcesID);
}

void StoryPreload::CollectPlotBubble(int bubbleID) {
  constexpr int kEndsChain = 7;
  // Rows can make a ring.
  OrderedSet<int> seen;
  while (bubbleID != 0 && seen.add(bubbleID)) {
    const auto bubble = PreloadRow<ResPlotBubbleList>(bubbleID);
    if (!bubble) return;
    m_collector.PreLoadSound(bubble->voice);
    PreloadTexture(bubble->icon);
    if (bubble->icon.empty() && bubble->monster > 0) CollectBubbleSpeaker(bubble->monster);

    PreloadBubbleFanfare(m_collector, bubble->type);
    for (const auto& [type, window] : kBubbleWindows)
      if (type == bubble->type) m_collector.PreLoad(RessType::RT_UIView, window);
    if (std::ranges::count(kBubbleWindows, bubble->type, &WindowOfType::type) == 0)
      m_collector.PreLoad(RessType::RT_UIView, "InvadingenemyWindow");

    for (const auto& point : bubble->aperture) CollectGlitter(point->ID);
    bubbleID = bubble->type == kEndsChain ? 0 : bubble->nextBubbleID;
  }
}

void StoryPreload::CollectBubbleSpeaker(int monsterID) {
  const auto model = PreloadModelRow(monsterID);
  if (!model) return;
  PreloadTexture(model->head);
  m_collector.PreLoad(RessType::RT_Uifx, friends.contains(monsterID) ? "talkGreen" : "talkRed");
  PreloadTexture(model->cardicon);
}

void StoryPreload::CollectFightGuides(int mapID) {
  constexpr std::array kComboGuides{2, 10};
  for (const auto& guide : TableLoader::Instance()->GetTable<ResFightGuideList>()) {
    if (guide->mapId != mapID) continue;
    if (std::ranges::count(kComboGuides, guide->guideType) > 0 && !guide->number.empty())
      prewarmWindow(m_collector, "BattleComboTipsUIWindow");
    if (const auto step = PreloadRow<ResGuideStepList>(guide->uiGuideId))
      for (const auto& [type, window] : kGuideWindows)
        if (type == step->uiDisplayType) prewarmWindow(m_collector, window);
  }
}

}  // namespace brelm
