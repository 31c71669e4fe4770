#pragma once

namespace brelm {

void registerCameras();

}  // namespace brelm
