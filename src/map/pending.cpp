#include "map/AdditiveSceneMgr.h"
#include "map/collision/MapCollision.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "schema/map/map_file.h"

namespace brelm {

void AdditiveSceneMgr::Init() { pending("AdditiveSceneMgr::Init"); }
void AdditiveSceneMgr::ReleaseAdditiveScene() { pending("AdditiveSceneMgr::ReleaseAdditiveScene"); }
void AdditiveSceneMgr::ResetCurScene() { pending("AdditiveSceneMgr::ResetCurScene"); }

void MapCollision::Load(const Ptr<ReqMap>&) { pending("MapCollision::Load"); }

void MapDatas::Init() { pending("MapDatas::Init"); }
void MapDatas::SetCurrentReqMap(const Ptr<ReqMap>&, const std::string&) { pending("MapDatas::SetCurrentReqMap"); }
void MapDatas::Reset() { pending("MapDatas::Reset"); }
VInt MapDatas::GetMapHeight(const VInt3&) {
  pending("MapDatas::GetMapHeight");
  return {};
}

void MapTools::BeforeUnLoadScene() { pending("MapTools::BeforeUnLoadScene"); }
void MapTools::LeaveScene() { pending("MapTools::LeaveScene"); }

}  // namespace brelm
