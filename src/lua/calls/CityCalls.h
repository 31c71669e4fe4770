#pragma once
#include "Ground.h"

namespace brelm {

/// The main city and the player's home with their buildings, the people there, their talks and the player's tasks.
namespace CSCallLua {

// ---- Buildings
int GetMainCityBuildingLevel(int buildingId);
bool CheckMainCityBuildingInUpOrCreate(int buildingId);
bool CheckBuildingAreaIsUnlockByID(int buildingId);
bool CheckNPCHaveBuild(int npcId);
void InitManorBuildingInfo();
bool ManorSys_CheckIsHaveBuild(int position);

// ---- Places
/// Other players are shown in areas of this kind. True without an answer, and for those that are no area.
bool CheckShowActorByAreaType(int areaType);
/// Where the player appears; 0: nowhere in particular.
int GetMainCityTransfertID();
void SetMainCityTransfertID(int id);

// ---- The way to somebody, and what happens at its end
void NavNpcSuccess(int npcId, int taskId, int talkKind);
bool CheckNoNeedCamera(int taskId);
bool CheckNpcCanShow(int npcId, int taskId);
void PlayNPCStory(const Ptr<Object>& parameter);

// ---- People
/// With whom the player talks; -1: nobody.
int NpcTalkSys_GetCurrentInActionNPC();
void NpcTalkSys_Reset();
void NPC_Reset();
void NPC_InitNpcByID(int npcId);

}  // namespace CSCallLua
}  // namespace brelm
