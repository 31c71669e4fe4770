# The sky around the sun, smeared outwards.
shader: Hidden/Post FX/Sun Shaft
properties: {_MainTex: {type: texture, default: white}}
passes: [Mask, RadialBlur]
