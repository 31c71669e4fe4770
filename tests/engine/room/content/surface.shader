shader: Room/Surface
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
