# The one pass in which all simple screen effects meet.
shader: Hidden/Post FX/Uber Shader
properties: {_MainTex: {type: texture, default: white}}
