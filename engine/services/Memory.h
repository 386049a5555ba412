// Prepares heap memory in advance, so that large allocations don't cause long frames.
//
// The system clears memory when it is first accessed. For one page of a UI atlas that can take many frames.
// So a background thread accesses the memory beforehand, and freed memory is kept for reuse.
#pragma once

namespace engine {

// Prepares this much free memory in the background. Call it shortly before the game needs it.
void PrepareMemory(int megabytes);

} // namespace engine
