# Streaks of heavy blows.
shader: Brelm/ImageEffects/RadialBlur
properties: {_MainTex: {type: texture, default: white}, _fSampleDist: float, _fSampleStrength: float, _radialCenter: vector}
