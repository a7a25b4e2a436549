// How everything in the world is drawn: one pair of programs with switches.
//
// The engine sets: VERTEX or PIXEL; SOLID, CUT_OUT, ALPHA, ADD or MULTIPLY; SKINNED; FOG; LEVEL, 200 to 1000; FOR_LAST_PASS when
// the picture's alpha shall tell what glows, and not what is covered; HAS_MainTex and the like for each texture that the material
// names or that light maps bring, and HAS_Colors for those of the mesh. Shaders that include this one set UNLIT, and with it
// HOLDS_LIGHT when the vertices' colours are multiplied by the root of a quarter of the light.
// What isn't needed isn't handed to the pixels: each value costs a software renderer dearly. For it there are also programs
// without the loop over lights, where NUM_LIGHTS is 0 or 1.
// Colours are as the display shows them; light is reckoned with their squares.

#if defined(HAS_NormalTex) && !defined(UNLIT) && LEVEL >= 600
#define BUMPY
#endif
#if defined(HAS_MainTex) || defined(BUMPY)
#define HAS_UV
#endif

#ifdef VERTEX

in vec4 vertex;
in vec3 normal;
in vec3 tangent;
in vec4 colour;
in vec2 uv0;
in vec2 uv1;
in float blendIndices;

uniform vec4 view[4];
uniform vec4 bones[NUM_ROWS];
uniform vec4 _MainTexPlace;

out vec3 place;
#ifndef UNLIT
out vec3 up;
#endif
#ifdef BUMPY
out vec3 along;
#endif
#ifdef HAS_Colors
out vec4 tint;
#endif
#ifdef HAS_UV
out vec2 uv;
#endif
#ifdef HAS_LightMap
out vec2 lightUV;
#endif

void main()
{
#ifdef SKINNED
	int bone = int(blendIndices + 0.5) * 3;
#else
	const int bone = 0;
#endif
	vec4 x = bones[bone], y = bones[bone + 1], z = bones[bone + 2];
	place = vec3(dot(x, vertex), dot(y, vertex), dot(z, vertex));
	vec4 p = vec4(place, 1.0);
	gl_Position = vec4(dot(view[0], p), dot(view[1], p), dot(view[2], p), dot(view[3], p));
#ifdef HAS_Colors
	tint = colour;
#endif
#ifdef HAS_UV
	uv = uv0 * _MainTexPlace.xy + _MainTexPlace.zw;
#endif
#ifdef HAS_LightMap
	lightUV = uv1;
#endif
#ifndef UNLIT
	vec3 sizes = x.xyz * x.xyz + y.xyz * y.xyz + z.xyz * z.xyz;
	vec3 n = normal / sizes;
	up = vec3(dot(x.xyz, n), dot(y.xyz, n), dot(z.xyz, n));
#endif
#ifdef BUMPY
	along = vec3(dot(x.xyz, tangent), dot(y.xyz, tangent), dot(z.xyz, tangent));
#endif
}

#else

in vec3 place;
#ifndef UNLIT
in vec3 up;
#endif
#ifdef BUMPY
in vec3 along;
#endif
#ifdef HAS_Colors
in vec4 tint;
#endif
#ifdef HAS_UV
in vec2 uv;
#endif
#ifdef HAS_LightMap
in vec2 lightUV;
#endif

uniform vec4 eye;
uniform vec4 ambient;			// w: exposure
uniform vec4 fog;				// w: density
#if MAX_LIGHTS > 0
uniform vec4 lights[LIGHT_ROWS];
#endif
#ifndef NUM_LIGHTS
uniform vec4 numLights;
#define NUM_LIGHTS int(numLights.x)
#endif

uniform vec4 _Color;
uniform float _Glow;			// Part of the light that the last pass spreads
uniform float _Gloss;
uniform sampler2D _MainTex;
uniform sampler2D _NormalTex;	// Red and green: the normal; blue: gloss
uniform sampler2D _LightMap;	// Root of a quarter of the light
uniform sampler2D _LightDirection;	// Where most of it comes from; alpha: how much

