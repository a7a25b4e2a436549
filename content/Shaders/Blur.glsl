// Blurs along one way; each look-up between two pixels takes both
#include "Shaders/Whole"
#ifdef PIXEL

vec3 Both(float way) { return texture(_MainTex, uv + way * _Step.xy).rgb + texture(_MainTex, uv - way * _Step.xy).rgb; }

void main() { shown = vec4(texture(_MainTex, uv).rgb * 0.227 + Both(1.385) * 0.316 + Both(3.231) * 0.0703, 1.0); }

#endif
