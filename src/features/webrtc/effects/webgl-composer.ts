import { type Composer, type ComposerSettings, createCanvas } from './composer';

const vertexProgram = `
attribute vec2 a_position;
varying vec2 v_uv;
void main() {
  v_uv = (a_position + 1.0) * 0.5;
  gl_Position = vec4(a_position, 0.0, 1.0);
}`;

/** One direction at a time: two short passes instead of one over a whole square. */
const blurProgram = `
precision mediump float;
varying vec2 v_uv;
uniform sampler2D u_picture;
uniform vec2 u_step;
void main() {
  vec3 sum = vec3(0.0);
  float weights = 0.0;
  for (float i = -8.0; i <= 8.0; i += 1.0) {
    float weight = exp(-i * i / 32.0);
    sum += texture2D(u_picture, v_uv + i * u_step).rgb * weight;
    weights += weight;
  }
  gl_FragColor = vec4(sum / weights, 1.0);
}`;

/** Pictures begin at the top, the canvas begins at the bottom. */
const compositionProgram = `
precision mediump float;
varying vec2 v_uv;
uniform sampler2D u_picture;
uniform sampler2D u_background;
uniform sampler2D u_mask;
void main() {
  vec2 uv = vec2(v_uv.x, 1.0 - v_uv.y);
  float person = smoothstep(0.3, 0.7, texture2D(u_mask, uv).a);
  gl_FragColor = vec4(mix(texture2D(u_background, uv).rgb, texture2D(u_picture, uv).rgb, person), 1.0);
}`;

export function webGlComposer(settings: ComposerSettings): Composer {
  const { width, height, background, blur } = settings;
  const canvas = createCanvas(width, height);
  const gl = canvas.getContext('webgl');
  if (!gl) throw new Error('There is no WebGL here');

  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  gl.bufferData(
    gl.ARRAY_BUFFER,
    new Float32Array([-1, -1, 1, -1, -1, 1, -1, 1, 1, -1, 1, 1]),
    gl.STATIC_DRAW,
  );
  gl.enableVertexAttribArray(0);
  gl.vertexAttribPointer(0, 2, gl.FLOAT, false, 0, 0);
  gl.viewport(0, 0, width, height);

  const blurring = createProgram(gl, blurProgram);
  const composition = createProgram(gl, compositionProgram);
  const [picture, mask, still, half, blurred] = Array.from({ length: 5 }, () => createTexture(gl));
  if (background) upload(gl, still, background as TexImageSource);
  const passes = [
    { from: picture, to: target(gl, half, settings), x: blur / 4 / width, y: 0 },
    { from: half, to: target(gl, blurred, settings), x: 0, y: blur / 4 / height },
  ];

  const draw = (program: WebGLProgram, inputs: Record<string, WebGLTexture | undefined>) => {
    Object.entries(inputs).forEach(([name, texture], unit) => {
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.bindTexture(gl.TEXTURE_2D, texture ?? null);
      gl.uniform1i(gl.getUniformLocation(program, name), unit);
    });
    gl.drawArrays(gl.TRIANGLES, 0, 6);
  };

  return {
    canvas,
    draw(frame, people) {
      upload(gl, picture, frame);
      upload(gl, mask, people);
      if (!background) {
        gl.useProgram(blurring);
        for (const { from, to, x, y } of passes) {
          gl.bindFramebuffer(gl.FRAMEBUFFER, to);
          gl.uniform2f(gl.getUniformLocation(blurring, 'u_step'), x, y);
          draw(blurring, { u_picture: from });
        }
      }
      gl.bindFramebuffer(gl.FRAMEBUFFER, null);
      gl.useProgram(composition);
      draw(composition, { u_picture: picture, u_background: background ? still : blurred, u_mask: mask });
    },
    // Browsers allow only a few of these at a time.
    destroy: () => gl.getExtension('WEBGL_lose_context')?.loseContext(),
  };
}

function createProgram(gl: WebGLRenderingContext, fragmentProgram: string): WebGLProgram {
  const program = gl.createProgram();
  for (const [type, source] of [
    [gl.VERTEX_SHADER, vertexProgram],
    [gl.FRAGMENT_SHADER, fragmentProgram],
  ] as const) {
    const shader = gl.createShader(type);
    if (!shader) throw new Error('The graphics card is gone');
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.bindAttribLocation(program, 0, 'a_position');
  gl.linkProgram(program);
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(`${gl.getProgramInfoLog(program)}`);
  return program;
}

function createTexture(gl: WebGLRenderingContext): WebGLTexture {
  const texture = gl.createTexture();
  gl.bindTexture(gl.TEXTURE_2D, texture);
  for (const edge of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) {
    gl.texParameteri(gl.TEXTURE_2D, edge, gl.CLAMP_TO_EDGE);
  }
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  return texture;
}

function upload(gl: WebGLRenderingContext, texture: WebGLTexture | undefined, image: TexImageSource): void {
  gl.activeTexture(gl.TEXTURE0);
  gl.bindTexture(gl.TEXTURE_2D, texture ?? null);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, image);
}

/** What draws into a texture instead of the canvas. */
function target(
  gl: WebGLRenderingContext,
  texture: WebGLTexture | undefined,
  { width, height }: ComposerSettings,
): WebGLFramebuffer {
  gl.bindTexture(gl.TEXTURE_2D, texture ?? null);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
  const framebuffer = gl.createFramebuffer();
  gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture ?? null, 0);
  return framebuffer;
}
