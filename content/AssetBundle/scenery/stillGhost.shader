shader: Morva2/Ghost
queue: 3000
properties: {_Color: color}
