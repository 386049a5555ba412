// A picture for drawing. It is sent to the graphics card when first drawn, so it can be loaded without a
// display.
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/render/GraphicsName.h"
#include "engine/render/pictures/Picture.h"

namespace engine {

class Texture : public Asset {
  public:
    // Smooth: with smaller copies, for pictures that are shown small.
    enum class Filter { Nearest, Linear, Smooth };
    enum class Wrap { Clamp, Repeat };

    Texture() = default;
    explicit Texture(Picture image, Filter filter = Filter::Linear, Wrap wrap = Wrap::Clamp);
    // Its pixels are only in the graphics library, and go with the display; at first they are anything.
    Texture(int width, int height);
    ~Texture() override;
    Texture(const Texture&) = delete;

    static std::shared_ptr<Texture> White();

    int Width() const { return width_; }
    int Height() const { return height_; }
    Vector2 Size() const { return {width_, height_}; }

    // Before it is first drawn: only its red is sent, in a quarter of the bytes. Nothing is written over it.
    void SetGrey() { grey_ = true; }

    bool IsSent() const { return handle_ != 0; }

    // The pixels as loaded or written; empty for those that are only in the graphics library.
    const Picture& Pixels() const { return image_; }
    // Overwrites a part with `picture`, its lower left corner at x, y: how glyphs join an atlas.
    void Write(int x, int y, const Picture& picture);
    void MakeCopies(); // the smaller ones that `Smooth` shows, before they are first needed

    void SetFilter(Filter filter);

    virtual unsigned Handle(); // its name in the graphics library; 0 without a display
    void Bind(int unit);

  protected:
    int width_ = 0, height_ = 0;
    GraphicsName handle_;
    bool samplingStale_ = true;

  private:
    struct Part {
        int x, y, width, height;
    };
    void Begin();
    void Reserve(int level, int width, int height);
    void Send(int level, const Picture& from, const Part& part, int x, int y);
    void SendStale();

    bool grey_ = false;
    Picture image_;
    std::vector<Picture> copies_; // until they are sent
    Filter filter_ = Filter::Linear;
    Wrap wrap_ = Wrap::Clamp;
    std::vector<Part> stale_; // what changed since it was sent
};

} // namespace engine
