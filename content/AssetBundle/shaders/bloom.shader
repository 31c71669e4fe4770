# Bright parts, made smaller and added up again.
shader: Hidden/Post FX/Bloom
properties: {_MainTex: {type: texture, default: white}}
passes: [Prefilter, Downsample, Upsample]
