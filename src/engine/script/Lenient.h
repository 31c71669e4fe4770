#pragma once

#include "engine/base/Object.h"

namespace engine {

/// A facet of a class whose functions do not mind the kinds of their arguments, as long as they have one form and no
/// defaults: what does not fit counts as 0, false or none. Only where a struct is wanted the call is still refused.
class Lenient : public Object {};

}  // namespace engine
