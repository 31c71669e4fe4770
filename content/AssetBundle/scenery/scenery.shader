# Walls and houses, which throw shadows.
shader: trvn/SceneElements
tags: {RenderType: Opaque}
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
passes:
  - Forward
  - {name: Depth, tags: {LightMode: Depth}}
  - {name: CascadeCaster, tags: {LightMode: ShadowCaster}}
