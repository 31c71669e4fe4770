#include "tables/TableLoader.h"

namespace brelm {

Ptr<TableLoader> TableLoader::Instance() { return make<TableLoader>(); }

Ptr<Record> TableLoader::GetEntry(int, const char*) {
  pending("TableLoader::GetEntry");
  return nullptr;
}

}  // namespace brelm
