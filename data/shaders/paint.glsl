// Flat pictures: sprites, distance-field glyphs, cut blocks and glows. Colours leave it multiplied with alpha.

#ifdef VERTEX

layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_colour;
layout(location = 3) in uint a_kind;
layout(location = 4) in vec4 a_detail;

uniform mat4 u_matrix;
uniform float u_alpha;

out vec3 v_position;
out vec2 v_uv;
out vec4 v_colour;
out vec4 v_detail;
flat out uint v_kind;

void main()
{
    gl_Position = u_matrix * vec4(a_position, 1.0);
    v_position = a_position;
    v_uv = a_uv;
    v_colour = vec4(a_colour.rgb, a_colour.a * u_alpha);
    v_detail = a_detail;
    v_kind = a_kind;
}

#else

uniform sampler2D u_texture;
uniform sampler2D u_styles;
uniform vec4 u_clip;

in vec3 v_position;
in vec2 v_uv;
in vec4 v_colour;
in vec4 v_detail;
flat in uint v_kind;

out vec4 o_colour;

const uint Sprite = 0u, Glyph = 1u, Block = 2u, Glow = 3u;
const float Lean = 1.0, Diagonal = 2.0, Bands = 3.0, Rays = 4.0;

float roundedBox(vec2 p, vec2 halfSize, float radius)
{
    vec2 beyond = abs(p) - halfSize + radius;
    return length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - radius;
}

// How much of a pixel lies inside, for a signed distance in canvas units.
float inside(float distance, float pixel) { return clamp(0.5 - distance / pixel, 0.0, 1.0); }

vec4 over(vec4 top, vec4 bottom) { return top + bottom * (1.0 - top.a); }

vec3 blockFace(vec2 p, vec2 halfSize, float split, vec3 light, vec3 base, vec3 dark, float pixel)
{
    if (split == Lean) {
        float side = p.x * 0.985 - p.y * 0.174;
        return mix(base, mix(base, light, 0.42), inside(side, pixel));
    }
    if (split == Diagonal)
        return mix(dark, base, inside((p.x - p.y) * 0.7071, pixel));
    if (split == Bands) {
        float below = halfSize.y - p.y;
        vec3 upper = mix(base, light, inside(below - 0.44 * halfSize.y, pixel));
        return mix(dark, upper, inside(below - 1.24 * halfSize.y, pixel));
    }
    if (split == Rays) {
        const float Count = 14.0;
        float turn = fract(atan(p.x, p.y) / 6.2831853 * Count); // 0 to 1 over a beam and the gap behind it
        float beyond = (abs(turn - 0.5) - 0.25) * 6.2831853 / Count * length(p);
        return mix(dark, base, inside(beyond, pixel));
    }
    return base;
}

vec4 block(vec2 p, vec2 halfSize, float radius, int style, float pixel)
{
    vec4 light = texelFetch(u_styles, ivec2(0, style), 0);
    vec4 base = texelFetch(u_styles, ivec2(1, style), 0);
    vec4 dark = texelFetch(u_styles, ivec2(2, style), 0);
    vec4 ink = texelFetch(u_styles, ivec2(3, style), 0);
    vec4 measures = texelFetch(u_styles, ivec2(4, style), 0);
    vec4 more = texelFetch(u_styles, ivec2(5, style), 0);
    float outline = measures.x, edge = measures.y, ring = measures.z, lip = measures.w;
    float shadow = more.x, split = more.y;
    if (more.z > 0.0 && p.y < 0.0)
        radius = 0.0;

    vec2 innerHalf = halfSize - outline;
    float innerRadius = max(radius - outline, 0.0);
    vec3 face = blockFace(p, innerHalf, split, light.rgb, base.rgb, dark.rgb, pixel);
    // The lip follows the corners; so does the light edge, unless the face leans.
    if (lip > 0.0) {
        float above = inside(roundedBox(p - vec2(0.0, lip), innerHalf, innerRadius), pixel);
        face = mix(face, dark.rgb, (1.0 - above) * dark.a);
    }
    if (edge > 0.0) {
        float below = split == Lean ? inside(p.y - innerHalf.y + edge, pixel)
                                    : inside(roundedBox(p + vec2(0.0, edge), innerHalf, innerRadius), pixel);
        face = mix(face, light.rgb, (1.0 - below) * light.a);
    }
    if (ring > 0.0) {
        float within = inside(roundedBox(p, innerHalf - ring, max(innerRadius - ring, 0.0)), pixel);
        face = mix(face, light.rgb, (1.0 - within) * light.a);
    }
    float isInner = inside(roundedBox(p, innerHalf, innerRadius), pixel);
    float isOuter = inside(roundedBox(p, halfSize, radius), pixel);
    vec4 body = mix(vec4(ink.rgb, 1.0) * ink.a, vec4(face, 1.0) * base.a, isInner) * isOuter;
    float isShadow = shadow > 0.0 ? inside(roundedBox(p + vec2(0.0, shadow), halfSize, radius), pixel) : 0.0;
    return over(body, vec4(ink.rgb, 1.0) * (isShadow * 0.35));
}

void main()
{
    float pixel = max(length(dFdx(v_position)), 1e-6); // its width in canvas units
    if (v_position.x < u_clip.x || v_position.y < u_clip.y || v_position.x > u_clip.z || v_position.y > u_clip.w)
        discard;
    vec4 tint = vec4(v_colour.rgb, 1.0) * v_colour.a;
    if (v_kind == Block) {
        o_colour = block(v_uv, v_detail.xy, v_detail.z, int(v_detail.w + 0.5), pixel) * tint;
    } else if (v_kind == Glyph) {
        float field = texture(u_texture, v_uv).r;
        float softness = v_detail.y > 0.0 ? v_detail.y * pixel : fwidth(field);
        softness = min(softness, 2.0 * v_detail.x); // or small letters with wide ink would fill their boxes
        o_colour = tint * clamp((field - v_detail.x) / max(softness, 1e-6) + 0.5, 0.0, 1.0);
    } else if (v_kind == Glow) {
        float away = length(v_uv);
        float light = away < 0.35 ? 1.0 - away * 1.571 : max(1.0 - away, 0.0) * 0.692;
        o_colour = vec4(tint.rgb * light, 0.0);
    } else {
        vec4 colour = texture(u_texture, v_uv);
        colour.rgb = mix(colour.rgb, vec3(colour.a), v_detail.x);
        o_colour = colour * tint;
    }
}

#endif
