// For shaders that work on a whole picture: the vertices' part, and where the pixel is
#ifdef VERTEX

in vec4 vertex;
in vec2 uv0;
uniform vec4 view[4];
out vec2 uv;

void main()
{
	gl_Position = vec4(dot(view[0], vertex), dot(view[1], vertex), dot(view[2], vertex), dot(view[3], vertex));
	uv = uv0;
}

#else

in vec2 uv;
uniform sampler2D _MainTex;
uniform vec4 _Step;				// From one pixel to the next
out vec4 shown;

#endif
