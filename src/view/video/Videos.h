#pragma once

namespace brelm {

/// Makes the players of videos known to scripts and templates.
void registerVideos();

}  // namespace brelm
