#pragma once
#include "Ground.h"

namespace engine {
class ScriptTable;
}

/// Texts by their names, as scripts hand them over.
namespace brelm::BrelmTools {

/// None while there are no scripts.
Ptr<ScriptTable> DictToLuaTB(const OrderedMap<std::string, std::string>& dicParams);
/// Throws InvalidArgument for two keys that read the same.
OrderedMap<std::string, std::string> LuaTBToDict(const Ptr<ScriptTable>& luaParams);

}  // namespace brelm::BrelmTools
