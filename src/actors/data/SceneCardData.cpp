/*
 * Builds the data of a player in a shared scene from two messages: the notice of who entered and
 * where, and the short role info with name, level and titles. The card comes from the notice, or
 * from defaults when it has none. Its row in the card table then gives the monster and role IDs,
 * so m_id has to be set before that lookup.
 */
#include "actors/data/SceneCardData.h"

#include "schema/tables/cards.h"
#include "schema/tables/weapons.h"
#include "schema/wire/main_city.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_items.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

/// What is shown for a player who is reported without a card.
constexpr int kDefaultCardID = 1001, kDefaultSuitID = 10010;

}  // namespace

SceneCardData::SceneCardData(const ActivityViewNotify& viewEnterNotify, const RoleInfoSimpleItem& simpleInfo) {
  m_ID = viewEnterNotify.rid;
  // Positions arrive as whole hundredths: an x of 1250 becomes 12.5. The casts come before the
  // division, so the fraction survives.
  m_pos = Vector3(static_cast<float>(viewEnterNotify.x), static_cast<float>(viewEnterNotify.y),
                  static_cast<float>(viewEnterNotify.z)) /
          100;
  m_name = simpleInfo.name.str();
  m_LV = simpleInfo.level;
  m_titleID = simpleInfo.title;
  m_ufightTitle = simpleInfo.u_fight_title;
  if (simpleInfo.position) m_positionID = simpleInfo.position->position;
  if (simpleInfo.main_card) m_emoji = simpleInfo.main_card->emoji;

  if (const Ptr<ViewCardItem>& card = viewEnterNotify.card) {
    m_id = card->id;
    m_level = card->level;
    m_suitID = card->suit;
    // The genes come from the role info, but are taken only if the notice has a card.
    if (simpleInfo.mount) {
      for (const Ptr<MountGene>& gene : simpleInfo.mount->genes) m_rideMountGenes.add(gene->id);
    }
  } else {
    Log::error(concat("body.viewEnterNotify.main_card is null!!! RID: ", m_ID));
    m_id = kDefaultCardID;
    m_level = 1;
    m_suitID = kDefaultSuitID;
    m_mountID = -1;
  }

  const Ptr<ResCardState> row = TableLoader::Instance()->GetEntry<ResCardStateList>(m_id);
  if (!row) Log::error(concat("resMonsterState is null!!! cardID: ", m_id));
  m_monsterID = row ? row->monsterID : kDefaultMonsterID;
  // Uses m_monsterID from the line above when the row is missing or its role_ID is below 1.
  m_roleID = row && row->role_ID >= 1 ? row->role_ID : m_monsterID;
}

int SceneCardData::m_weaponSet() const {
  const Ptr<ResWeapon> weapon = TableHelper::GetResWeapon(m_weapon);
  return weapon ? weapon->set : 0;
}

}  // namespace brelm
