# Scenery with the tag "alphahide", while it hides the hero.
shader: Morva2/LightMapBumpSpecAlphaHide
queue: 3000
properties: {_MainTex: {type: texture, default: white}, _MainTex1: {type: texture, default: white}, _Color: color}
