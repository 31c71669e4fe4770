#include "combat/buffs/BuffDataMgr.h"

#include <algorithm>
#include <string>

#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffAddData.h"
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
#include "schema/tables/damage.h"
#include "schema/tables/shared_records.h"
#include "schema/tables/skills.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioSys.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

constexpr int kDeepestPreload = 3;
/// For buffs that land on many at once.
constexpr int kCrowdPoolSize = 10;

void PreloadBuffAssets(const ResBuff& row, const BuffFxCacheData& shown, PreloadResourceCollector* collector) {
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

template <class Table>
List<Ptr<ResBuffAdd>> BuffsOfAdjustment(int id) {
  const auto row = TableLoader::Instance()->GetEntry<Table>(id);
  return row ? row->Buff : List<Ptr<ResBuffAdd>>();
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
  PreloadBuffAssets(sample->Row(), *GetBuffFxData(sample->Row()), c);
  if (CBuffArea(sample->Row()).m_type != BuffAreaType::BAT_None) FillPool(buffID, kCrowdPoolSize);
  PreloadNested(*sample, depth, c);
}

void BuffDataMgr::PreloadNested(const Buff& sample, int depth, PreloadResourceCollector* collector) {
  const auto nested = [&](int id, int count) {
    if (id > 0) PreloadBuff(id, count, ++depth, collector);
  };
  for (const Ptr<BaseBuff>& effect : sample.m_buffEffectList()) {
    const BuffEffectType kind = effect->m_effectValueType();
    if (kind == BuffEffectType::BUF_AddBuff) nested(effect->m_effectTypeValue, 2);
    if (kind == BuffEffectType::BUF_SkillCastAddBuff) nested(effect->TypeParam(1), kCrowdPoolSize);
    if (kind != BuffEffectType::BUF_ChangeFeature && kind != BuffEffectType::BUF_SkillAdjust) continue;

    effect->InitBuffData(nullptr, nullptr, 0);
    const int id = effect->m_effectValue.scalari();
    if (kind == BuffEffectType::BUF_ChangeFeature) {
      nested(id, 1);
      continue;
    }
    const auto rows = effect->m_effectTypeValue == 1 ? BuffsOfAdjustment<ResSkillDisplayAdjustList>(id)
                                                     : BuffsOfAdjustment<ResDamageAdjustList>(id);
    for (const BuffAddData& added : BuffAddData::FromRows(rows))
      PreloadBuff(added.m_id, kCrowdPoolSize, depth + 1, collector);
    return;
  }
}

void BuffDataMgr::Clear() {
  m_buffDataCache.clear();
  m_buffFxCache.clear();
}

}  // namespace brelm
