#include "platform/drawing/Gpu.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/Font.h"
#include "platform/drawing/SpriteArt.h"
#include "platform/files/PackedFrames.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <GLES3/gl3.h>
#include <glm/gtc/type_ptr.hpp>
#include <malloc.h>

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

namespace {

// Texture units. A material's textures other than "_MainTex" get those from `FirstFreeUnit` on.
enum Unit { ArtUnit, MainUnit, FirstFreeUnit };

constexpr int ReleaseMemoryAfter = 30; // frames in which no shader was compiled and `m_art` kept its size

constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr Rect Everywhere{-Infinity, -Infinity, Infinity, Infinity};

std::string LogOf(GLuint object, bool isProgram)
{
    char text[2000] = "";
    if (isProgram)
        glGetProgramInfoLog(object, sizeof(text), nullptr, text);
    else
        glGetShaderInfoLog(object, sizeof(text), nullptr, text);
    return text;
}

GLuint Compile(GLenum stage, const std::string& source, const std::string& name)
{
    const GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled)
        Debug::LogError("The shader \"" + name + "\" does not compile: " + LogOf(shader, /*isProgram=*/false));
    return shader;
}

GLuint MakeTexture(GLenum kind, GLint minFilter)
{
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(kind, texture);
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, minFilter);
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

// All pictures that `ArtPages` stores, in its order.
std::vector<ArtPages::Picture> AllPictures()
{
    std::vector<ArtPages::Picture> pictures;
    for (const SpriteArt& art : SpriteArt::All())
        pictures.push_back(
            {.width = art.width, .height = art.height, .texelsPerUnit = art.texels.Width() / art.covered.Width()});
    const Font& font = Font::Get();
    pictures.push_back(
        {.width = static_cast<int>(font.PictureWidth()), .height = static_cast<int>(font.PictureHeight())});
    return pictures;
}

std::vector<Pixel> Premultiplied(std::span<const Pixel> pixels)
{
    std::vector<Pixel> result(pixels.size());
    std::ranges::transform(pixels, result.begin(), [](Pixel p) {
        const auto multiplied = [&](uint8_t part) { return static_cast<uint8_t>((part * p.a + 127) / 255); };
        return Pixel{multiplied(p.r), multiplied(p.g), multiplied(p.b), p.a};
    });
    return result;
}

// Prepares each full-screen pass of the camera, and calls the function with the pass's material. While a pass is
// prepared, it may draw into another target.
void ForEachPass(const Camera& camera, const std::function<void(const Material&)>& use)
{
    for (const auto& component : camera.GetObject().Components()) {
        if (!component->IsActiveAndEnabled() || !component->GetType().Is(KeyOf<CameraPass>())) continue;
        if (const Material* material = static_cast<CameraPass&>(*component).Prepare()) use(*material);
    }
}

// The rectangle around triangles, in pixels. It needs no margin: a pixel is painted if its middle is in a triangle.
Rect AreaOf(std::span<const uint32_t> triangles, const DrawList& list, const Material& material,
            const ArtPages::View& view)
{
    if (material.GetShader()->MovesVertices()) return Everywhere;
    Rect area{Infinity, Infinity, -Infinity, -Infinity};
    for (const uint32_t index : triangles) {
        const Vector4 corner = view.viewProjection * Vector4(list.Vertices()[index].position, 1);
        if (corner.w <= 0) return Everywhere; // behind the camera
        const Vector2 pixel = (Vector2(corner) / corner.w * 0.5f + 0.5f) * view.pixels;
        area = {std::min(area.left, pixel.x), std::min(area.bottom, pixel.y), std::max(area.right, pixel.x),
                std::max(area.top, pixel.y)};
    }
    return area;
}

} // namespace

// An OpenGL context without a window.
struct Gpu::Context {
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;

