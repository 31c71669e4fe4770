/*
 * Bodies for three members of CRideNetSys that only call `pending` with their own name; the query
 * then returns 0.
 */
#include "net/CRideNetSys.h"

namespace brelm {

int CRideNetSys::m_curCanRideID() {
  pending("CRideNetSys::m_curCanRideID");
  return {};
}
void CRideNetSys::SendRideEventToServer(int, bool) { pending("CRideNetSys::SendRideEventToServer"); }
void CRideNetSys::Init() { pending("CRideNetSys::Init"); }

}  // namespace brelm
