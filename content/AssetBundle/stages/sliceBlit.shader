# Copies a part of a window's background behind a model: the part's offset, then its share of the size.
shader: trvn/SliceBlit
properties: {_MainTex: texture, _sliceParam: vector}