    bool Open()
    {
        const auto getDisplay =
            reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
        if (getDisplay) display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)) return false;
        eglBindAPI(EGL_OPENGL_ES_API);
        // No type of surface is needed, since everything is drawn into textures.
        const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0) return false;
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
        return context != EGL_NO_CONTEXT && MakeCurrent();
    }
    bool MakeCurrent() const { return eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context); }
    ~Context()
    {
        if (display == EGL_NO_DISPLAY) return;
        eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        // The display stays open: closing it would unload the driver, which leaks memory each time.
        if (context != EGL_NO_CONTEXT) eglDestroyContext(display, context);
    }
};

// The OpenGL objects of destroyed textures. A texture may be destroyed at any time, even after the GPU, so its objects
// are only deleted when the GPU draws next.
struct Gpu::Garbage {
    std::vector<GLuint> textures, framebuffers, renderbuffers;
};

// The GPU's copy of a texture.
struct Gpu::Picture : Texture::GpuCopy {
    std::shared_ptr<Garbage> garbage; // of the GPU that made this copy
    GLuint texture = 0;
    GLuint framebuffer = 0; // 0 unless something is drawn into the texture
    GLuint depth = 0;       // depth and stencil, together with a framebuffer
    uint32_t version = 0;   // the `Texture::Version` of the pixels that were sent last
    uint32_t content = 0;   // gets a new number whenever the picture changes

    explicit Picture(std::shared_ptr<Garbage> gpuGarbage) : garbage(std::move(gpuGarbage))
    {
        glActiveTexture(GL_TEXTURE0 + MainUnit);
        texture = MakeTexture(GL_TEXTURE_2D, GL_LINEAR);
    }
    void MakeTarget(int width, int height) // lets the GPU draw into the picture
    {
        glGenRenderbuffers(1, &depth);
        glBindRenderbuffer(GL_RENDERBUFFER, depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
    }
    ~Picture() override
    {
        garbage->textures.push_back(texture);
        if (framebuffer) garbage->framebuffers.push_back(framebuffer);
        if (depth) garbage->renderbuffers.push_back(depth);
    }
};

// A compiled shader, with the locations of its values: negative for those that it doesn't use.
struct Gpu::Program {
    GLuint program = 0;
    GLint viewProjection = -1;
    GLint time = -1;
    std::vector<GLint> values; // in the order of `Shader::GetValues`

    Program(const Shader& shader, ColorSource colors) : program(glCreateProgram())
    {
        const GLuint vertex = Compile(GL_VERTEX_SHADER, shader.VertexSource(), shader.GetName());
        const GLuint fragment = Compile(GL_FRAGMENT_SHADER, shader.FragmentSource(colors), shader.GetName());
        glAttachShader(program, vertex);
        glAttachShader(program, fragment);
        glLinkProgram(program);
        glDeleteShader(vertex);
        glDeleteShader(fragment);
        GLint linked = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &linked);
        if (!linked)
            Debug::LogError("The shader \"" + shader.GetName() +
                            "\" does not link: " + LogOf(program, /*isProgram=*/true));

        glUseProgram(program);
        glUniform1i(glGetUniformLocation(program, "_Art"), ArtUnit);
        glUniform1i(glGetUniformLocation(program, "_MainTex"), MainUnit);
        viewProjection = glGetUniformLocation(program, "_ViewProjection");
        time = glGetUniformLocation(program, "_Time");
        for (const Shader::Value& value : shader.GetValues())
            values.push_back(glGetUniformLocation(program, value.name.c_str()));
    }
};

std::shared_ptr<Gpu> Gpu::CreateOffscreen()
{
    auto context = std::make_shared<Context>();
    if (!context->Open()) {
        Debug::LogError("This machine can't draw off screen: it has no OpenGL ES 3");
        return nullptr;
    }
    return std::shared_ptr<Gpu>(new Gpu(std::move(context)));
}

Gpu::Gpu() : Gpu(nullptr) {}