out vec4 shown;

vec3 Film(vec3 light)
{
	light *= ambient.w;
	return sqrt(clamp(light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14), 0.0, 1.0));
}

void main()
{
	vec4 surface = _Color;
#ifdef HAS_Colors
	surface *= tint;
#endif
#ifdef HAS_MainTex
	surface *= texture(_MainTex, uv);
#endif
#ifdef CUT_OUT
	if (surface.a < 0.5) discard;
#endif
	vec3 seen = surface.rgb;

#ifdef HOLDS_LIGHT
	seen = Film(seen * seen * 4.0);
#endif
#ifndef UNLIT
	vec3 n = normalize(up), toEye = normalize(eye.xyz - place);
	float gloss = _Gloss;
	#ifdef BUMPY
	vec3 bump = texture(_NormalTex, uv).xyz;
	vec2 slope = bump.xy * 2.0 - 1.0;
	vec3 t = normalize(along);
	n = normalize(t * slope.x + cross(n, t) * slope.y + n * sqrt(max(0.05, 1.0 - dot(slope, slope))));
	gloss = bump.z;
	#endif
	float sharp = exp2(gloss * gloss * 8.0 + 2.0);
	vec3 light = ambient.rgb, shine = vec3(0.0);
	#ifdef HAS_LightMap
	vec3 baked = texture(_LightMap, lightUV).rgb;
	baked *= baked * 4.0;
	#if defined(HAS_LightDirection) && LEVEL >= 600
	vec4 from = texture(_LightDirection, lightUV);
	vec3 l = from.xyz * 2.0 - 1.0;
	baked *= mix(1.0, clamp(max(dot(n, l), 0.0) / max(dot(normalize(up), l), 0.15), 0.0, 2.2), 0.35 + 0.65 * from.a);
	shine += baked * from.a * exp2(sharp * 1.4 * (max(0.0, dot(n, normalize(l + toEye))) - 1.0)) * (sharp * 0.1 + 0.2);
	#endif
	light = baked;				// The bake knows the ambient light
	#endif
	#if MAX_LIGHTS > 0
	for (int i = 0; i < NUM_LIGHTS * 3; i += 3)
	{
		vec3 way = lights[i].xyz - place;
		float distance2 = dot(way, way);
		float near = inversesqrt(distance2), fade = max(0.0, 1.0 - distance2 * lights[i].w);
		float spot = clamp((dot(way, lights[i + 2].xyz) * -near - lights[i + 2].w) * lights[i + 1].w, 0.0, 1.0);
		vec3 strength = lights[i + 1].rgb * (max(dot(n, way), 0.0) * near * fade * fade * spot / (distance2 + 0.05));
		light += strength;
	#if LEVEL >= 400
		shine += strength * exp2(sharp * 1.4 * (max(0.0, dot(n, normalize(way * near + toEye))) - 1.0)) * (sharp * 0.12 + 0.2);
	#endif
	}
	#endif
	seen = Film(surface.rgb * surface.rgb * light + shine * 0.04);
	#ifdef SOLID
	seen = mix(seen, surface.rgb, _Glow * surface.a);
	#endif
#endif

#ifdef FOG
	float fogged = length(eye.xyz - place) * fog.w;
	float clear = exp2(-1.5 * fogged * (fogged + 0.45));
#else
	const float clear = 1.0;
#endif
#ifdef FOR_LAST_PASS
	float glow = _Glow * surface.a * clear;
#elif defined(ADD)
	const float glow = 0.0;
#else
	const float glow = 1.0;
#endif
#ifdef ADD
	shown = vec4(seen * surface.a * clear, glow);
#elif defined(MULTIPLY)
	shown = vec4(mix(vec3(1.0), seen, surface.a * clear), 1.0);
#elif defined(ALPHA)
	shown = vec4(mix(fog.rgb, seen, clear), surface.a);
#else
	shown = vec4(mix(fog.rgb, seen, clear), glow);
#endif
}

#endif
