# Windows that were drawn into a texture, on their way to the screen.
shader: trvn/GammaToLinear
properties: {_MainTex: {type: texture, default: white}}
