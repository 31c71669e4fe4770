#include "tables/TableLoader.h"

namespace brelm {

Ptr<TableLoader> TableLoader::Instance() { return make<TableLoader>(); }

Ptr<Object> TableLoader::GetEntry(int, const char*) {
  pending("TableLoader::GetEntry");
  return nullptr;
}

}  // namespace brelm
