#pragma once
#include "Ground.h"

namespace brelm {

struct ReqMapItem;

/// One concern of a map's battle: its flow, its props, its triggers. The scripts' map manager creates those that a map
/// needs and takes them through these steps:
///
///   Init, PreEnter, Enter or QuickEnter, Update every frame, BeforeUnLoadScene, Leave, Release
class BaseSceneComponent : public Object {
 public:
  /// Once, right after creation.
  virtual void Init() { hasInit_ = true; }
  virtual void Release() {}
  /// The map's data is there.
  virtual void PreEnter() {}
  /// Starts the battle on a scene that is entered again, without loading.
  virtual void QuickEnter() {}
  virtual void Enter() {}
  /// Undoes all that entering has registered.
  virtual void Leave() {}
  virtual void Update() {}
  /// Back to how it was after `PreEnter`.
  virtual void Reset() {}
  virtual void BeforeUnLoadScene() {}
  /// Whether it wants `Update`.
  virtual bool isUpdate() const = 0;
  /// Receives a point of the map whose kind names this class.
  virtual void AddData(const Ptr<ReqMapItem>&) {}

  bool m_hasInit() const { return hasInit_; }

 private:
  bool hasInit_ = false;
};

}  // namespace brelm