Gpu::Gpu(std::shared_ptr<Context> context)
    : m_context(std::move(context)), m_garbage(std::make_shared<Garbage>()), m_pages(AllPictures())
{
    glGenVertexArrays(1, &m_vertexArray);
    glBindVertexArray(m_vertexArray);
    glGenBuffers(1, &m_vertexBuffer);
    glGenBuffers(1, &m_indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    const auto attribute = [](GLuint index, GLint size, GLenum type, size_t offset) {
        const bool becomesFraction = type != GL_FLOAT; // the shader reads 255 as 1
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, becomesFraction, sizeof(Vertex), reinterpret_cast<void*>(offset));
    };
    // The first number is the input's `location` in `Shader::VertexSource`.
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 3, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 4, GL_BYTE, offsetof(Vertex, normal));
    glFrontFace(GL_CW);

    m_white = MakeTexture(GL_TEXTURE_2D, GL_LINEAR);
    constexpr Pixel White{255, 255, 255, 255};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &White);
    m_passSource = MakeTexture(GL_TEXTURE_2D, GL_LINEAR);
}

// All textures, buffers and programs are deleted with the context.
Gpu::~Gpu() = default;

// Loads the pictures that a list shows and that aren't on the pages yet.
void Gpu::LoadArt(const DrawList& list, const ArtPages::View& view)
{
    const auto newNumbers = m_pages.MakeRoomFor(list.Vertices(), list.Indices(), view); // indices in `AllPictures`
    if (newNumbers.empty()) return;
    glActiveTexture(GL_TEXTURE0 + ArtUnit);
    const std::array<int, 3> size{m_pages.PageWidth(), m_pages.PageHeight(), static_cast<int>(m_pages.PageCount())};
    // The size changes only when all pictures get new places: then `newNumbers` holds every one that is still shown.
    if (std::exchange(m_artSize, size) != size) {
        m_framesUntilRelease = ReleaseMemoryAfter;
        glDeleteTextures(1, &m_art);
        m_art = MakeTexture(GL_TEXTURE_2D_ARRAY, GL_LINEAR_MIPMAP_LINEAR);
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, ArtPages::SmallestMipmap + 1, GL_RGBA8, size[0], size[1], size[2]);
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, m_art);
    const auto file = Resources::Load("art/sprites.packed"); // in memory only until this function returns
    for (const uint32_t number : newNumbers) {
        const ArtPages::Place place = m_pages.PlaceOf(number);
        const auto upload = [&](int level, int width, int height, const std::byte* texels) {
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, place.x >> level, place.y >> level, place.page, width, height,
                            1, GL_RGBA, GL_UNSIGNED_BYTE, texels);
        };
        if (number == m_pages.FontPicture()) {
            const Font& font = Font::Get();
            upload(0, static_cast<int>(font.PictureWidth()), static_cast<int>(font.PictureHeight()),
                   font.Picture().get());
        } else if (file) {
            const SpriteArt& art = SpriteArt::All()[number];
            PackedFrames shrunkPictures(file->Bytes().subspan(art.start)); // the full size first
            shrunkPictures.Skip(place.halvings);
            for (int level = 0; level <= ArtPages::SmallestMipmap; ++level) {
                const int totalHalvings = level + place.halvings;
                const auto shrunk = [&](int length) { return (length + (1 << totalHalvings) - 1) >> totalHalvings; };
                const std::span<const std::byte> texels = shrunkPictures.Next();
                const int width = shrunk(art.width), height = shrunk(art.height);
                if (texels.size() == static_cast<size_t>(width) * static_cast<size_t>(height) * sizeof(Pixel))
                    upload(level, width, height, texels.data());
            }
        }
    }
}

