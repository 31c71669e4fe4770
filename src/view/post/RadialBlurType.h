#pragma once
namespace brelm {

/// `enhance` blurs and stays, `reduce` lets a blur die away, `vary` does one after the other.
enum class RadialBlurType { enhance = 0, reduce = 1, vary = 2, all = 3 };

}  // namespace brelm
