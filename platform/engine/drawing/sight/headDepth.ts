/*
 * Renders the head model in its tracked pose into a small square texture whose red channel holds
 * the distance from the camera. Program, mesh and surface are made once, and each draw clears and
 * refills the same texture, so a result holds only until the next call. Overlapping triangles are
 * settled by blending, without a depth buffer.
 */
import type { Matrix4 } from 'three';
import {
  HEAD_OCCLUDER_TRIANGLES,
  HEAD_OCCLUDER_VERTICES,
} from '../../../../scene/geometry/headOccluderMesh';
import { Program } from '../gl/program';
import { Surface } from '../gl/surface';
import { cameraProjection } from './headPose';

/**
 * Drawing only the face takes this many triangles from the start of the list, so the face's have
 * to come before the rest of the head.
 */
const faceTriangleCount = 898;
const side = 256;

const vertexShader = `#version 300 es
layout(location = 0) in vec3 place;
uniform mat4 pose;
uniform mat4 projection;
out float distanceAway;

void main() {
  vec4 seen = pose * vec4(place, 1.0);
  distanceAway = -seen.z;
  gl_Position = projection * seen;
  gl_Position.y = -gl_Position.y;
}
`;

/** From 0 at the lens to 1 two metres away, which the person never quite reaches. */
const fragmentShader = `#version 300 es
precision highp float;
in float distanceAway;
out vec4 colour;

void main() {
  colour = vec4(clamp(distanceAway / 200.0, 0.0, 0.99), 0.0, 0.0, 1.0);
}
`;

/** How far away face and head are, as a small picture. */
export class HeadDepth {
  private readonly program: Program;
  private readonly mesh: WebGLVertexArrayObject;
  private readonly surface: Surface;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.program = new Program(gl, fragmentShader, vertexShader);
    this.surface = new Surface(gl, side, side);
    this.mesh = gl.createVertexArray();
    gl.bindVertexArray(this.mesh);
    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ARRAY_BUFFER, HEAD_OCCLUDER_VERTICES, gl.STATIC_DRAW);
    gl.enableVertexAttribArray(0);
    gl.vertexAttribPointer(0, 3, gl.FLOAT, false, 0, 0);
    // The vertex array remembers this binding, so it has to be made while the mesh is bound.
    gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, HEAD_OCCLUDER_TRIANGLES, gl.STATIC_DRAW);
    gl.bindVertexArray(null);
  }

  draw(pose: Matrix4, aspect: number, mesh: 'head' | 'face'): WebGLTexture {
    const { gl, program, surface } = this;
    surface.use();
    // Empty places count as farthest. Starting from 0 instead, the minimum below would keep 0
    // everywhere; the head itself stops at 0.99 and so stays distinct from the background.
    gl.clearColor(1, 0, 0, 1);
    gl.clear(gl.COLOR_BUFFER_BIT);
    program.use();
    program.setAll({ pose: pose.elements, projection: cameraProjection(aspect).elements });
    gl.bindVertexArray(this.mesh);
    // The nearest surface wins, whatever the order of the triangles.
    gl.enable(gl.BLEND);
    // With one layer 50 centimetres away and another at 60, red keeps 0.25 rather than 0.3.
    gl.blendEquation(gl.MIN);
    const triangles = mesh === 'face' ? faceTriangleCount : HEAD_OCCLUDER_TRIANGLES.length / 3;
    gl.drawElements(gl.TRIANGLES, triangles * 3, gl.UNSIGNED_SHORT, 0);
    // Blend state belongs to the whole context, so later drawing would inherit the minimum if it
    // stayed set.
    gl.blendEquation(gl.FUNC_ADD);
    gl.disable(gl.BLEND);
    gl.bindVertexArray(null);
    return surface.texture;
  }
}