float Gpu::DrawWindow(int width, int height)
{
    if (m_framesUntilRelease > 0 && --m_framesUntilRelease == 0) ReleaseMemory();
    BeginDrawing();
    const Vector2 size(width, height);
    if (!m_changes || m_changes->GetSize() != size) {
        m_changes = std::make_unique<ScreenChanges>(size);
        MakeWindowPicture(width, height);
    }
    FindChanges();
    float painted = 0;
    for (const Rect& part : m_parts)
        painted += part.Width() * part.Height() / (size.x * size.y);
    if (painted == 0) return 0; // `m_parts` is empty, since nothing has changed

    // From here on, an empty `m_parts` means the whole window, which is quicker than one part of that size.
    if (painted == 1) m_parts.clear();
    PaintChanges(width, height);
    m_parts.clear(); // what is drawn into textures is always painted whole

    // Copies the whole picture: the window's buffer needn't hold what the window showed last.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_window->framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return painted;
}

void Gpu::InvalidateWindow()
{
    if (m_changes) m_changes->Invalidate();
}

// Makes the picture that `DrawWindow` copies into the window. If possible it has a window's own format, with the top
// row first and blue before red: without graphics hardware, copying it then takes a thirtieth of the time.
void Gpu::MakeWindowPicture(int width, int height)
{
    const std::string_view extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    const auto has = [&](std::string_view name) { return extensions.find(name) != std::string_view::npos; };
    const bool canFlip = has("GL_MESA_framebuffer_flip_y") && has("GL_EXT_texture_format_BGRA8888");
    const GLenum format = canFlip ? GL_BGRA_EXT : GL_RGBA;
    m_window = std::make_unique<Picture>(m_garbage);
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(format), width, height, 0, format, GL_UNSIGNED_BYTE, nullptr);
    m_window->MakeTarget(width, height);
    if (!canFlip) return;
    const auto set =
        reinterpret_cast<PFNGLFRAMEBUFFERPARAMETERIMESAPROC>(eglGetProcAddress("glFramebufferParameteriMESA"));
    set(GL_FRAMEBUFFER, GL_FRAMEBUFFER_FLIP_Y_MESA, GL_TRUE);
}

void Gpu::FindChanges()
{
    const std::vector<Camera*>& cameras = Camera::All();
    const auto fingerprintOf = [this](const Material& material) { return FingerprintOf(material); };
    m_lists.resize(std::max(m_lists.size(), cameras.size()));
    for (size_t i = 0; i < cameras.size(); ++i) {
        m_lists[i].Collect(*cameras[i]);
        m_changes->AddCamera(*cameras[i], m_lists[i], fingerprintOf);
        ForEachPass(*cameras[i], [&](const Material& material) { m_changes->AddPass(fingerprintOf(material)); });
    }
    m_parts = m_changes->FinishFrame();
}

void Gpu::PaintChanges(int width, int height)
{
    if (!m_parts.empty()) glEnable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_FRAMEBUFFER, m_window->framebuffer);
    glViewport(0, 0, width, height);
    const std::vector<Camera*>& cameras = Camera::All();
    // Between two scenes, for example, no camera clears the picture.
    if (cameras.empty() || cameras[0]->GetClear() != CameraClear::Color) {
        glClearColor(0, 0, 0, 1);
        ForEachPart([] { glClear(GL_COLOR_BUFFER_BIT); });
    }
    for (size_t i = 0; i < cameras.size(); ++i) {
        m_lists[i].DropHidden(cameras[i]->GetProjectionMatrix() * cameras[i]->GetViewMatrix(), {width, height});
        DrawCamera(*cameras[i], m_lists[i], width, height);
    }
    glDisable(GL_SCISSOR_TEST);
}

// Calls `paint` once for each of `m_parts`, and keeps it from painting outside that part. Without parts, calls it once
// for the whole picture.
void Gpu::ForEachPart(const std::function<void()>& paint) const { ForEachPart(Everywhere, paint); }

// The same, for something that is visible only in an area of the picture: leaves out the parts that don't overlap it.
void Gpu::ForEachPart(const Rect& area, const std::function<void()>& paint) const
{
    if (m_parts.empty()) return paint();
    for (const Rect& part : m_parts) {
        if (!part.Overlaps(area)) continue; // painting nothing takes the driver time, too
        glScissor(static_cast<GLint>(part.left), static_cast<GLint>(part.bottom), static_cast<GLsizei>(part.Width()),
                  static_cast<GLsizei>(part.Height()));
        paint();
    }
}

