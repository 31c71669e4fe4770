shader: Sample/Bullet
properties:
  _Color: color
