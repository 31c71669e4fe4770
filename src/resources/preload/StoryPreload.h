#pragma once
#include "resources/preload/PreloadResourceCollector.h"

namespace brelm_resource {
struct ResTalk;
}  // namespace brelm_resource

namespace brelm {

struct ReqMapItem;

/// Names the windows, voices and portraits of what a map tells: talks, plot bubbles, tasks and guides.
class StoryPreload {
 public:
  explicit StoryPreload(PreloadResourceCollector& collector) : m_collector(collector) {}

  void CollectTrigger(int triggerID);
  void CollectStory(int storyID);
  /// With those that follow it.
  void CollectPlotBubble(int bubbleID);
  void CollectFightGuides(int mapID);

  /// Of the map, by id: the monsters on the player's side, and the points of the mini-map.
  OrderedSet<int> friends;
  OrderedMap<int, Ptr<ReqMapItem>> miniMapPoints;

 private:
  void CollectBossArrival(int arrivalID);
  void CollectTask(int taskID);
  void CollectGlitter(int pointID);
  void CollectTalk(int talkID);
  void CollectTalkLine(const brelm_resource::ResTalk& line, int talkID);
  void CollectBubbleSpeaker(int monsterID);

  PreloadResourceCollector& m_collector;
};

}  // namespace brelm