// Returns unused memory to the system. After a change of scene there is much: the shader compiler's, and the last
// scene's.
void Gpu::ReleaseMemory()
{
    glReleaseShaderCompiler();
    malloc_trim(0);
}

void Gpu::DrawScreen(Texture& target)
{
    BindTarget(target);
    for (const Camera* camera : Camera::All())
        DrawCamera(*camera, target.GetWidth(), target.GetHeight());
}

void Gpu::Draw(const Camera& camera, Texture& target)
{
    BindTarget(target);
    DrawCamera(camera, target.GetWidth(), target.GetHeight());
}

void Gpu::BeginDrawing()
{
    if (m_context) m_context->MakeCurrent();
    DeleteGarbage();
}

void Gpu::BindTarget(Texture& target)
{
    BeginDrawing();
    Picture& picture = TargetOf(target);
    picture.content = ++m_lastContent; // lets `FingerprintOf` notice that the picture changes
    glBindFramebuffer(GL_FRAMEBUFFER, picture.framebuffer);
    glViewport(0, 0, target.GetWidth(), target.GetHeight());
}

void Gpu::DrawCamera(const Camera& camera, int width, int height)
{
    m_list.Collect(camera);
    m_list.DropHidden(camera.GetProjectionMatrix() * camera.GetViewMatrix(), {width, height});
    DrawCamera(camera, m_list, width, height);
}

void Gpu::DrawCamera(const Camera& camera, const DrawList& list, int width, int height)
{
    glDepthMask(GL_TRUE);
    glStencilMask(0xFF);
    const Color back = camera.GetBackground();
    glClearColor(back.r * back.a, back.g * back.a, back.b * back.a, back.a);
    // Clears the stencil with the depth: they share a buffer, in which it is slow to clear one alone. Nothing needs the
    // old stencil, since masks clear it before they use it.
    constexpr GLbitfield Depth = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    if (camera.GetClear() == CameraClear::Color) ForEachPart([] { glClear(GL_COLOR_BUFFER_BIT | Depth); });
    if (camera.GetClear() == CameraClear::Depth) ForEachPart([] { glClear(Depth); });

    DrawTriangles(list, {camera.GetProjectionMatrix() * camera.GetViewMatrix(), {width, height}});
    DrawPasses(camera, width, height);
}

// Draws all calls of the list. The stencil buffer holds the masks: it counts how many of them overlap at each pixel.
void Gpu::DrawTriangles(const DrawList& list, const ArtPages::View& view)
{
    if (list.Vertices().empty()) return;
    LoadArt(list, view);
    glBindVertexArray(m_vertexArray);
    SendVertices(list);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Indices().size_bytes()), list.Indices().data(),
                 GL_STREAM_DRAW);
    for (const DrawList::Call& call : list.Calls()) {
        if (call.kind == DrawList::Call::ClearMasks) {
            ForEachPart([] { glClear(GL_STENCIL_BUFFER_BIT); });
            continue;
        }
        const bool addsMask = call.kind == DrawList::Call::AddMask;
        if (addsMask || call.maskDepth > 0) {
            glEnable(GL_STENCIL_TEST);
            glStencilFunc(GL_EQUAL, call.maskDepth, 0xFF);
            glStencilOp(GL_KEEP, GL_KEEP, addsMask ? GL_INCR : GL_KEEP);
        } else {
            glDisable(GL_STENCIL_TEST);
        }
        if (addsMask) glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        DrawCall(list, call, view);
        if (addsMask) glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    glDisable(GL_STENCIL_TEST);
}

