/*
 * Two pictures take turns. Begin clears one and hands it out, Finish swaps it with the finished
 * one, and the captures read that. A new size takes hold at the next Begin, which replaces a
 * picture that does not match.
 */
#include "engine/draw/Screen.hpp"
#include "engine/draw/RenderTarget.hpp"

static int width = 1280, height = 720;
static std::unique_ptr<RenderTarget> drawn, finished;

int Screen::Width() { return width; }
int Screen::Height() { return height; }

void Screen::Resize(int newWidth, int newHeight) {
    width = std::max(newWidth, 1);
    // At least 1, since Aspect divides by the height.
    height = std::max(newHeight, 1);
}

RenderTarget& Screen::Begin() {
    if (!drawn || drawn->Width() != width || drawn->Height() != height) {
        drawn = std::make_unique<RenderTarget>(width, height);
    }
    drawn->Clear(Color::BLACK);
    return *drawn;
}

void Screen::Finish() { std::swap(drawn, finished); }

void Screen::DrawPostponed() {
    // Emptied before the call, so a capture made while drawing does not start the drawing again.
    if (const auto draw = std::exchange(postponed, nullptr)) draw();
}

Image Screen::Capture() {
    DrawPostponed();
    if (!finished) return {};
    Image image = finished->Read();
    for (size_t i = 3; i < image.pixels.size(); i += 4)
        image.pixels[i] = 255;   // the window has nothing behind it
    return image;
}

Ptr<Texture> Screen::CaptureTexture() {
    DrawPostponed();
    if (!finished) return nullptr;
    RenderTarget copy(finished->Width(), finished->Height());
    copy.CopyFrom(*finished);
    return copy.texture;
}

RenderTarget* Screen::Finished() { return finished.get(); }

void Screen::Release() {
    postponed = nullptr;
    drawn.reset();
    finished.reset();
}
