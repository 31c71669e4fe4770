#pragma once

#include "core/settings/BrApplication.h"
#include "engine/device/NativeBridge.h"

namespace brelm {

inline bool onAndroid() { return BrApplication::platform() == Platform::Android; }
inline bool onIPhone() { return BrApplication::platform() == Platform::IPhone; }

/// What the platform has answered, where none is as good as the empty text.
inline std::string nativeText(const Value& answer) { return answer.isNone() ? "" : answer.text(); }
inline Ptr<NativeObject> nativeObject(const Value& answer) { return as<NativeObject>(answer.object()); }

}  // namespace brelm
