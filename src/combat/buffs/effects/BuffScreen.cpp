#include "combat/buffs/effects/BuffScreen.h"

#include <string>
#include <utility>

#include "actors/SceneActor.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/damage/Fighter.h"
#include "engine/base/SharedLogic.h"

namespace brelm {

void BuffScreen::Show(const BaseBuff& effect, const Look& look) {
  const SharedLogic::ForTheView onlySeen;
  m_wishes.removeIf([&](const Wish& wish) { return wish.first == &effect && wish.second.place == look.place; });
  m_wishes.push_back({&effect, look});
  if (!IsGranted(m_wishes.back())) return;
  m_seen[look.place] = look;
  look.show(true);
}

void BuffScreen::End(const BaseBuff& effect, const std::string& place) {
  if (m_wishes.removeIf([&](const Wish& wish) { return wish.first == &effect && wish.second.place == place; }) > 0)
    FollowCarriers();
}

void BuffScreen::EndAll(const BaseBuff& effect) {
  if (m_wishes.removeIf([&](const Wish& wish) { return wish.first == &effect; }) > 0) FollowCarriers();
}

bool BuffScreen::IsGranted(const Wish& wish) {
  const SceneActor* carrier = wish.first->m_targetCreature;
  return wish.second.isOnlyHeros ? Fighter::IsHero(carrier) : carrier && carrier->IsInSight();
}

void BuffScreen::FollowCarriers() {
  const SharedLogic::ForTheView onlySeen;
  OrderedMap<std::string, Look> now;
  for (const Wish& wish : m_wishes) {
    if (IsGranted(wish)) now[wish.second.place] = wish.second;
  }
  const auto before = std::exchange(m_seen, now);
  for (const auto& [place, look] : before) {
    if (!now.contains(place)) look.show(false);
  }
  for (const auto& [place, look] : now) {
    if (!before.contains(place) || before.at(place).name != look.name) look.show(true);
  }
}

}  // namespace brelm
