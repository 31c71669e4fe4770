/*
 * Notes used resource paths in the editor; the second set grows only while recording for maps is
 * on.
 */
#include "tools/ResoureceRecord.h"

#include "engine/device/DeviceFacts.h"

namespace brelm {

void ResoureceRecord::Record(const std::string& path) {
  if (!DeviceFacts::current().isEditor()) return;
  State& state = Shared();
  state.used.add(path);
  if (state.canRecordMap) state.notPreloaded.add(path);
}

}  // namespace brelm
