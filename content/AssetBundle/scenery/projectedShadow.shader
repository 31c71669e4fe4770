# What the projector of a shadow rig casts.
shader: Sample/ProjectedShadow
queue: Transparent
properties: {_ShadowTex: texture, _Alpha: float, _AlphaMulti: float, _BlurRadius: float}
