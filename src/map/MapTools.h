#pragma once
#include <string>
#include <typeindex>

#include "battle/BaseSceneComponent.h"

namespace brelm {

/// What there is to know about the current map, mostly from the scripts, and what has to be done when maps change.
class MapTools {
 public:
  // ---- -1 where the scripts cannot say
  static int GetCurrentMapId();
  static int GetCurrentMapType();
  static int GetCurrentGamePlayID();
  /// A BranchPassType; 0 where the scripts cannot say.
  static int GetPassType();

  static bool IsInCity();
  static bool GetIsInSaftyArea();
  /// Here the server decides what happens.
  static bool isStateSync();
  static bool isWordBossBattleArea();
  /// By the name of the scripts' function that knows.
  static bool GetBoolenMapPropValueByFucName(const std::string& function);

  /// The part of the map's battle that is a T, if it has one.
  template <class T>
  static Ptr<T> GetSceneComponentEntity() {
    return as<T>(GetSceneComponent(typeid(T)));
  }

  /// Lets the scripts get ready.
  static void BeforeUnLoadScene();
  /// Tells scripts, observers and the map's data that the scene is left.
  static void LeaveScene();

 private:
  static Ptr<BaseSceneComponent> GetSceneComponent(std::type_index type);
};

}  // namespace brelm
