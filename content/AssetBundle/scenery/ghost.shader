shader: Glow/Particles/GhostTrail
queue: 3000
properties: {_MainTex: {type: texture, default: white}, _Color: color, _Tex: float, _Exp: float, _Opacity: float, _TintColor: color}
