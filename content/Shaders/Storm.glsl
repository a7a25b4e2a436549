// Two layers of glowing cloud with sheet lightning on a window pane. They look infinitely far away
#include "Shaders/Sky"
#ifdef PIXEL
uniform vec4 _MainTexPlace;
void main()
{
	vec3 way = normalize(place - eye.xyz);
	vec2 sky = way.xz / (way.y + 1.3);
	float clock = _MainTexPlace.z;
	float far = texture(_MainTex, sky * 0.7 + vec2(clock, 0.0)).r;
	float near = texture(_MainTex, sky * 1.1 + far * 0.12 + vec2(clock * 2.0, clock)).r;
	float flash = pow(max(0.0, sin(clock * 150.8 + sky.x * 3.0) * sin(clock * 584.3 + sky.y * 4.0)), 8.0);
	float vein = smoothstep(0.02, 0.0, abs(far - 0.5)) * smoothstep(0.55, 0.2, near) * (0.25 + flash * 2.0);
	vec3 glow = mix(vec3(0.03, 0.02, 0.14), vec3(0.75, 0.16, 0.55), far * far) + vec3(0.1, 0.5, 0.7) * smoothstep(0.45, 0.0, near) * (0.6 + flash);
	shown = vec4(glow * (1.0 - 0.8 * smoothstep(0.45, 0.9, near)) + vec3(0.6, 0.9, 1.0) * vein, vein * 0.4);
}
#endif
