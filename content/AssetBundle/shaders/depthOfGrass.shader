# As the one for depth alone, but grass keeps its gaps.
shader: Unlit/CustomDepthOnlyGrass
