// Memory that is there before it is asked for.
//
// The system clears each piece of memory when it is first touched. For a page of the UI's pictures that can
// take many frames, so a thread of its own touches them, and what was freed is kept for the next one.
#pragma once

namespace engine {

// Readies that much of what is free now, a little at a time. Call it where the game will soon need more.
void ReadyMemory(int megabytes);

} // namespace engine
