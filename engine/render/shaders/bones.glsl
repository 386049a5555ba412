// Skinning: the matrix with which a vertex follows its joints.
layout(location = 4) in uvec4 joint;
layout(location = 5) in vec4 weight;
uniform vec4 joints[3 * MOST_JOINTS]; // the first three rows of each joint's matrix

mat3x4 Joint(uint index) {
    int row = int(index) * 3;
    return mat3x4(joints[row], joints[row + 1], joints[row + 2]);
}

mat3x4 Bone() {
    return Joint(joint.x) * weight.x + Joint(joint.y) * weight.y + Joint(joint.z) * weight.z + Joint(joint.w) * weight.w;
}
