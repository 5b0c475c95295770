#pragma once
#include "engine/core/Asset.hpp"
#include "engine/core/Worker.hpp"
#include "engine/draw/Image.hpp"

class Coverage;

enum class eTextureFilter { Smooth, Point };
enum class eTextureFormat {
    Color,
    Mask,     // one byte a pixel, read as white of that alpha
    Target,   // to be drawn into: without a graphics card it is copied and stretched several times as fast
};

// A picture that the graphics card reads: alpha is multiplied into its colours, row 0 is the top.
// It can be made before there is a window; the graphics card gets it when it is first drawn.
class Texture : public Asset {
public:
    // Down to a quarter of its size a picture stays smooth; smaller copies would mix neighbours of an atlas.
    static constexpr int SMALLER_COPIES = 2;
    using Sizes = std::vector<Image>;   // the picture as the card reads it, then copies of half the size each

    explicit Texture(Image image, eTextureFilter filter = eTextureFilter::Smooth);
    Texture(int width, int height, eTextureFormat format = eTextureFormat::Color);   // empty
    Texture(int width, int height, Prepared<Sizes> sizes);
    // With a way to get its pixels again, it gives its memory back when others need it and nobody has drawn it lately.
    Texture(int width, int height, Prepared<Sizes> sizes, std::function<Sizes()> readAgain);
    ~Texture() override;
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }
    unsigned Id() const;         // the graphics card's number, for drawing
    Image Read() const;          // back from the graphics card
    Coverage* Covered() const;   // none with a graphics card, and for what is drawn into

    // Without a graphics card, an atlas and its smaller copies lie side by side in one picture: each sprite reads the
    // size that suits it, and the driver, who has no choice, takes a quarter of the time. Call it before the first use.
    void KeepSizesTogether() const { wantsSizesTogether = true; }
    bool HasSizesTogether() const { return sizesTogether; }   // known once it has been drawn
    Vec4 PlaceOf(int halvings) const;                  // where that size begins, and its share of the whole
    float Halvings(float share, float pixels) const;   // how often that share is halved to get so many pixels
    static int SizeFor(float halvings);                // which size suits that best
    bool LeavesChoiceOfSize() const { return shrinks; }   // to the driver

    eTextureFilter Filter() const { return filter; }
    void SetFilter(eTextureFilter value) const;   // how it is read, not what it holds

    static const Texture& White();
    static inline int alive = 0;   // of all textures, to find leaks
    static inline size_t aliveBytes = 0;
    // Beyond these, the textures that were drawn longest ago make room.
    static inline size_t wantedBytes = 176 << 20;

protected:
    virtual void BeforeUse() const {}   // a texture that changes writes its changes here
    void WriteRows(int from, int count, const uint8_t* pixels) const;

private:
    size_t Bytes() const {
        return size_t(width) * height * (format == eTextureFormat::Mask ? 1 : 4) + copyBytes;
    }
    void Create() const;
    void WriteSizesTogether(Sizes& sizes) const;   // changes their order of colours
    int WidthOfSizes() const;
    void CountCopies(const Sizes& sizes) const;
    void ApplyFilter() const;
    void Rest() const;
    static void MakeRoom();

    int width, height;
    mutable size_t copyBytes = 0;   // of the smaller copies, once the graphics card has them
    eTextureFormat format;
    mutable eTextureFilter filter = eTextureFilter::Smooth;
    mutable bool shrinks = false;   // it has smaller copies that the driver knows
    mutable bool wantsSizesTogether = false, sizesTogether = false;
    mutable unsigned id = 0;
    mutable Prepared<Sizes> waiting;   // for the graphics card
    mutable std::unique_ptr<Coverage> coverage;
    std::function<Sizes()> readAgain;
    mutable bool rests = false;   // its pixels are in its file alone
    mutable double usedAt = 0;    // real time
};
