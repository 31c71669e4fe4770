shader: Sample/Scenery
properties:
  _MainTex: {type: texture, default: white}
  _Color: color
