# What a widget shows the picture of a model with.
shader: Unlit/Transparent Colored
queue: Transparent
properties: {_MainTex: {type: texture, default: white}, __SrcBlend: int, __DestBlend: int, _DirectClip: int}
