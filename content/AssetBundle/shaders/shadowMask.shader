# What the camera of a shadow rig draws opaque things with.
shader: Hidden/Shadow_Mask
tags: {RenderType: Opaque}
