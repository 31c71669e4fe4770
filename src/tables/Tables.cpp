/*
 * Registers the name TableLoader with a static property LanguageID, which reads and writes the
 * loader's own value.
 */
#include "tables/Tables.h"

#include "engine/base/TypeRegistry.h"
#include "tables/TableLoader.h"

namespace brelm {

void registerTables() {
  TypeBuilder<TableLoader>("TableLoader")
      .staticProperty(
          "LanguageID", +[] { return TableLoader::LanguageID(); }, +[](int id) { TableLoader::LanguageID() = id; });
}

}  // namespace brelm
