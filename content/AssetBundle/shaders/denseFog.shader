# Fog over the picture where a mask says so.
shader: trvn/DenseFog
properties: {_MainTex: {type: texture, default: white}, _MaskTex: texture}
