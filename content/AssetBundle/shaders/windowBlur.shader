# The scene behind windows.
shader: Hidden/Post FX/Blur
properties: {_MainTex: {type: texture, default: white}, _BlurSize: float}
passes: [Across, Upwards]
