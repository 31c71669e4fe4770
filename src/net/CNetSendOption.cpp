/*
 * Starts the blocking time at the value `CNetSys` holds, 0 without an instance.
 */
#include "net/CNetSendOption.h"

#include "net/CNetSys.h"

namespace brelm {

CNetSendOption::CNetSendOption() : m_startBlock(CNetSys::BlockTime()) {}

}  // namespace brelm
