#pragma once

#include "platform/drawing/ArtPages.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/ScreenChanges.h"
#include "platform/drawing/Texture.h"

#include <array>
#include <functional>
#include <map>
#include <memory>

class Camera;
class Material;

// Draws with OpenGL ES 3. Nothing else in the game calls the GPU.
class Gpu {
public:
    // Makes a GPU that needs no window, for machines without a display. Logs an error and returns null if there is no
    // OpenGL ES 3.
    static std::shared_ptr<Gpu> CreateOffscreen();
    // Uses the OpenGL context that is current now: that of the window.
    Gpu();
    ~Gpu();
    Gpu(const Gpu&) = delete;
    Gpu& operator=(const Gpu&) = delete;

    // Draws what all cameras see into the window, whose size is given in pixels. Paints only what has changed since the
    // last call, and returns how much of the window that was, 0 … 1. At 0 there is nothing new to show.
    float DrawWindow(int width, int height);
    // Makes the next `DrawWindow` paint everything. Call it when the window may have lost what it showed.
    void InvalidateWindow();
    // Draws what all cameras see into a texture.
    void DrawScreen(Texture& target);
    // Draws what one camera sees into a texture.
    void Draw(const Camera& camera, Texture& target);
    // Paints the source over the whole target; see `Screen::Blit`.
    void Blit(const std::shared_ptr<const Texture>& source, Texture& target, const Material& material);
    // Fetches what was drawn into a texture, so that its pixels can be read.
    void ReadPixels(Texture& texture);
    // Waits until everything is drawn, for measurements.
    void Finish();

private:
    struct Context;
    struct Program;
    struct Picture;
    struct Garbage;

    explicit Gpu(std::shared_ptr<Context> context);
    void MakeWindowPicture(int width, int height);
    void FindChanges();
    void PaintChanges(int width, int height);
    void ForEachPart(const std::function<void()>& paint) const;
    void ForEachPart(const Rect& area, const std::function<void()>& paint) const;
    void LoadArt(const DrawList& list, const ArtPages::View& view);
    void SendVertices(const DrawList& list);
    void DrawCamera(const Camera& camera, int width, int height);
    void DrawCamera(const Camera& camera, const DrawList& list, int width, int height);
    void DrawTriangles(const DrawList& list, const ArtPages::View& view);
    void DrawCall(const DrawList& list, const DrawList::Call& call, const ArtPages::View& view);
    void DrawPasses(const Camera& camera, int width, int height);
    void DrawFullScreen(const Material& material, unsigned int mainTexture);
    // Sets the GPU up for the next draw call. `mainTexture`: instead of the material's own, if not 0. Returns false if
    // the material's shader doesn't exist.
    bool UseMaterial(const Material& material, const Matrix4& viewProjection, ColorSource colors,
                     unsigned int mainTexture = 0);
    const Program& GetProgram(const Shader& shader, ColorSource colors); // compiles the shader at the first call
    Fingerprint FingerprintOf(const Material& material);
    Picture& PictureOf(const Texture& texture);
    Picture& TargetOf(const Texture& texture); // the same picture, ready to be drawn into
    void BeginDrawing();
    void BindTarget(Texture& target);
    void DeleteGarbage();
    void ReleaseMemory();

    std::shared_ptr<Context> m_context;
    std::shared_ptr<Garbage> m_garbage;
    std::map<std::pair<const Shader*, ColorSource>, std::unique_ptr<Program>> m_programs;
    std::vector<Rect> m_parts;     // the parts of the window that are painted now, in pixels; empty: all of it
    DrawList m_list;               // for drawing into a texture
    std::vector<DrawList> m_lists; // for drawing into the window, one for each camera
    uint32_t m_lastContent = 0;    // the last number that a `Picture::content` got
    ArtPages m_pages;
    unsigned int m_vertexArray = 0;
    unsigned int m_vertexBuffer = 0;
    unsigned int m_indexBuffer = 0;
    unsigned int m_art = 0;                   // the texture array with the pages of `m_pages`
    std::array<int, 3> m_artSize{};           // width and height of a page, and the number of pages
    unsigned int m_white = 0;                 // the texture of materials that have none
    unsigned int m_passSource = 0;            // the picture that a full-screen pass reads
    std::array<int, 2> m_passSize{};          // its width and height
    std::unique_ptr<Picture> m_window;        // a copy of what the window shows
    std::unique_ptr<ScreenChanges> m_changes; // of the window
    int m_framesUntilRelease = 0;             // until `ReleaseMemory` is called; 0: it isn't needed
};
