/*
 * Hands each caller a new, default-built CorvelPayparams, which the header only declares.
 */
#include "sdk/channels/HalvernServices.h"

#include "schema/wire/shops.h"

namespace brelm {

Ptr<CorvelPayparams> CorvelMgr::GetPayParams() { return make<CorvelPayparams>(); }

}  // namespace brelm
