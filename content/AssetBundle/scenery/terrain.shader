# The ground, on which shadows fall.
shader: trvn/Terrain_RealTime2
tags: {RenderType: Opaque}
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
