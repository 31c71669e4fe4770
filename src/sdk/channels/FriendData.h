#pragma once
#include "Ground.h"

namespace brelm {

/// A friend on the publisher's platform.
class FriendData : public Object {
 public:
  std::string openid, name, channelName, picture_url;
  int32_t zid = 0, level = 0;
  int64_t leftTime = 0;
};

}  // namespace brelm
