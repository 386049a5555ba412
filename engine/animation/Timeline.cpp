#include "engine/animation/Timeline.h"

#include <algorithm>

namespace engine {

REGISTER_DATA(Timeline)

float Timeline::Length() const {
    if (length > 0) return length;
    float endTime = 0;
    auto extendEndTime = [&](const auto& timedItems) {
        for (const auto& timedItem : timedItems) endTime = std::max(endTime, timedItem.time);
    };
    for (const TimelinePath& path : paths)
        extendEndTime(path.places), extendEndTime(path.turns), extendEndTime(path.scales);
    extendEndTime(switches), extendEndTime(sounds), extendEndTime(signals);
    for (const TimelineClip& timelineClip : clips)
        if (timelineClip.clip)
            endTime =
                std::max(endTime, timelineClip.time + timelineClip.clip->length /
                                                          std::max(std::abs(timelineClip.speed), 0.01f));
    return endTime;
}

namespace {
using Keys = std::vector<TimelineKey>;

// Returns the last key before this time that has a next key.
size_t KeyIndexBefore(const Keys& keys, float time) {
    size_t i = 0;
    while (i + 2 < keys.size() && keys[i + 1].time <= time) ++i;
    return i;
}

Vector3 SegmentVelocity(const Keys& keys, size_t i) {
    float segmentSeconds = keys[i + 1].time - keys[i].time;
    return segmentSeconds > 0 ? (keys[i + 1].to - keys[i].to) / segmentSeconds : Vector3(0);
}

// Returns the velocity of a smooth path at a key. It is 0 where the path pauses.
Vector3 VelocityAt(const Keys& keys, size_t i) {
    if (i == 0 || i + 1 == keys.size())
        return keys.size() < 2 ? Vector3(0) : SegmentVelocity(keys, i == 0 ? 0 : i - 1);
    Vector3 velocityBefore = SegmentVelocity(keys, i - 1), velocityAfter = SegmentVelocity(keys, i);
    if (velocityBefore == Vector3(0) || velocityAfter == Vector3(0)) return Vector3(0);
    return (keys[i + 1].to - keys[i - 1].to) / (keys[i + 1].time - keys[i - 1].time);
}
} // namespace

Vector3 PlaceAt(const TimelinePath& path, float time) {
    const Keys& keys = path.places;
    if (keys.empty()) return Vector3(0);
    if (keys.size() == 1 || time <= keys[0].time) return keys[0].to;
    if (time >= keys.back().time) return keys.back().to;
    size_t i = KeyIndexBefore(keys, time);
    float segmentSeconds = keys[i + 1].time - keys[i].time, t = (time - keys[i].time) / segmentSeconds;
    if (!path.smooth) return keys[i].to + (keys[i + 1].to - keys[i].to) * t;
    float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * keys[i].to + (t3 - 2 * t2 + t) * segmentSeconds * VelocityAt(keys, i) +
           (3 * t2 - 2 * t3) * keys[i + 1].to + (t3 - t2) * segmentSeconds * VelocityAt(keys, i + 1);
}

Vector3 DirectionAt(const TimelinePath& path, float time) {
    const Keys& keys = path.places;
    if (keys.size() < 2) return Vector3(0);
    // During a pause, returns the direction of the last movement or, if there was none yet, of the next.
    size_t i = KeyIndexBefore(keys, std::clamp(time, keys[0].time, keys.back().time));
    size_t movingKeyIndex = i;
    while (movingKeyIndex > 0 && SegmentVelocity(keys, movingKeyIndex) == Vector3(0)) --movingKeyIndex;
    if (SegmentVelocity(keys, movingKeyIndex) == Vector3(0))
        for (movingKeyIndex = i;
             movingKeyIndex + 2 < keys.size() && SegmentVelocity(keys, movingKeyIndex) == Vector3(0);)
            ++movingKeyIndex;
    if (!path.smooth) return SegmentVelocity(keys, movingKeyIndex);
    float startTime = keys[movingKeyIndex].time, endTime = keys[movingKeyIndex + 1].time,
          sampleOffset = (endTime - startTime) * 0.01f;
    float clampedTime = std::clamp(time, startTime + sampleOffset, endTime - sampleOffset);
    return PlaceAt(path, clampedTime + sampleOffset) - PlaceAt(path, clampedTime - sampleOffset);
}

} // namespace engine
