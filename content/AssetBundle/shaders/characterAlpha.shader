# Figures while they fade. In a transparent queue they would not hide their own backs.
shader: trvn/CharactorStandardRoughnessAlpha
queue: 2450
properties: {_MainTex: {type: texture, default: white}, _Color: color, _RimLightColor: color, _AlphaValue: float}
