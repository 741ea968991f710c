// A sprite over which a band of _Light runs every _Seconds. Its _Width is a share of the sprite's own.

#ifdef VERTEX

layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_colour;
layout(location = 4) in vec4 a_detail;

uniform mat4 u_matrix;
uniform float u_alpha;

out vec2 v_position;
out vec2 v_uv;
out vec4 v_colour;
out vec4 v_detail;

void main()
{
    gl_Position = u_matrix * vec4(a_position, 1.0);
    v_position = a_position.xy;
    v_uv = a_uv;
    v_colour = vec4(a_colour.rgb, a_colour.a * u_alpha);
    v_detail = a_detail;
}

#else

uniform sampler2D u_texture;
uniform vec4 u_clip;
uniform float u_time;
uniform vec4 _Light;
uniform float _Width;
uniform float _Seconds;

in vec2 v_position;
in vec2 v_uv;
in vec4 v_colour;
in vec4 v_detail;

out vec4 o_colour;

const float Lean = 0.4, Pace = 1.8; // widths of the sprite: from its foot to its top, and a second

void main()
{
    if (v_position.x < u_clip.x || v_position.y < u_clip.y || v_position.x > u_clip.z || v_position.y > u_clip.w)
        discard;
    vec4 colour = texture(u_texture, v_uv);
    colour.rgb = mix(colour.rgb, vec3(colour.a), v_detail.x);
    float across = v_detail.z + Lean * (1.0 - v_detail.w);
    float middle = mod(u_time, _Seconds) * Pace - _Width;
    float light = _Light.a * (1.0 - smoothstep(0.0, _Width, abs(across - middle))) * (1.0 - v_detail.x);
    colour.rgb = mix(colour.rgb, _Light.rgb * colour.a, light);
    o_colour = colour * vec4(v_colour.rgb, 1.0) * v_colour.a;
}

#endif
