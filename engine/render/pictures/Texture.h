// A picture for drawing. It is uploaded to the graphics card when it is first drawn, so it can be loaded
// without a display.
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/render/GraphicsName.h"
#include "engine/render/pictures/Picture.h"

namespace engine {

class Texture : public Asset {
  public:
    // Smooth: linear, with mipmaps, for pictures that are shown smaller than they are.
    enum class Filter { Nearest, Linear, Smooth };
    enum class Wrap { Clamp, Repeat };

    Texture() = default;
    explicit Texture(Picture image, Filter filter = Filter::Linear, Wrap wrap = Wrap::Clamp);
    // Has pixels only on the graphics card. They are undefined at first, and lost when the display closes.
    Texture(int width, int height);
    ~Texture() override;
    Texture(const Texture&) = delete;

    static std::shared_ptr<Texture> White();

    int Width() const { return width_; }
    int Height() const { return height_; }
    Vector2 Size() const { return {width_, height_}; }

    // Uploads only the red channel, which takes a quarter of the memory. Call it before the first use, and
    // don't `Write` to such a texture.
    void SetGrey() { isGrey_ = true; }

    bool IsUploaded() const { return handle_ != 0; }

    // The pixels as loaded or written. Empty if they are only on the graphics card.
    const Picture& Pixels() const { return image_; }
    // Copies `picture` into the texture, with its lower left corner at x, y. Used to add glyphs to an atlas.
    void Write(int x, int y, const Picture& picture);
    void MakeMipmaps(); // makes the mipmaps in advance

    void SetFilter(Filter filter);

    virtual unsigned Handle(); // its OpenGL name; 0 without a display
    void Bind(int textureUnit);

  protected:
    int width_ = 0, height_ = 0;
    GraphicsName handle_;
    bool areSamplingSettingsStale_ = true; // whether `Bind` has to set the filter and the wrap mode

  private:
    struct Part {
        int x, y, width, height;
    };
    void CreateHandle();
    void AllocateMipmapLevel(int level, int width, int height);
    void UploadPart(int mipmapLevel, const Picture& picture, const Part& part, int x, int y);
    void UploadStaleParts();

    bool isGrey_ = false;
    Picture image_;
    std::vector<Picture> pendingMipmaps_; // yet to be uploaded
    Filter filter_ = Filter::Linear;
    Wrap wrap_ = Wrap::Clamp;
    std::vector<Part> staleParts_; // changed since the last upload
};

} // namespace engine
