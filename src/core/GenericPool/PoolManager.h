#pragma once
#include <typeindex>

#include "core/GenericPool/ObjectPool.h"

namespace brelm::GenericPool {

/// What the registry must know of a type to run a pool of it.
struct PooledType {
  std::type_index type;
  bool isPoolable;
  /// nullptr when nobody who knows the type has asked yet.
  Ptr<Object> (*create)();

  template <class T>
  static PooledType Of() {
    if constexpr (std::is_base_of_v<Object, T>) {
      return {typeid(T), std::is_base_of_v<IPoolable, T>, &Create<T>};
    } else {
      throw InvalidArgument("Generic ObjetPool cannot create a ValueType Version");
    }
  }
  /// The type of an object, which only registered classes can make more of.
  static PooledType Of(const Object& object);

 private:
  template <class T>
  static Ptr<Object> Create() {
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      return make<T>();
    } else {
      throw InvalidOperation("A pool of " + readableName(typeid(T).name()) + " needs a factory");
    }
  }
};

/// One pool for each type, found by the exact run-time type of an object. Pools are made when they are first needed.
class PoolManager {
 public:
  static PoolManager& Instance();
  virtual ~PoolManager() = default;

  template <class T>
  Ptr<T> GetObject() {
    return as<T>(GetObject(PooledType::Of<T>()));
  }
  Ptr<Object> GetObject(const PooledType& t);
  /// False for none; otherwise what the pool says.
  bool ReturnObject(const Ptr<Object>& o);

  Ptr<IObjectPool> GetPool(const PooledType& t);
  template <class T>
  Ptr<IObjectPool> GetPool() {
    return GetPool(PooledType::Of<T>());
  }
  bool ContainsPoolForType(std::type_index t) const;
  /// Replaces an earlier pool of the type, whose idle objects are forgotten.
  void RegisterPool(std::type_index t, const Ptr<IObjectPool>& pool);
  /// A new pool that is not registered; its objects are cleared on their way back when they can be.
  virtual Ptr<IObjectPool> CreateCommonPool(const PooledType& t);

  void ShutdownAllPoolsAndClean();
  /// Ends this manager: the next `Instance` is a new one without pools.
  void Dispose();

 private:
  class CommonPool;
  struct Row {
    Ptr<IObjectPool> pool;
    /// The same pool as long as it cannot make objects of its own.
    CommonPool* learner = nullptr;
  };
  Row& RowOf(const PooledType& t);

  OrderedMap<std::type_index, Row> poolDict;
};

}  // namespace brelm::GenericPool
