# All figures and things that the packer makes.
shader: trvn/CharactorStandardRoughness
properties: {_MainTex: {type: texture, default: white}, _Color: color, _RimLightColor: color}
