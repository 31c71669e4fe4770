/*
 * Lets the C++ side read and write the state of a team's run, which the scripts keep. What
 * concerns the whole team, such as layer, batch, box and total score, is read through askOfTeam,
 * which marks the question as one about shared knowledge; what concerns a single player or hero is
 * asked without the mark. Setters are plain messages, so a value that was set comes back only by
 * asking the scripts again. Each question carries its own fallback.
 */
#include "lua/calls/TeamPveCalls.h"

#include "engine/base/SharedLogic.h"
#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {
namespace {

/// The scripts hold what the server has told the whole team.
template <class Signature>
ResultOf<Signature> askOfTeam(const LuaName& system, const LuaName& function, ResultOf<Signature> otherwise) {
  // The marker needs a name: it then lives until Ask has returned. A nameless temporary would be
  // destroyed at the end of this line, before the question is put.
  const SharedLogic::ToldToAll byTheServer;
  return Ask<Signature>(system, function, otherwise);
}

std::string askText(const LuaName& system, const LuaName& function) {
  // The script may answer with any object, so its type is checked before unboxing. A number or a
  // missing answer both end as an empty text, never as a failed cast.
  const Ptr<Object> text = askOfTeam<v_o>(system, function, nullptr);
  return holds<std::string>(text) ? unbox<std::string>(text) : "";
}

}  // namespace

// The one call here that addresses TeamPVEFightView itself; the other functions with that prefix
// go to TeamPVESys.
void TeamPVEFightView_UpdateScoreGet(int quality) { Tell<i_v>("TeamPVEFightView", "UpdateScoreGet", quality); }
int TeamPVEFightView_GetCurScore() { return askOfTeam<v_i>("TeamPVESys", "GetCurTotalScore", 0); }
// One player's score differs from machine to machine, so it is asked without the marker of
// askOfTeam.
int TeamPVEFightView_GetCurOwnScore() { return Ask<v_i>("TeamPVESys", "GetCurOwnScore", 0); }

int TeamPVEFightView_GetCurLayerCount() { return askOfTeam<v_i>("TeamPVESys", "GetCurLayerCount", 0); }
int TeamPVEFightView_GetCurMonsterLv() { return askOfTeam<v_i>("TeamPVESys", "GetCurMonsterLv", 0); }
// The fallback is 1 because 0 is a real answer, the time before the first batch.
int TeamPVEFightView_GetCurBatch() { return askOfTeam<v_i>("TeamPVESys", "GetCurBatch", 1); }
void TeamPVEFightView_SetCurBatch(int batch) { Tell<i_v>("TeamPVESys", "SetCurBatch", batch); }
bool TeamPVEFightView_CanCreateMonster() { return askOfTeam<v_b>("TeamPVESys", "CanCreateMonster", false); }
bool TeamPVEFightView_GetCanTriggerNextState() { return askOfTeam<v_b>("TeamPVESys", "GetCanTriggerNextState", false); }
void TeamPVEFightView_SetCanTriggerNextState(bool can) { Tell<b_v>("TeamPVESys", "SetCanTriggerNextState", can); }
bool TeamPVEFightView_GetCanBeginNextPass() { return askOfTeam<v_b>("TeamPVESys", "GetCanBeginNextPass", false); }
void TeamPVEFightView_SetCanBeginNextPass(bool can) { Tell<b_v>("TeamPVESys", "SetCanBeginNextPass", can); }

int TeamPVEFightView_GetCurBoxID() { return askOfTeam<v_i>("TeamPVESys", "GetCurBoxID", 0); }
void TeamPVEFightView_SetCurBoxID(int boxId) { Tell<i_v>("TeamPVESys", "SetCurBoxID", boxId); }
void TeamPVESys_SetCurBoxScoreRecord(int boxId, int64_t actorId) {
  Tell<i_l_v>("TeamPVESys", "SetCurBoxScoreRecord", boxId, actorId);
}
std::string TeamPVESys_GetBoxPos() { return askText("TeamPVESys", "GetBoxPos"); }
std::string TeamPVESys_GetBoxRot() { return askText("TeamPVESys", "GetBoxRot"); }

int TeamPVEFightView_CheckCardCanGetTodayBuff(int cardId) {
  return Ask<i_i>("TeamPVESys", "CheckCardCanGetTodayBuff", 0, cardId);
}
void TeamPVEFightView_UpdateCardHP(int cardId, int health) {
  Tell<i_i_v>("TeamPVESys", "UpdateCardHP", cardId, health);
}

TeamMysteryDifficultData TeamMysterySys_GetCurMonsterlevel() {
  const Fields fields(AskTable<ltb_o>("TeamMysterySys", "GetCurMonsterlevel"));
  return {.level = fields["level"], .difficult = fields["difficult"]};
}
int TeamMysterySys_GetCurChapterStar() { return Ask<ltb_i>("TeamMysterySys", "GetCurChapterStar", 1); }
int TeamMysterySys_GetCurChapterID() { return Ask<ltb_i>("TeamMysterySys", "GetCurChapterID", 0); }
int TeamMysterySys_GetLeftReviveTime(int64_t rid) {
  return Ask<l_i>("TeamMysterySys", "GetLockstepPlayerLeftReviveTime", 0, rid);
}
void TeamMysterySys_StartReplay(const std::string& replay) { Tell<ltb_s_v>("TeamMysterySys", "StartPlayBack", replay); }

}  // namespace brelm::CSCallLua
