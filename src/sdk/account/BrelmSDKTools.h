#pragma once

#include "engine/scene/Component.h"

namespace brelm {

enum class GameDataConfig : int32_t {
  eGameID,
  eType,
  ePackageName,
  eLoginChannel,
  ePayChannel,
  eVersionCode,
  eVersionName,
  Config_Max
};

/// The helper below the account service's manager.
class BrelmSDKTools : public Component {
 public:
  static Ptr<BrelmSDKTools> Instance();
  std::string GetGameDataConfigByType(GameDataConfig kind) const;
};

}  // namespace brelm
