#pragma once

namespace brelm {

void registerSkills();

}  // namespace brelm
