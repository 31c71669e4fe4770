#pragma once
#include "core/systems/TCoreSystem.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

class Buff;
class PreloadResourceCollector;
struct ActorBuffAddEvent;
struct BuffFxCacheData;

/// Lends out buffs, the one stored last first, and keeps what each buff id shows.
class BuffDataMgr : public TCoreSystem<BuffDataMgr> {
 public:
  /// Attached to the request, with a new sequence number.
  Ptr<Buff> GetBuff(int buffID, const ActorBuffAddEvent& evtData, int nValue);
  void StoreBuff(const Ptr<Buff>& buffData);
  /// The same object for every effect of that buff id.
  Ptr<BuffFxCacheData> GetBuffFxData(const ResBuff& resBuff);
  /// Fills the pool and asks for icon, sounds and effects, also of the buffs that this one adds, up to depth 3. With a
  /// collector the assets are only noted there.
  void PreloadBuff(int buffID, int num, int depth = 0, PreloadResourceCollector* c = nullptr);
  int PooledCount(int buffID) const;
  /// Empties the pools. The sequence numbers go on.
  void Clear();

  void Init() override {}

 private:
  Ptr<Buff> MakeBuff(int buffID, const ActorBuffAddEvent& evtData, int nValue);
  void FillPool(int buffID, int count);
  void PreloadNested(const Buff& sample, int depth, PreloadResourceCollector* collector);

  int m_curBuffSeq = 0;
  OrderedMap<int, List<Ptr<Buff>>> m_buffDataCache;
  OrderedMap<int, Ptr<BuffFxCacheData>> m_buffFxCache;
};

}  // namespace brelm