// Splits the call where that is faster: without graphics hardware, a shader that can draw letters takes longer for
// every pixel. So sprites that follow each other without letters between them, and together cover a large area, get a
// draw call of their own, with a simpler shader.
void Gpu::DrawCall(const DrawList& list, const DrawList::Call& call, const ArtPages::View& view)
{
    const auto draw = [&](ColorSource colors, uint32_t first, uint32_t end) {
        if (first == end || !UseMaterial(*call.material, view.viewProjection, colors)) return;
        const std::span<const uint32_t> triangles = list.Indices().subspan(first, end - first);
        ForEachPart(m_parts.empty() ? Everywhere : AreaOf(triangles, list, *call.material, view), [&] {
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(end - first), GL_UNSIGNED_INT,
                           reinterpret_cast<void*>(first * sizeof(uint32_t)));
        });
    };
    const uint32_t end = call.firstIndex + call.indexCount;
    // The simpler shaders can't read a material's own texture.
    if (call.material->GetMainTexture()) return draw(ColorSource::Anywhere, call.firstIndex, end);

    constexpr float Large = 30'000; // square units
    const auto corner = [&](uint32_t index) -> const Vertex& { return list.Vertices()[list.Indices()[index]]; };
    const auto showsSprite = [&](uint32_t index) { return corner(index).uv.z >= 0; }; // else a letter or plain white
    uint32_t drawnEnd = call.firstIndex; // all triangles before this index are drawn
    // Each round measures the next row of sprites, then skips the letters behind it.
    for (uint32_t i = call.firstIndex; i < end;) {
        const uint32_t firstSprite = i;
        float area = 0;
        for (; i < end && showsSprite(i); i += 3) {
            const Vector3 a = corner(i + 1).position - corner(i).position;
            const Vector3 b = corner(i + 2).position - corner(i).position;
            area += std::abs(a.x * b.y - a.y * b.x) / 2;
        }
        if (area > Large) {
            draw(ColorSource::ArtAndLetters, drawnEnd, firstSprite);
            draw(ColorSource::Art, firstSprite, i);
            drawnEnd = i;
        }
        while (i < end && !showsSprite(i))
            i += 3;
    }
    draw(ColorSource::ArtAndLetters, drawnEnd, end);
}

// Sends the vertices to the GPU. In the list, sprites and letters have coordinates in a picture of their own; the GPU
// gets coordinates on the pages where these pictures are stored.
void Gpu::SendVertices(const DrawList& list)
{
    const auto bytes = static_cast<GLsizeiptr>(list.Vertices().size_bytes());
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, bytes, nullptr, GL_STREAM_DRAW);
    auto* vertex = static_cast<Vertex*>(
        glMapBufferRange(GL_ARRAY_BUFFER, 0, bytes, GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT));
    if (!vertex) return;
    const auto width = static_cast<float>(m_pages.PageWidth()), height = static_cast<float>(m_pages.PageHeight());
    for (Vertex sent : list.Vertices()) {
        if (const ArtPages::Place* place = m_pages.PlaceOf(sent)) {
            const bool isLetter = sent.uv.z < 0;
            const auto reduction = static_cast<float>(1 << place->halvings);
            sent.uv.x = (sent.uv.x / reduction + place->x) / width;
            sent.uv.y = (sent.uv.y / reduction + place->y) / height;
            sent.normal |= static_cast<uint32_t>(place->halvings) << 24; // in the normal's free byte, for the shaders
            // A sprite's z becomes the page. A letter's z is negative: `Vertex::FromFont`, minus its layer (0 … 3),
            // minus its boldness. Each further page lowers it by the number of layers.
            sent.uv.z = isLetter ? sent.uv.z - place->page * Font::Layers : place->page;
        }
        *vertex++ = sent;
    }
    glUnmapBuffer(GL_ARRAY_BUFFER);
}

// Runs the camera's full-screen passes. Each reads a copy of the picture and paints over the picture itself.
void Gpu::DrawPasses(const Camera& camera, int width, int height)
{
    GLint target = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &target);
    ForEachPass(camera, [&](const Material& material) {
        // `CameraPass::Prepare` may have drawn into another target.
        glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(target));
        glViewport(0, 0, width, height);
        glActiveTexture(GL_TEXTURE0 + MainUnit);
        glBindTexture(GL_TEXTURE_2D, m_passSource);
        if (m_passSize == std::array{width, height}) {
            glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, width, height);
        } else {
            glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 0, 0, width, height, 0); // also gives `m_passSource` that size
            m_passSize = {width, height};
        }
        DrawFullScreen(material, m_passSource);
    });
}

