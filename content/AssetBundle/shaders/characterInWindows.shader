# The same in windows.
shader: trvn/UICharactorStandardRoughness
properties: {_MainTex: {type: texture, default: white}, _Color: color, _RimLightColor: color}
