# Stands in for all others when the depth and the normals of the scene are wanted.
shader: Unlit/CustomDepthNormalOnly