void Gpu::DrawFullScreen(const Material& material, unsigned int mainTexture)
{
    const auto corner = [](float x, float y) {
        constexpr uint32_t White = ~0u;
        return Vertex{{x * 2 - 1, y * 2 - 1, 0}, {x, y, Vertex::FromMaterial}, White, /*normal=*/0};
    };
    const Vertex corners[] = {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
    constexpr uint32_t Indices[] = {0, 1, 2, 0, 2, 3};
    // `ColorSource::Picture`: the shader reads the main texture, but no sprites or letters.
    if (!UseMaterial(material, Matrix4(1), ColorSource::Picture, mainTexture)) return;
    glDisable(GL_BLEND);
    glBindVertexArray(m_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, sizeof(corners), corners, GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, sizeof(Indices), Indices, GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_INT, nullptr);
}

void Gpu::Blit(const std::shared_ptr<const Texture>& source, Texture& target, const Material& material)
{
    BindTarget(target);
    DrawFullScreen(material, PictureOf(*source).texture);
}

void Gpu::ReadPixels(Texture& texture)
{
    BindTarget(texture);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, texture.GetWidth(), texture.GetHeight(), GL_RGBA, GL_UNSIGNED_BYTE, texture.Pixels().data());
    if (const GLenum error = glGetError())
        Debug::LogError("OpenGL reported error " + std::to_string(error) + " since the last reading");
    // On the GPU, colours are multiplied by their alpha; in a texture they aren't.
    for (Pixel& p : texture.Pixels()) {
        const auto divided = [&](uint8_t part) {
            return static_cast<uint8_t>(std::min(255, (part * 255 + p.a / 2) / p.a));
        };
        if (p.a != 0 && p.a != 255) p = {divided(p.r), divided(p.g), divided(p.b), p.a};
    }
}

void Gpu::Finish() { glFinish(); }

const Gpu::Program& Gpu::GetProgram(const Shader& shader, ColorSource colors)
{
    auto& program = m_programs[{&shader, colors}];
    if (!program) {
        program = std::make_unique<Program>(shader, colors);
        m_framesUntilRelease = ReleaseMemoryAfter;
    }
    return *program;
}

bool Gpu::UseMaterial(const Material& material, const Matrix4& viewProjection, ColorSource colors,
                      unsigned int mainTexture)
{
    const Shader* shader = material.GetShader();
    if (!shader) return false;
    const Program& program = GetProgram(*shader, colors);
    glUseProgram(program.program);
    glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, glm::value_ptr(viewProjection));
    glUniform1f(program.time, static_cast<float>(Time::Now()));

    const auto bind = [](int unit, GLenum kind, GLuint texture) {
        glActiveTexture(static_cast<GLenum>(GL_TEXTURE0 + unit));
        glBindTexture(kind, texture);
    };
    const auto textureOf = [&](std::string_view name) {
        const auto texture = material.GetTexture(name);
        return texture ? PictureOf(*texture).texture : m_white;
    };
    const GLuint main = mainTexture ? mainTexture : textureOf("_MainTex");
    int freeUnit = FirstFreeUnit;
    for (size_t i = 0; i < program.values.size(); ++i) {
        const Shader::Value& value = shader->GetValues()[i];
        const GLint location = program.values[i];
        const Vector4 number = material.GetVector(value.name);
        switch (value.kind) {
        case ValueKind::Float:
            glUniform1f(location, number.x);
            break;
        case ValueKind::Integer:
            glUniform1i(location, static_cast<GLint>(number.x));
            break;
        case ValueKind::Vector2:
            glUniform2f(location, number.x, number.y);
            break;
        case ValueKind::Vector3:
            glUniform3f(location, number.x, number.y, number.z);
            break;
        case ValueKind::Vector4:
            glUniform4f(location, number.x, number.y, number.z, number.w);
            break;
        case ValueKind::Texture:
            bind(freeUnit, GL_TEXTURE_2D, textureOf(value.name));
            glUniform1i(location, freeUnit++);
            break;
        }
    }
    bind(ArtUnit, GL_TEXTURE_2D_ARRAY, m_art);
    bind(MainUnit, GL_TEXTURE_2D, main);

    const auto set = [](GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); };
    set(GL_BLEND, material.GetBlend() != BlendMode::Opaque);
    switch (material.GetBlend()) {
    case BlendMode::Additive:
        glBlendFunc(GL_ONE, GL_ONE);
        break;
    case BlendMode::Multiply:
        glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
        break;
    default:
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    set(GL_CULL_FACE, material.GetCull() != CullMode::None);
    glCullFace(material.GetCull() == CullMode::Front ? GL_FRONT : GL_BACK);
    set(GL_DEPTH_TEST, material.GetDepthTest());
    glDepthFunc(GL_LEQUAL);
    return true;
}

