#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Modes that a team of players fights through together, layer by layer. Here the mode's triggers and its windows,
/// which are scripts, keep what they both need.
namespace CSCallLua {

// ---- Score
void TeamPVEFightView_UpdateScoreGet(int quality);
int TeamPVEFightView_GetCurScore();
int TeamPVEFightView_GetCurOwnScore();

// ---- Layers and the batches of monsters in them
int TeamPVEFightView_GetCurLayerCount();
int TeamPVEFightView_GetCurMonsterLv();
/// 0 before the first, 1 without an answer.
int TeamPVEFightView_GetCurBatch();
void TeamPVEFightView_SetCurBatch(int batch);
bool TeamPVEFightView_CanCreateMonster();
bool TeamPVEFightView_GetCanTriggerNextState();
void TeamPVEFightView_SetCanTriggerNextState(bool can);
bool TeamPVEFightView_GetCanBeginNextPass();
void TeamPVEFightView_SetCanBeginNextPass(bool can);

// ---- The box with the reward
/// 0: there is none.
int TeamPVEFightView_GetCurBoxID();
void TeamPVEFightView_SetCurBoxID(int boxId);
/// Tells which actor stands for the box.
void TeamPVESys_SetCurBoxScoreRecord(int boxId, int64_t actorId);
/// Three numbers with commas between them, like the next; anything but a text counts as none.
std::string TeamPVESys_GetBoxPos();
std::string TeamPVESys_GetBoxRot();

// ---- Heroes
int TeamPVEFightView_CheckCardCanGetTodayBuff(int cardId);
void TeamPVEFightView_UpdateCardHP(int cardId, int health);

// ---- Team mystery
struct TeamMysteryDifficultData {
  int level = 0, difficult = 0;
};
TeamMysteryDifficultData TeamMysterySys_GetCurMonsterlevel();
/// 1 without an answer.
int TeamMysterySys_GetCurChapterStar();
int TeamMysterySys_GetCurChapterID();
int TeamMysterySys_GetLeftReviveTime(int64_t rid);
void TeamMysterySys_StartReplay(const std::string& replay);

}  // namespace CSCallLua
}  // namespace brelm
