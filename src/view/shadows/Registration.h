#pragma once
namespace brelm {

void registerShadows();

}  // namespace brelm
