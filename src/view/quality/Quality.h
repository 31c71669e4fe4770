#pragma once
namespace brelm {

void registerQuality();

}  // namespace brelm
