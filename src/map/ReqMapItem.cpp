#include "battle/GamePassState.h"
#include "schema/map/map_file.h"

namespace brelm {

const Ptr<GamePassState>& ReqMapItem::GetState() {
  if (!m_hasCreate) {
    m_state = make<GamePassState>(m_pass, m_batch);
    m_hasCreate = true;
  }
  return m_state;
}

}  // namespace brelm
