# Shows the texture of a shadow rig.
shader: Morva2/RenderShadow
properties: {_MainTex: {type: texture, default: white}}
