#pragma once
#include <mutex>

#include "Ground.h"

namespace brelm {

/// A locked chain of free records that each keep one T. The record returned last is fetched first.
///
/// The pool doubles up to its greatest size; beyond that it makes records that do not belong to it.
template <class T>
class ObjectsPool {
 public:
  class ObjectPoolInstance : public Object {
   public:
    explicit ObjectPoolInstance(bool isFromPool) : IsFromPool(isFromPool) {}
    /// Made when it is first asked for and kept with the record.
    const Ptr<T>& Value() {
      if (!instance.raw()) instance = make<T>();
      return instance;
    }
    void SetNext(const Ptr<ObjectPoolInstance>& _next) { next = _next; }
    const Ptr<ObjectPoolInstance>& GetNext() const { return next; }

    bool IsInUse = false;
    const bool IsFromPool;

   private:
    friend class ObjectsPool;
    Ptr<T> instance;
    Ptr<ObjectPoolInstance> next;
  };

  /// Sizes below 1 stand for 1024 records at most and 5 to begin with.
  ObjectsPool(int maxSize, int size) : MaxSize(maxSize < 1 ? kMaxSize : maxSize) {
    InitFreeList(size < 1 ? kSize : size);
  }
  explicit ObjectsPool(int size) : ObjectsPool(0, size) {}

  Ptr<ObjectPoolInstance> Fetch() {
    const std::lock_guard lock(SyncRoot());
    if (!curAvailableInst) Expand();
    const Ptr<ObjectPoolInstance> fetched = curAvailableInst;
    fetched->IsInUse = true;
    curAvailableInst = fetched->GetNext();
    fetched->SetNext(nullptr);
    return fetched;
  }

  void Return(const Ptr<ObjectPoolInstance>& instance) {
    const std::lock_guard lock(SyncRoot());
    if (instance->instance.raw()) instance->instance.raw()->endLife();
    instance->IsInUse = false;
    instance->SetNext(curAvailableInst);
    curAvailableInst = instance;
  }

  /// The pool never gives memory back.
  void Shrink() {}
  int Size() const { return freeList.count(); }

 private:
  static constexpr int kSize = 5, kMaxSize = 1024;

  /// One lock for all pools of the same type.
  static std::mutex& SyncRoot() {
    struct Lock {
      std::mutex mutex;
    };
    return processState<Lock>().mutex;
  }

  void Expand() {
    if (Size() < MaxSize) {
      InitFreeList(std::min(2 * Size(), MaxSize));
    } else {
      curAvailableInst = make<ObjectPoolInstance>(false);
    }
  }

  /// Chains new records up to the given length of the list.
  void InitFreeList(int len) {
    const int offSet = Size();
    while (Size() < len) freeList.add(make<ObjectPoolInstance>(true));
    for (int i = offSet; i + 1 < len; ++i) freeList[i]->SetNext(freeList[i + 1]);
    curAvailableInst = freeList[offSet];
  }

  List<Ptr<ObjectPoolInstance>> freeList;
  Ptr<ObjectPoolInstance> curAvailableInst;
  const int MaxSize;
};

}  // namespace brelm
