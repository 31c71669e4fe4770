#pragma once

namespace brelm {

/// Who wants an actor to find its way.
enum class SceneNavType { None = 0, Manual = 1, AutoFight = 2, FollowLeader = 3, PVEEscort = 4 };

}  // namespace brelm
