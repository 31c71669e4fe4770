/*
 * Gives the table loader's calls bodies that pass their own names to pending and load nothing. The
 * load thread works through process state: Run posts a task to the main thread that sets the flag,
 * and CheckLoadFinished reads it.
 */
#include "engine/base/Threads.h"
#include "tables/CLoadThread.h"
#include "tables/TableLoader.h"

namespace brelm {

Ptr<TableLoader> TableLoader::Instance() { return make<TableLoader>(); }

Ptr<Record> TableLoader::GetEntry(int, const char*) {
  pending("TableLoader::GetEntry");
  return nullptr;
}

void TableLoader::InitConfigRule(bool) { pending("TableLoader::InitConfigRule"); }
void TableLoader::InitPreLoadConfig() { pending("TableLoader::InitPreLoadConfig"); }
void TableLoader::PreloadLuaTable() { pending("TableLoader::PreloadLuaTable"); }
void TableLoader::Release() { pending("TableLoader::Release"); }

namespace {
// Kept for the process and not in a CLoadThread, so all instances share one answer.
struct LoadThread {
  bool isFinished = false;
};
}  // namespace

void CLoadThread::Run() {
  pending("CLoadThread::Run");
  // Never in the same frame, as with a thread.
  MainThread::post([] { processState<LoadThread>().isFinished = true; });
}
bool CLoadThread::CheckLoadFinished() const { return processState<LoadThread>().isFinished; }

}  // namespace brelm
