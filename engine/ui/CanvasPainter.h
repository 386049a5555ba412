#pragma once
namespace engine {
class CanvasPainter {};
} // namespace engine
