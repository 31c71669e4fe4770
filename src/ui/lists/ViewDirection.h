#pragma once

namespace brelm {

/// The axis along which a list scrolls. Scripts know these numbers.
enum class ViewDirection { Horizontal = 0, Vertical = 1 };

}  // namespace brelm
