#pragma once
#include "records/Record.h"
#include "schema/enums/MonsterDataPropertyHelper.h"

namespace brelm {

/// The value of an attribute in a row of `ResMonsterAttr`, `ResMonsterModel` or `ResCardMonsterModel`: the member that
/// bears its name. 0 when the row has no such member.
int64_t GetProperty(const Record& row, MonsterDataPropertyHelper attribute);

}  // namespace brelm
