layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texturePoint;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 effect;
uniform vec2 half_; // half the size of the canvas, in canvas units
out vec2 uv;
out vec4 tint;
out vec4 effects;
out vec2 point;
void main() {
    uv = texturePoint;
    tint = color;
    effects = effect;
    point = position;
    gl_Position = vec4(position / half_, 0.0, 1.0);
}
