# Light under the skin.
shader: trvn/SkinBlurShader
properties: {_MainTex: {type: texture, default: white}, _Fov: float, _SSSWidth: float}
passes: [Across, Upwards]
