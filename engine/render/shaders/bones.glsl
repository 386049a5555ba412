// Skinning: the matrix with which a vertex follows its joints.
layout(location = 4) in uvec4 joint;
layout(location = 5) in vec4 weight;
uniform vec4 joints[3 * MOST_JOINTS]; // the first three rows of each joint's matrix

mat3x4 JointMatrix(uint index) {
    int firstRow = int(index) * 3;
    return mat3x4(joints[firstRow], joints[firstRow + 1], joints[firstRow + 2]);
}

mat3x4 SkinMatrix() {
    return JointMatrix(joint.x) * weight.x + JointMatrix(joint.y) * weight.y +
           JointMatrix(joint.z) * weight.z + JointMatrix(joint.w) * weight.w;
}
