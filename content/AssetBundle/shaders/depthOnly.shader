# Stands in for all others when only the depth of the scene is wanted.
shader: Unlit/CustomDepthOnly
