#pragma once
#include <optional>
#include <string_view>

#include "Ground.h"
#include "engine/base/Ptr.h"

namespace brelm {

struct CSPackage;
struct FrameSyncItem;
struct SCPackage;

/// The bytes of lockstep actions on the battle link.
///
///   out:  index (16 bits), 6, action type, [role index,] fields
///   in:                       action type, [role index,] fields
///
/// What clients send is written field by field, see LEStream.h. What only the server sends is an encoded FrameAction.
/// Failures are logged and give no result; only a message that ends before its fields do throws, as ILEStream does.
/// `Pack` runs on the link's send thread and `UnPack` on its receive thread.
class LSStream {
 public:
  static std::optional<std::string> Pack(const Ptr<CSPackage>& pack, uint16_t index);
  /// As a push of the game server would be. The index serves the log.
  static Ptr<SCPackage> UnPack(std::string_view data, int offset, int length, int index);
  /// The window holds what follows the action type.
  static Ptr<FrameSyncItem> UnPackAction(int action, std::string_view data, int offset, int length);

  /// Looks up the local player's index in the battle, and leaves it where `Pack` finds it. Main thread only.
  static uint8_t _GetRoleIndex();

 private:
  static Ptr<FrameSyncItem> _R_Server(int action, std::string_view data, int offset, int length);
};

}  // namespace brelm
