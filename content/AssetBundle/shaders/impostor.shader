# Far actors as pictures of a sheet.
shader: Morva2/Impostor Alpha Blended
queue: Transparent
properties: {_MainTex: {type: texture, default: white}, _rows: float, _columns: float, _clipRowNum: float, _clipColNum: float,
  _clipDistanceSqr: float, _actorTime: float}
