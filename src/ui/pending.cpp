#include "engine/scene/Transform.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/HeadObjectSys.h"

namespace brelm {

void BrelmUIManager::Init() {
  pending("BrelmUIManager::Init");
  m_InitDone = true;
}

void BrelmUITools::PlayTweens(const Ptr<Transform>&, bool, bool, bool) { pending("BrelmUITools::PlayTweens"); }
void BrelmUITools::Clear() { pending("BrelmUITools::Clear"); }

void BrelmWindowMgr::Init() {
  pending("BrelmWindowMgr::Init");
  m_InitDone = true;
}
void BrelmWindowMgr::InitWindowConfigDic() { pending("BrelmWindowMgr::InitWindowConfigDic"); }
void BrelmWindowMgr::ClearWindow(bool) { pending("BrelmWindowMgr::ClearWindow"); }

void HeadObjectSys::Init() { pending("HeadObjectSys::Init"); }
void HeadObjectSys::ClearHeadNames() { pending("HeadObjectSys::ClearHeadNames"); }

}  // namespace brelm
