#pragma once

namespace brelm {

/// What scripts and templates may use of the actors' components and states.
void registerActorComponents();

}  // namespace brelm
