#include "combat/skills/team/PeerlessTeamEffects.h"

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/ConstantsData.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "view/effects/LooseEffects.h"

namespace brelm {

namespace {

constexpr int kWristFxName = 2007160, kLinkFxName = 2007161, kBoomFxName = 2007162, kFireFxName = 2007163;
/// As it is drawn.
constexpr float kLinkFxLength = 3.252f;

Ptr<Transform> wristOf(const SceneActor& actor, size_t side) {
  const Ptr<ActorTransformCacher> model =
      actor.viewComponent ? actor.viewComponent->m_mainModelComponent->m_transCacher : nullptr;
  if (!model) return nullptr;
  const Ptr<Transform>& grip = side == 0 ? model->bone_RF_L_Weapon : model->bone_RF_R_Weapon;
  return grip ? grip->parent() : nullptr;
}

}  // namespace

PeerlessTeamEffects::PeerlessTeamEffects()
    : m_wristFxStr(ConstantsData::GetStringSymbol(kWristFxName)),
      m_wristLinkFxStr(ConstantsData::GetStringSymbol(kLinkFxName)),
      m_boomFxStr(ConstantsData::GetStringSymbol(kBoomFxName)),
      m_fireFxStr(ConstantsData::GetStringSymbol(kFireFxName)) {}

PeerlessTeamEffects::~PeerlessTeamEffects() = default;

void PeerlessTeamEffects::Resize(Slots& slots, int count) {
  for (int i = count; i < slots.count(); ++i) {
    if (slots[i]) PrefabLoaderManager::Instance()->RecycleInstance(slots[i]);
  }
  slots.resize(static_cast<size_t>(count));
}

bool PeerlessTeamEffects::Fill(Ptr<SceneObject>& slot, const std::string& name, const Ptr<Transform>& parent) {
  if (!slot) slot = ResourceMgr::GetInstantiateAsset(RessType::RT_SkillItem, name, RessStorgeType::RST_Always, parent);
  return bool(slot);
}

void PeerlessTeamEffects::ShowLinks(const Team& team) {
  for (size_t side = 0; side < m_wristFx.size(); ++side) ShowSide(team, side);
}

void PeerlessTeamEffects::ShowSide(const Team& team, size_t side) {
  Resize(m_wristFx[side], team.count());
  Resize(m_linkFx[side], team.count());
  for (int i = 0; i < team.count(); ++i) {
    const Ptr<Transform> wrist = wristOf(*team[i], side), heroes = wristOf(*team[0], side);
    if (!wrist) continue;
    if (Ptr<SceneObject>& glow = m_wristFx[side][i]; Fill(glow, m_wristFxStr, wrist)) {
      glow->transform()->setParent(wrist);
      glow->transform()->setLocalPosition(Vector3::zero);
    } else {
      Log::error("创建手腕特效失败");
    }

    if (i == 0 || !heroes) continue;
    if (Ptr<SceneObject>& link = m_linkFx[side][i]; Fill(link, m_wristLinkFxStr, wrist)) {
      link->setActive(true);
      link->transform()->setParent(nullptr);
      link->transform()->setPosition(wrist->position());
      link->transform()->lookAt(heroes->position());
      link->transform()->setLocalScale(
          {1, 1, Vector3::distance(wrist->position(), heroes->position()) / kLinkFxLength});
    } else {
      Log::error("创建闪电链特效失败");
    }
  }
}

void PeerlessTeamEffects::ShowBoomFx(const Team& team) const {
  for (const SceneActor* actor : team)
    BrelmTools::AddFxInQualitySet(m_boomFxStr, 1, nullptr, actor->GetPosition(), RessType::RT_SkillItem, nullptr,
                                  false);
}

void PeerlessTeamEffects::ShowFireFx(const Team& team) {
  Resize(m_fireFxList, team.count());
  for (int i = 0; i < team.count(); ++i) {
    if (Fill(m_fireFxList[i], m_fireFxStr, nullptr)) m_fireFxList[i]->transform()->setPosition(team[i]->GetPosition());
  }
}

}  // namespace brelm
