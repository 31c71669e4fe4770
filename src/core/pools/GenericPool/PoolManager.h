#pragma once
#include <typeindex>

#include "core/pools/GenericPool/ObjectPool.h"

namespace brelm::GenericPool {

/// What the registry must know of a type to run a pool of it.
struct PooledType {
  std::type_index type;
  bool isPoolable;
  /// nullptr when nobody who knows the type has asked yet.
  Ptr<Object> (*create)();

  template <class T>
  static PooledType Of() {
    return {typeid(T), std::is_base_of_v<IPoolable, T>, &Create<T>};
  }
  /// The type of an object, which only registered classes can make more of. Throws InvalidArgument for a value in a
  /// box.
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

/// The part of a common pool that learns how its objects are made.
struct PooledTypeUser {
  explicit PooledTypeUser(const PooledType& t) : type(t) {}
  virtual ~PooledTypeUser() = default;
  /// Throws InvalidOperation when nobody has told and the class is not registered.
  Ptr<Object> CreateOne() const;
  PooledType type;
};

/// A pool for a type that is only known at run time. It clears its objects on their way back when they can be.
template <class Base>
class CommonPool : public Base, public PooledTypeUser {
 public:
  using PooledTypeUser::PooledTypeUser;

 protected:
  Ptr<Object> CreateObject() override { return CreateOne(); }
  void ResetObjectState(const Ptr<Object>& o) override {
    if (type.isPoolable) as<IPoolable>(o)->ResetState();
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
  struct Row {
    Ptr<IObjectPool> pool;
    /// The same pool as long as it cannot make objects of its own.
    PooledTypeUser* learner = nullptr;
  };
  Row& RowOf(const PooledType& t);

  OrderedMap<std::type_index, Row> poolDict;
};

}  // namespace brelm::GenericPool
