# What lies flat on a map and lets it shine through.
shader: Sample/Overlay
queue: 3000
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
  _TintColor: color
  _Alpha: {type: float, default: 1}
  _ClipOffset: float
  _ClipRect: vector
