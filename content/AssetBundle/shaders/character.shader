# Figures. Cascaded shadows draw the third pass.
shader: trvn/CharactorStandardRoughness
tags: {RenderType: Opaque}
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
passes:
  - Forward
  - {name: SELFSHADOW_SHADOWCASTER, tags: {LightMode: SelfShadow}}
  - {name: CascadeCaster, tags: {LightMode: ShadowCaster}}
