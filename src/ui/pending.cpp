#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/HeadObjectSys.h"

namespace brelm {

void BrelmUIManager::Init() {
  pending("BrelmUIManager::Init");
  m_InitDone = true;
}

void BrelmUIManager::OpenUI(const std::string&, const Ptr<ScriptTable>&) { pending("BrelmUIManager::OpenUI"); }

void BrelmUITools::PlayTweens(const Ptr<Transform>&, bool, bool, bool) { pending("BrelmUITools::PlayTweens"); }
void BrelmUITools::Clear() { pending("BrelmUITools::Clear"); }

void BrelmWindowMgr::Init() {
  pending("BrelmWindowMgr::Init");
  m_InitDone = true;
}
void BrelmWindowMgr::InitWindowConfigDic() { pending("BrelmWindowMgr::InitWindowConfigDic"); }
void BrelmWindowMgr::ClearWindow(bool) { pending("BrelmWindowMgr::ClearWindow"); }
void BrelmWindowMgr::SetWindowStatus(const std::string&, bool, int, const Ptr<Object>&, const Ptr<Transform>&, bool) {
  pending("BrelmWindowMgr::SetWindowStatus");
}

void HeadObjectSys::Init() { pending("HeadObjectSys::Init"); }
void HeadObjectSys::ClearHeadNames() { pending("HeadObjectSys::ClearHeadNames"); }

}  // namespace brelm
