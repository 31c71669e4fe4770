/*
 * Passes a system's name to `pending` in doubled form: `Foo` becomes `Foo::Foo`.
 */
#include "core/systems/MissingSystem.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

}  // namespace brelm
