#include "combat/damage/HitFxMgr.h"

#include <algorithm>
#include <list>
#include <string>
#include <utility>

#include "actors/BaseSceneActor.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "core/files/JsonMgr.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/systems/ICoreSystem.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/data/Json.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "math/Integers.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"
#include "schema/enums/MapKind.h"
#include "view/effects/LooseEffects.h"

namespace brelm {
namespace {

constexpr int kSparkLifeTime = 2002004;
constexpr int kHitFxExecuteOrder = 210;
constexpr int kActivationsPerFrame = 2, kLightsPerFrame = 2;

/// The kinds of highlight that blows give, and the two strengths of the first.
constexpr int kHitFlash = 0, kBlockFlash = 4;
constexpr int kNormalHit = 0, kFatalHit = 1;

}  // namespace

void HitFxMgr::Init() {
  SetExecuteOrder(SystemModuleType::Updateable, kHitFxExecuteOrder);
  if (!m_rootTrans) {
    const Ptr<SceneObject> root = SceneObject::create("HitFxRoot");
    SceneSet::keep(root);
    m_rootTrans = root->transform();
  }
  m_fxNameSet.clear();
  if (const Json names = JsonMgr::GetJsonObByFileName("HitFxConfig.json"); names.isList()) {
    for (const Json& name : names.items()) m_fxNameSet.add(name.text());
  }
  m_commonFxLifeTime = ConstantsData::GetThousandths(kSparkLifeTime);
  m_grildSize = std::max(ConstantsData::GetValue(EnumConstants::HitFx_CellSize), 0.5f);
}

void HitFxMgr::PreLoad() {
  if (CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  // Below 0 where none is set: then nothing is loaded in advance.
  const int count = SceneActorShowCtrlSys::Instance()->GetCountLimit(CountLimit::HitFx);
  for (const std::string& name : m_fxNameSet) PreLoadHitFx(name, count);
  PreLoadHitFx(kBlockFx, 2);
  PreLoadHitFx(kBlockBreakFx, 2);
}

void HitFxMgr::PreLoadHitFx(const std::string& name, int count) {
  const InitializeInstanceCallback onLoaded =
      weakly(this, [this, name](const Ptr<InstanceObject>& instance, const Ptr<Object>&) { OnLoaded(instance, name); });
  const HitFxTask* known = m_fxTaskDic.get(name);
  const int there = known ? static_cast<int>(known->m_cacheList.size() + known->m_taskList.size()) : 0;
  for (int i = there; i < count; ++i)
    ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, name, onLoaded);
}

void HitFxMgr::OnLoaded(const Ptr<InstanceObject>& instance, const std::string& name) {
  if (!instance || !instance->m_GameObject) return;
  const Ptr<SceneObject> spark = instance->m_GameObject;
  BrelmTools::SetParent(spark->transform(), m_rootTrans);
  spark->setActive(false);
  HitFxTask& task = m_fxTaskDic[name];
  task.m_fxLifeTime = name == kBlockFx ? 2.0f : name == kBlockBreakFx ? 5.0f : m_commonFxLifeTime;
  task.m_cacheList.push_back({instance, spark->transform(), spark->componentInChildren<ParticleSystem>(true)});
}

int HitFxMgr::CellOf(const Vector3& position) const {
  return RoundHalfEven<int32_t>(position.x / m_grildSize) << 16 |
         (RoundHalfEven<int32_t>(position.z / m_grildSize) & 0xFFFF);
}

void HitFxMgr::AddHitFx(const std::string& name, const Vector3& position, const Rotation& rotation, bool forceAdd) {
  HitFxTask* task = m_fxTaskDic.get(name);
  const int cell = CellOf(position);
  if (!task || std::ranges::count(task->m_taskList, cell, &HitFxTaskItem::m_posKey) > 0) return;
  std::list<HitFxTaskItem>& running = task->m_taskList;
  if (!task->m_cacheList.empty()) {
    running.splice(running.end(), task->m_cacheList, std::prev(task->m_cacheList.end()));
  } else {
    const bool isHalfOver = !running.empty() && running.front().m_endTime - Clock::realTime() <= task->m_fxLifeTime / 2;
    if (!isHalfOver) m_canAddHitFx = false;
    if (running.empty() || (!isHalfOver && !forceAdd)) return;
    running.splice(running.end(), running, running.begin());
    if (const Ptr<ParticleSystem>& particles = running.back().m_rootPS) {
      particles->simulate(0);
      particles->play();
    }
  }
  HitFxTaskItem& item = running.back();
  item.m_posKey = cell;
  item.m_endTime = Clock::realTime() + task->m_fxLifeTime;
  item.m_trans->setLocalPosition(position);
  item.m_trans->setLocalRotation(rotation);
}

void HitFxMgr::AddHitLight(BaseSceneActor* actor, SceneActor* attacker, bool isKillLight, bool isBlockLight) {
  m_hitLightQueue.push_back({actor, attacker, isKillLight, isBlockLight});
}

void HitFxMgr::Update() {
  UpdateSparks();
  UpdateLights();
}

void HitFxMgr::UpdateSparks() {
  m_canAddHitFx = true;
  const double now = Clock::realTime();
  int activated = 0;
  for (auto& [name, task] : m_fxTaskDic) {
    for (auto next = task.m_taskList.begin(); next != task.m_taskList.end();) {
      const auto item = next++;
      if (item->m_endTime <= now) {
        item->m_needActive = true;
        BrelmTools::SetActive(item->m_trans, false);
        task.m_cacheList.splice(task.m_cacheList.end(), task.m_taskList, item);
        continue;
      }
      if (std::exchange(item->m_needActive, false)) {
        BrelmTools::SetActive(item->m_trans, true);
        ++activated;
      }
      // Every further kind still gets its first.
      if (activated >= kActivationsPerFrame) break;
    }
  }
}

void HitFxMgr::UpdateLights() {
  const Constants& times = Constants::Shared();
  for (int i = 0; i < kLightsPerFrame && !m_hitLightQueue.empty(); ++i) {
    const HitLightData light = std::move(m_hitLightQueue.front());
    m_hitLightQueue.pop_front();
    if (!light.m_actor || !light.m_actor->m_isInView()) continue;
    HighLightEvent flash;
    flash.m_target = HighLightEvent::Body;
    flash.m_attacker = light.m_attacker;
    if (light.m_isBlockLight && !light.m_isKillLight) {
      flash.m_type = kBlockFlash;
      flash.m_time = times.m_blockHitEffectTime;
    } else {
      flash.m_type = kHitFlash;
      flash.m_hitType = light.m_isKillLight ? kFatalHit : kNormalHit;
      flash.m_time = light.m_isKillLight ? times.m_fatalHitEffectTime : times.m_normalHitEffectTime;
    }
    light.m_actor->HandleHightLightEvent(flash);
  }
}

void HitFxMgr::Clear() {
  for (auto& [name, task] : m_fxTaskDic) {
    task.m_cacheList.splice(task.m_cacheList.end(), task.m_taskList);
    for (const HitFxTaskItem& item : task.m_cacheList) ResourceMgr::DestroyInstance(item.m_inst);
  }
  m_fxTaskDic.clear();
  m_hitLightQueue.clear();
  m_canAddHitFx = true;
}

}  // namespace brelm
