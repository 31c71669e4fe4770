#pragma once
#include "resources/preload/PreloadResourceCollector.h"
#include "resources/textures/TextureManager.h"
#include "schema/tables/audio.h"
#include "schema/tables/monsters.h"
#include "tables/TableLoader.h"

// What all providers do with the rows of tables.
namespace brelm {

/// The `team` of monsters on the player's side.
constexpr int kFriendlyTeam = 1;

/// What shows on the ground where a skill will strike, by the type of the warning from 1 on.
constexpr std::array kWarningShapes{"Warning_Rectangle", "Warning_Line", "Warning_Circle", "Warning_Sector"};

/// Asking also loads the part of the table, which the battle would have to wait for otherwise.
template <class Table>
Ptr<RowOf<Table>> PreloadRow(int id) {
  return TableLoader::Instance()->GetEntry<Table>(id);
}

inline Ptr<ResMonsterModelResources> PreloadModelRow(int monsterID) {
  const auto monster = PreloadRow<ResMonsterList>(monsterID);
  return monster ? PreloadRow<ResMonsterModelResourcesList>(monster->monsterModelResourcesID) : nullptr;
}

/// Begins at once, outside the job. An empty name is passed over.
inline void PreloadTexture(const std::string& name) {
  if (!name.empty()) TextureManager::Instance()->LoadTextureAsync(name, nullptr);
}

/// Tells whether the table has the sound.
inline bool PreloadSpecialSound(PreloadResourceCollector& collector, int soundID) {
  const auto sound = PreloadRow<ResSoundSpecialList>(soundID);
  if (sound) collector.PreLoadSound(sound->soundPath);
  return sound != nullptr;
}

/// Three types of bubbles come with a fanfare.
inline void PreloadBubbleFanfare(PreloadResourceCollector& collector, int bubbleType) {
  constexpr int kFirstType = 4, kLastType = 6, kFirstSound = 1012;
  if (bubbleType >= kFirstType && bubbleType <= kLastType)
    PreloadSpecialSound(collector, kFirstSound + bubbleType - kFirstType);
}

}  // namespace brelm
