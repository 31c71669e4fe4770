# Figures in windows.
shader: trvn/UICharactorStandardRoughness
tags: {RenderType: Opaque}
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
passes:
  - Forward
  - {name: SELFSHADOW_SHADOWCASTER, tags: {LightMode: SelfShadow}}
