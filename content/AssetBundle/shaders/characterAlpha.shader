# Figures while they fade.
shader: trvn/CharactorStandardRoughnessAlpha
queue: 2450
properties: {_MainTex: {type: texture, default: white}, _Color: color, _RimLightColor: color, _AlphaValue: float}
