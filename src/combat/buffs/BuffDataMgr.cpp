#include "combat/buffs/BuffDataMgr.h"

#include <algorithm>
#include <string>

#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffUtil.h"
#include "combat/buffs/CBuffFx.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/preload/PreloadResourceCollector.h"
#include "resources/textures/TextureManager.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/enums/MapKind.h"
#include "schema/tables/buffs.h"
#include "view/audio/AudioSys.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

constexpr int kDeepestPreload = 3;

void preloadBuffAssets(const ResBuff& row, const BuffFxCacheData& shown, PreloadResourceCollector* collector) {
  const auto warm = [collector](const std::string& path) {
    collector ? collector->Collect2PreWarm(path, 1) : PrefabLoaderManager::Instance()->PreWarmInstance(path, 1, false);
  };
  if (!row.buffIco.empty()) TextureManager::Instance()->LoadTextureAsync(row.buffIco.str(), nullptr);
  for (const auto& sound : row.buffsound) {
    if (sound.empty()) continue;
    collector ? collector->PreLoadSound(sound) : AudioSys::Instance()->PreLoadAudio(sound, 1);
  }
  for (const CBuffFx& fx : shown.m_buffFxList) {
    warm(ResourceMgr::GetRessTypePath(RessType::RT_SkillItem, fx.m_fxName));
    warm(ResourceMgr::GetRessTypePathWithoutSuffix(RessType::RT_SkillItem, fx.m_fxName) +
         QualitySys::GetResPathLastNameByQualtiyTypeAndLevel(QualityType::ParticleQuality, QualityLevel::Low));
  }
  for (const CBuffUIFx& fx : shown.m_buffUIFxList) warm(ResourceMgr::GetRessTypePath(RessType::RT_Uifx, fx.m_fxName));
}

}  // namespace

Ptr<Buff> BuffDataMgr::GetBuff(int buffID, const ActorBuffAddEvent& evtData, int nValue) {
  List<Ptr<Buff>>& pool = m_buffDataCache[buffID];
  if (pool.empty()) return MakeBuff(buffID, evtData, nValue);
  const Ptr<Buff> buff = pool.back();
  pool.pop_back();
  buff->AttachPlayerData(++m_curBuffSeq, evtData, nValue, false);
  return buff;
}

Ptr<Buff> BuffDataMgr::MakeBuff(int buffID, const ActorBuffAddEvent& evtData, int nValue) {
  const Ptr<Buff> buff = make<Buff>(++m_curBuffSeq);
  buff->Init(++m_curBuffSeq, buffID, evtData, nValue);
  return buff;
}

void BuffDataMgr::StoreBuff(const Ptr<Buff>& buffData) {
  buffData->Release();
  m_buffDataCache[buffData->m_id].add(buffData);
}

int BuffDataMgr::PooledCount(int buffID) const {
  return m_buffDataCache.contains(buffID) ? m_buffDataCache.at(buffID).count() : 0;
}

Ptr<BuffFxCacheData> BuffDataMgr::GetBuffFxData(const ResBuff& resBuff) {
  Ptr<BuffFxCacheData>& cached = m_buffFxCache[resBuff.ID];
  if (!cached) cached = make<BuffFxCacheData>(resBuff);
  return cached;
}

void BuffDataMgr::FillPool(int buffID, int count) {
  while (PooledCount(buffID) < count) {
    const Ptr<Buff> buff = MakeBuff(buffID, {}, 0);
    m_buffDataCache[buffID].add(buff);
  }
}

void BuffDataMgr::PreloadBuff(int buffID, int num, int depth, PreloadResourceCollector* c) {
  if (depth > kDeepestPreload || CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  FillPool(buffID, std::max(num, 1));
  const Ptr<Buff> sample = m_buffDataCache[buffID][0];
  if (!sample->m_resBuff) return;
  preloadBuffAssets(sample->Row(), *GetBuffFxData(sample->Row()), c);
  if (CBuffArea(sample->Row()).m_type != BuffAreaType::BAT_None) FillPool(buffID, NestedBuff::kForACrowd);
  PreloadNested(*sample, depth, c);
}

void BuffDataMgr::PreloadNested(const Buff& sample, int depth, PreloadResourceCollector* collector) {
  for (const Ptr<BaseBuff>& effect : sample.m_buffEffectList()) {
    bool hasNested = false;
    for (const auto& [id, count] : effect->NestedBuffs()) {
      if (id <= 0) continue;
      PreloadBuff(id, count, depth + 1, collector);
      hasNested = true;
    }
    // Each effect that brings buffs goes one level deeper, and a row that adjusts skills has nothing after that.
    if (effect->m_effectValueType() == BuffEffectType::BUF_SkillAdjust) return;
    depth += hasNested;
  }
}

void BuffDataMgr::Clear() {
  m_buffDataCache.clear();
  m_buffFxCache.clear();
}

}  // namespace brelm
