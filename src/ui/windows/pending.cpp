#include "ui/BrelmUIManager.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

void BrelmUIManager::Init() {
  pending("BrelmUIManager::Init");
  m_bInstance = true;
  m_InitDone = true;
}
void BrelmWindowMgr::Init() {
  pending("BrelmWindowMgr::Init");
  m_InitDone = true;
}

void BrelmWindowMgr::Dispose() { TCoreSystem::Dispose(); }

}  // namespace brelm
