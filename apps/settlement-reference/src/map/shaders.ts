/** The most categories that a legend may have. */
export const LEGEND_ENTRIES = 32

/**
 * Shared by both vertex shaders, whose own `#version` must stay first in the text. Clip space runs
 * from -1 to 1 with y upwards, hence the flip: in a view of 1000 × 490 the corner (0, 0) becomes
 * (-1, 1) and (1000, 490) becomes (1, -1).
 */
const TO_CLIP = `
uniform vec3 u_transform;
uniform vec2 u_view;

vec2 toScreen(vec2 point) {
  return point * u_transform.x + u_transform.yz;
}

vec4 toClip(vec2 screen) {
  return vec4(screen.x / u_view.x * 2.0 - 1.0, 1.0 - screen.y / u_view.y * 2.0, 0.0, 1.0);
}
`

/**
 * The category is looked up for each corner among the first `u_count` entries, so the zeros that
 * pad the arrays never match. A category without an entry stays light grey.
 */
export const FILL_VERTEX_SHADER = `#version 300 es
in vec2 a_position;
in float a_value;
uniform vec3 u_colors[${LEGEND_ENTRIES}];
uniform float u_values[${LEGEND_ENTRIES}];
uniform int u_count;
out vec3 v_color;
${TO_CLIP}
void main() {
  gl_Position = toClip(toScreen(a_position));
  v_color = vec3(0.85);
  for (int i = 0; i < u_count; i++) {
    if (abs(u_values[i] - a_value) < 0.001) {
      v_color = u_colors[i];
      break;
    }
  }
}
`

export const FILL_FRAGMENT_SHADER = `#version 300 es
precision highp float;
in vec3 v_color;
out vec4 color;

void main() {
  color = vec4(v_color, 1.0);
}
`

/** Segments in a row of the texture from which lines are drawn. */
export const SEGMENTS_IN_ROW = 1024

/** Draws a segment as a quad, a little wider and longer than the line, for the smooth edge. */
export const LINE_VERTEX_SHADER = `#version 300 es
uniform highp sampler2D u_segments;
uniform float u_width;
out float v_distance;
${TO_CLIP}
void main() {
  int segment = gl_VertexID / 6;
  vec4 ends = texelFetch(u_segments, ivec2(segment % ${SEGMENTS_IN_ROW}, segment / ${SEGMENTS_IN_ROW}), 0);
  vec2 a = toScreen(ends.xy);
  vec2 b = toScreen(ends.zw);
  vec2 along = b - a;
  vec2 d = length(along) > 0.0 ? normalize(along) : vec2(1.0, 0.0);
  vec2 n = vec2(-d.y, d.x);
  int i = gl_VertexID % 6;
  bool atEnd = i == 1 || i == 2 || i == 4;
  float side = i == 2 || i == 4 || i == 5 ? 1.0 : -1.0;
  v_distance = side * (u_width / 2.0 + 0.6);
  gl_Position = toClip((atEnd ? b + d * 0.3 : a - d * 0.3) + n * v_distance);
}
`

/**
 * The edge fades out where the quad ends. At a width of 0.8 the line is full up to 0.05 pixels
 * from its middle and gone at 1.0; at 0.28 even the middle has only about 0.87 coverage.
 */
export const LINE_FRAGMENT_SHADER = `#version 300 es
precision highp float;
in float v_distance;
uniform float u_width;
uniform vec4 u_color;
out vec4 color;

void main() {
  float coverage = 1.0 - smoothstep(u_width / 2.0 - 0.35, u_width / 2.0 + 0.6, abs(v_distance));
  color = vec4(u_color.rgb, u_color.a * coverage);
}
`
