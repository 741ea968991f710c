// Bodies of flat facets in the light of one sun. Variants: INK draws their enlarged back faces as outline, SHADOW
// only their depth, SHADOWLESS leaves out the shadows that fall on them. A body whose _ChannelFactor has the sum 1 is a
// ball of fire: _FPOW is 0 while it's too small to be seen, and -1 at its largest.

#ifdef VERTEX

layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_growth;
layout(location = 2) in vec3 a_normal;
layout(location = 3) in vec4 a_colour;
layout(location = 4) in uint a_joint;
layout(location = 5) in uint a_facet;

uniform sampler2D u_items; // for each item its values, then three rows for each joint
uniform int u_firstTexel;
uniform int u_texelsEach;
uniform mat4 u_matrix;
uniform mat4 u_toShadows;
uniform vec3 u_toSun;
uniform vec3 u_sun;
uniform vec3 u_above;
uniform vec3 u_below;
uniform vec3 u_ink;

invariant gl_Position; // the variants must agree on depths
out float v_depth; // z in the world
out vec3 v_shadow;
flat out vec4 v_still; // the colour without the sun
flat out vec3 v_sunny; // what the sun adds

vec4 item(int texel) { return texelFetch(u_items, ivec2(texel & 1023, texel >> 10), 0); }

float scatter(uint n)
{
    n = (n ^ 61u) ^ (n >> 16);
    n *= 9u;
    n = (n ^ (n >> 4)) * 668265261u;
    return float((n ^ (n >> 15)) & 65535u) / 65536.0;
}

void main()
{
    int first = u_firstTexel + gl_InstanceID * u_texelsEach;
    vec4 tint = item(first), hit = item(first + 1), emission = item(first + 2), more = item(first + 3);
    float outline = more.x, dissolved = more.y, unlit = more.z;
    vec4 fire = item(first + 4);

    int joint = first + 5 + int(a_joint) * 3;
    vec4 x = item(joint), y = item(joint + 1), z = item(joint + 2);
    vec3 position = a_position;
#ifdef INK
    position += a_growth * (outline / 8192.0);
#endif
    bool isFire = dot(fire.xyz, vec3(1.0)) > 0.5;
    if (isFire) { // it swells, and heaves in three waves
        vec3 waves = 0.5 + 0.5 * sin(a_position.yzx * 2.6 + a_position.zxy * 1.7);
        position *= sqrt(max(-fire.w, 0.0)) * (0.8 + 0.45 * dot(waves, fire.xyz));
    }
    float chance = scatter(a_facet);
    float gone = min(dissolved * dissolved / max(chance, 0.01), 1.0); // 1: this facet has left
    position = mix(position, a_normal * dot(position, a_normal), gone * gone); // it shrinks within its plane
    vec4 local = vec4(position, 1.0);
    vec3 world = vec3(dot(x, local), dot(y, local), dot(z, local));
    // Right for stretched joints too.
    vec3 normal = normalize(vec3(dot(cross(y.xyz, z.xyz), a_normal), dot(cross(z.xyz, x.xyz), a_normal),
        dot(cross(x.xyz, y.xyz), a_normal)));
    if (dissolved > 0.0) // it bursts: its facets fly off, and leave one by one
        world += (normal + vec3(0.0, 1.2 - 2.0 * dissolved, 0.0)) * (dissolved * (0.7 + chance * 1.8));
    gl_Position = u_matrix * vec4(world, 1.0);
    if (gone == 1.0)
        gl_Position = vec4(0.0);
    v_depth = world.z;

#ifdef INK
    if (dissolved > 0.0)
        gl_Position = vec4(0.0); // shards are flat
    v_still = vec4(u_ink, tint.a);
    v_sunny = vec3(0.0);
#elif !defined(SHADOW)
    vec3 colour = mix(a_colour.rgb * tint.rgb, hit.rgb, hit.a);
    if (isFire) { // hot in the middle, and darker at its rim
        vec3 ahead = normalize(vec3(u_matrix[0].z, u_matrix[1].z, u_matrix[2].z));
        colour *= 1.0 - vec3(0.1, 0.5, 0.6) * pow(1.0 - abs(dot(normal, ahead)), 2.0 + fire.w);
        colour = mix(colour, vec3(1.0, 0.9, 0.5), clamp(1.1 - length(cross(a_position, ahead)), 0.0, 1.0));
    }
    float flash = clamp((hit.a - 0.53) * 3.0, 0.0, 1.0); // a strong flash shines by itself
    float glow = max(max(a_colour.a, flash), unlit);
    vec3 ambient = mix(u_below, u_above, normal.y * 0.5 + 0.5);
    vec3 still = mix(colour * ambient, colour * mix(1.08, 1.0, unlit), glow) + emission.rgb * emission.a;
    v_still = vec4(still, tint.a);
    v_sunny = colour * u_sun * (max(dot(normal, u_toSun), 0.0) * (1.0 - glow));
    v_shadow = (u_toShadows * vec4(world + normal * 0.06, 1.0)).xyz * 0.5 + 0.5;
#endif
}

#else

uniform mediump sampler2DShadow u_shadows;
uniform vec4 u_fog; // its colour, and how much of it lies over the far end
uniform vec2 u_fogRange;
uniform vec2 u_softness; // of shadows, in their picture

in float v_depth;
in vec3 v_shadow;
flat in vec4 v_still;
flat in vec3 v_sunny;

out vec4 o_colour;

#if !defined(INK) && !defined(SHADOW) && !defined(SHADOWLESS)
float sunlight()
{
    float light = texture(u_shadows, v_shadow) * 2.0;
    light += texture(u_shadows, v_shadow + vec3(u_softness.x, u_softness.y * 0.5, 0.0));
    light += texture(u_shadows, v_shadow + vec3(-u_softness.x, -u_softness.y * 0.5, 0.0));
    light += texture(u_shadows, v_shadow + vec3(-u_softness.x * 0.5, u_softness.y, 0.0));
    light += texture(u_shadows, v_shadow + vec3(u_softness.x * 0.5, -u_softness.y, 0.0));
    return light / 6.0;
}
#endif

void main()
{
#ifdef SHADOW
    o_colour = vec4(1.0);
#else
    vec3 colour = v_still.rgb;
#ifndef INK
#ifdef SHADOWLESS
    colour += v_sunny;
#else
    if (v_sunny != vec3(0.0))
        colour += v_sunny * sunlight();
#endif
#endif
    float fog = smoothstep(u_fogRange.x, u_fogRange.y, v_depth) * u_fog.a;
    o_colour = vec4(mix(colour, u_fog.rgb, fog), 1.0) * v_still.a;
#endif
}

#endif
