#pragma once
// Small steps that the creators share.
#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/states/machines/ActorMachineType.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"

namespace brelm {

inline Vector3 scaleOf(const ReqMapItem& point) { return point.m_scale ? vectorOf(point.m_scale) : Vector3::one; }

inline void placeAt(CreateActorParam& param, const ReqMapItem& point) {
  param.m_position = vectorOf(point.m_position);
  param.m_rotation = vectorOf(point.m_rotation);
  param.m_scale = scaleOf(point);
}

inline Ptr<CreateCardParam> newCardParam(CampType camp = CampType::GreenCamp) {
  const auto param = make<CreateCardParam>();
  param->m_pointType = PointType::PT_Player;
  param->m_controllerType = ActorControllerType::CARD_CONTROLLER;
  param->m_machineType = ActorMachineType::CARDACTOR_MACHINE;
  param->m_campType = camp;
  return param;
}

/// A card without a role of its own goes by its model.
inline void setRole(CreateCardParam& param, int roleID) {
  param.m_roleID = roleID >= 1 ? static_cast<uint32_t>(roleID) : param.m_PrefabID;
}

/// Sets up a new actor's display side without waiting for the show rules. nullptr when that was the end of it.
template <class Actor>
Actor* showAtOnce(Actor* actor, bool isDynamic = false, bool isShow = true) {
  const LifePtr<Actor> alive = actor;
  const bool isSetUp =
      guard([&] { GameActorMgr::Instance()->actorViewSightContainer->DynamicInitOnCreate(actor, isDynamic, isShow); });
  if (!isSetUp) GameActorMgrHelper::Instance()->OnActorDestroy(alive);
  return alive;
}

}  // namespace brelm
