#pragma once

namespace brelm {

/// Makes everything known that is reached by name: core systems, components, kinds of assets, what scripts may call.
/// Once per process, after the scene and the device. A new module is entered in the list behind this.
void registerModules();

}  // namespace brelm
