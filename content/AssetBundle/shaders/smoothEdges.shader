# Smooths the edges of a finished picture.
shader: trvn/FXAA
properties: {InputTexture: texture, fxaaConsoleRcpFrameOpt: vector, fxaaConsoleRcpFrameOpt2: vector, _forceOpacity: float}
