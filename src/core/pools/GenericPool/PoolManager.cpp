/*
 * Finds or makes the pool for a run-time type and passes objects through it. Both directions end
 * in `RowOf`, which adds a row when a type is first seen. A row that began with a returned object
 * has no way to construct more, so it keeps a learner until a `GetObject` call brings the create
 * function.
 */
#include "core/pools/GenericPool/PoolManager.h"

#include "engine/base/TypeRegistry.h"

namespace brelm::GenericPool {
namespace {

// Template arguments are cut off first, so that colons inside them do not count: `a::B<c::D>`
// gives `B`.
std::string shortName(const char* typeName) {
  const std::string name = readableName(typeName);
  const std::string_view plain = std::string_view(name).substr(0, name.find('<'));
  return std::string(plain.substr(plain.rfind(':') + 1));
}

}  // namespace

PooledType PooledType::Of(const Object& object) {
  if (dynamic_cast<const Box*>(&object)) {
    throw InvalidArgument("Generic ObjetPool cannot create a ValueType Version");
  }
  return {typeid(object), dynamic_cast<const IPoolable*>(&object) != nullptr, nullptr};
}

Ptr<Object> PooledTypeUser::CreateOne() const {
  if (type.create) return type.create();
  const TypeInfo* info = TypeRegistry::find(type.type);
  if (!info) throw InvalidOperation("Nothing is known of how to make a " + readableName(type.type.name()));
  return info->create();
}

PoolManager& PoolManager::Instance() {
  auto& instance = processState<std::unique_ptr<PoolManager>>();
  if (!instance) instance = std::make_unique<PoolManager>();
  return *instance;
}

void PoolManager::Dispose() {
  ShutdownAllPoolsAndClean();
  auto& instance = processState<std::unique_ptr<PoolManager>>();
  // The reset deletes this very object, so no member may be touched after it. A manager held
  // elsewhere only loses its pools.
  if (instance.get() == this) instance.reset();
}

Ptr<Object> PoolManager::GetObject(const PooledType& t) {
  Row& row = RowOf(t);
  // The exchange clears the learner, so a pool is taught once only.
  if (row.learner && t.create) std::exchange(row.learner, nullptr)->type.create = t.create;
  // The extra pointer keeps the pool alive during the call, even if making the object replaces or
  // clears the row.
  return Ptr<IObjectPool>(row.pool)->GetObject();
}

bool PoolManager::ReturnObject(const Ptr<Object>& o) {
  if (!o) return false;
  const Row* row = poolDict.get(typeid(*o));
  return Ptr<IObjectPool>((row ? *row : RowOf(PooledType::Of(*o))).pool)->ReturnObject(o);
}

Ptr<IObjectPool> PoolManager::GetPool(const PooledType& t) { return RowOf(t).pool; }

PoolManager::Row& PoolManager::RowOf(const PooledType& t) {
  if (Row* row = poolDict.get(t.type)) return *row;
  // Made before the row is inserted: if this throws, no row with an empty pool is left behind.
  const Ptr<IObjectPool> pool = CreateCommonPool(t);
  Row& row = poolDict[t.type];
  row.pool = pool;
  if (!t.create) row.learner = dynamic_cast<PooledTypeUser*>(pool.raw());
  return row;
}

bool PoolManager::ContainsPoolForType(std::type_index t) const { return poolDict.contains(t); }

void PoolManager::RegisterPool(std::type_index t, const Ptr<IObjectPool>& pool) {
  if (poolDict.contains(t)) {
    Logger::Warning(
        concat("pool for t:", shortName(t.name()), " exist, now replace it with ", shortName(typeid(*pool).name())));
  }
  // A whole new row also drops the old learner, which points into the pool being replaced.
  poolDict[t] = Row{pool, nullptr};
}

Ptr<IObjectPool> PoolManager::CreateCommonPool(const PooledType& t) { return make<CommonPool<ObjectPool<Object>>>(t); }

void PoolManager::ShutdownAllPoolsAndClean() {
  // Other holders may keep a pool after its row is gone, so each is emptied first.
  for (const auto& [type, row] : poolDict) row.pool->Shutdown();
  poolDict.clear();
}

}  // namespace brelm::GenericPool
