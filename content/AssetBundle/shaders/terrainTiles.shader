# Bakes tiles of the ground.
shader: trvn/TerrainRenderToTexture
properties: {_MainTex: {type: texture, default: white}}