// Must cover every value that `UseMaterial` takes from the material: the changes of one that is missing here would
// leave stale spots on the screen.
Fingerprint Gpu::FingerprintOf(const Material& material)
{
    Fingerprint result;
    const Shader* shader = material.GetShader();
    if (!shader) return result;
    const auto addTexture = [&](std::string_view name) {
        const auto texture = material.GetTexture(name);
        result.Add(texture ? PictureOf(*texture).content : 0);
    };
    result.Add(shader);
    result.Add(material.GetBlend());
    result.Add(material.GetCull());
    result.Add(material.GetDepthTest());
    addTexture("_MainTex");
    for (const Shader::Value& value : shader->GetValues())
        value.kind == ValueKind::Texture ? addTexture(value.name) : result.Add(material.GetVector(value.name));
    // A shader that uses the time changes in every frame. Any of its compiled programs tells whether it does; this
    // looks for the first.
    const auto program = m_programs.lower_bound({shader, ColorSource{}});
    if (program != m_programs.end() && program->first.first == shader && program->second->time >= 0)
        result.Add(Time::Now());
    return result;
}

// Returns the GPU's copy of the texture, after bringing it up to date.
Gpu::Picture& Gpu::PictureOf(const Texture& texture)
{
    auto* picture = static_cast<Picture*>(texture.GpuCopySlot().get());
    if (!picture || picture->garbage != m_garbage) { // there is no copy, or another GPU made it
        auto made = std::make_shared<Picture>(m_garbage);
        picture = made.get();
        texture.GpuCopySlot() = std::move(made);
    }
    if (picture->version != texture.Version()) {
        picture->version = texture.Version();
        picture->content = ++m_lastContent;
        glActiveTexture(GL_TEXTURE0 + MainUnit);
        glBindTexture(GL_TEXTURE_2D, picture->texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.GetWidth(), texture.GetHeight(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     Premultiplied(texture.Pixels()).data());
    }
    return *picture;
}

Gpu::Picture& Gpu::TargetOf(const Texture& texture)
{
    Picture& picture = PictureOf(texture);
    if (!picture.framebuffer) picture.MakeTarget(texture.GetWidth(), texture.GetHeight());
    return picture;
}

void Gpu::DeleteGarbage()
{
    Garbage& garbage = *m_garbage;
    glDeleteTextures(static_cast<GLsizei>(garbage.textures.size()), garbage.textures.data());
    glDeleteFramebuffers(static_cast<GLsizei>(garbage.framebuffers.size()), garbage.framebuffers.data());
    glDeleteRenderbuffers(static_cast<GLsizei>(garbage.renderbuffers.size()), garbage.renderbuffers.data());
    garbage.textures.clear();
    garbage.framebuffers.clear();
    garbage.renderbuffers.clear();
}
