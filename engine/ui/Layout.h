// Settles all layout groups and size fitters: once a frame, before drawing, when something changed. Widths go first,
// inner nodes before outer ones.
#pragma once

#include "engine/ui/LayoutElement.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// What a node asks for: its layout element first, then the largest wish of its other components; never below 0.
LayoutSizes AskedSizes(const RectTransform& node, int axis);

// Settles a node and everything below it at once.
void RebuildNow(RectTransform& node);

} // namespace engine
