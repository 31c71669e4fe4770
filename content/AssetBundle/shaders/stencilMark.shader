# Marks where decals may fall.
shader: trvn/StencilMark
