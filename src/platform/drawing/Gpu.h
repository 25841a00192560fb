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
    // On a context of its own, for machines without a display; null, and a line in the log, if that fails.
    static std::shared_ptr<Gpu> CreateOffscreen();
    // On the context that is current now.
    Gpu();
    ~Gpu();
    Gpu(const Gpu&) = delete;
    Gpu& operator=(const Gpu&) = delete;

    // What all cameras see, into the window of that many pixels. Only what has changed is painted; returns how much of
    // it that was, 0 … 1. At 0 the window stays as it is.
    float DrawWindow(int width, int height);
    // Makes the next `DrawWindow` paint everything, for a window that may have lost what it showed.
    void ForgetWindow();
    // What all cameras see, or one of them, into a texture.
    void DrawScreen(Texture& target);
    void Draw(const Camera& camera, Texture& target);
    void Blit(const std::shared_ptr<const Texture>& source, Texture& target, const Material& material);
    void Read(Texture& texture);
    // Waits until all is drawn, for measurements.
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
    void InParts(const std::function<void()>& paint) const;
    void InParts(const Rect& place, const std::function<void()>& paint) const; // only in parts that overlap `place`
    void LoadArt(const DrawList& list, const ArtPages::View& view);
    void SendVertices(const DrawList& list);
    void DrawCamera(const Camera& camera, int width, int height);
    void DrawCamera(const Camera& camera, const DrawList& list, int width, int height);
    void Draw(const DrawList& list, const ArtPages::View& view);
    void Paint(const DrawList& list, const DrawList::Call& call, const ArtPages::View& view);
    void DrawPasses(const Camera& camera, int width, int height);
    void DrawFullScreen(const Material& material, unsigned int mainTexture);
    bool Use(const Material& material, const Matrix4& viewProjection, ColorSource colors, unsigned int mainTexture = 0);
    const Program& GetProgram(const Shader& shader, ColorSource colors);
    Fingerprint FingerprintOf(const Material& material);
    Picture& PictureOf(const Texture& texture, bool asTarget);
    void Begin();
    void BindTarget(Texture& target);
    void EmptyGarbage();
    void Tidy();

    std::shared_ptr<Context> m_context;
    std::shared_ptr<Garbage> m_garbage;
    std::map<std::pair<const Shader*, ColorSource>, std::unique_ptr<Program>> m_programs;
    std::vector<Rect> m_parts; // of the picture, in pixels, that are painted; none: all of it
    DrawList m_list;
    std::vector<DrawList> m_lists; // of all cameras
    uint32_t m_contents = 0;       // the last number given to a `Picture::content`
    ArtPages m_pages;
    unsigned int m_vertexArray = 0;
    unsigned int m_vertexBuffer = 0;
    unsigned int m_indexBuffer = 0;
    unsigned int m_art = 0;
    std::array<int, 3> m_artSize{}; // width and height of a page, and the number of pages
    unsigned int m_white = 0;
    unsigned int m_passSource = 0;            // the picture that a full-screen pass reads
    std::array<int, 2> m_passSize{};          // its width and height
    std::unique_ptr<Picture> m_window;        // what the window shows
    std::unique_ptr<ScreenChanges> m_changes; // of the window's picture
    int m_framesToTidy = 0;
};
