/*
 * Looks up the table row for a collection actor and, for PvP, the text of the buff it gives to its
 * collector.
 */
#include "actors/data/CollectionData.h"

#include "schema/tables/buffs.h"
#include "schema/tables/items.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

/// It need not have a row, and never gives a buff.
constexpr int kPlainCollectionID = 100;
constexpr int kFallbackCollectionID = 1;
/// `ResCollectionItem.actionType`
constexpr int kBuffForCollector = 6;

}  // namespace

void CollectionData::SetData(int collectionID, bool isPvp) {
  m_gatherTime = 0;
  m_pos = collectionID;
  m_collectionTable = TableLoader::Instance()->GetEntry<ResCollectionItemList>(collectionID);
  // Leaves before the error and the fallback, so for this id the row may be null.
  if (collectionID == kPlainCollectionID) return;
  if (!m_collectionTable) {
    // `m_pos` still holds the id asked for, so it can differ from the id of the row in use.
    Log::error(concat("ResCollectionItem  is invalid key :", collectionID));
    m_collectionTable = TableLoader::Instance()->GetEntry<ResCollectionItemList>(kFallbackCollectionID);
  }
  if (!isPvp) return;
  // The row is tested again because the fallback may be missing too.
  const bool givesBuff =
      m_collectionTable && m_collectionTable->actionType == kBuffForCollector && !m_collectionTable->actionPar.empty();
  m_buffEffectName = GetBuffEffectName(givesBuff ? m_collectionTable->actionPar[0] : 0);
}

std::string CollectionData::GetBuffEffectName(int buffID) {
  const Ptr<ResBuff> buff = TableHelper::GetResBuff(buffID);
  if (!buff) return {};
  // A buff without effects asks for effect 0.
  const Ptr<ResBuffEffect> effect = TableHelper::GetResBuffEffect(buff->buffEffect.empty() ? 0 : buff->buffEffect[0]);
  return effect ? effect->description.str() : std::string();
}

}  // namespace brelm
