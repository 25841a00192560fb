/*
 * Draws two pictures for people to look at, a match and a sheet of all sprites, and saves them.
 * Little is asserted: that the file of the match exists and that there are sprites at all. Both
 * tests place their objects through `Add`, on which the helpers for sprites, texts and tiles
 * build. Depth follows from z, where a smaller value is nearer to the viewer: the scenery is at
 * 100, the squares at 40 and the tiles at 20.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

namespace {

// Position and scale are relative to `parent`, so whatever is added to a tile or a panel moves and
// shrinks with it. The scale leaves z alone, which keeps the distances between layers the same at
// any size.
template <class T>
T& Add(SceneObject& parent, std::string_view name, Vector3 position, float scale = 1)
{
    SceneObject& object = SceneObject::Create(name, &parent);
    object.GetTransform().SetLocalPosition(position);
    object.GetTransform().SetLocalScale({scale, scale, 1});
    return object.AddComponent<T>();
}

Sprite& AddSprite(SceneObject& parent, std::string_view sprite, Vector3 position, float scale = 1)
{
    Sprite& component = Add<Sprite>(parent, sprite, position, scale);
    component.SetSprite(sprite);
    return component;
}

TextMesh& AddText(SceneObject& parent, std::string_view text, Vector3 position, float size, uint32_t color)
{
    TextMesh& mesh = Add<TextMesh>(parent, text, position);
    mesh.SetText(text);
    mesh.SetSize(size);
    mesh.SetWeight(FontWeight::ExtraBold);
    mesh.SetColor(Color::Hex(color));
    return mesh;
}

// Letter and points are children of the tile and given in its units: at a scale of 0.75, the
// points at x = 42 end 31.5 from its middle. They are anchored at their right edge, so "1" and
// "10" end at the same place. The -0.1 puts both just in front of the tile.
void AddTile(SceneObject& parent, std::string_view face, std::string_view letter, std::string_view points,
             Vector3 position, float scale)
{
    Sprite& tile = AddSprite(parent, face, position, scale);
    AddText(tile.GetObject(), letter, {-3, 3.5f, -0.1f}, 70, 0x0A1F28);
    AddText(tile.GetObject(), points, {42, -26, -0.1f}, 25, 0x0A1F28).SetAnchor(Anchor::MiddleRight);
}

} // namespace

// Draws what a match looks like, from its sprites and texts alone: build/screens/match_parts.png.
TEST(Screen, DrawsAMatch)
{
    World world;
    SceneObject& scene = SceneObject::Create("match");
    scene.AddComponent<Camera>();
    AddSprite(scene, "scenery_match", {0, 0, 100});

    SlicedSprite& frame = Add<SlicedSprite>(scene, "bed", {0, -40, 50});
    frame.SetSprite("board_bed");
    frame.SetDimensions({721, 721});
    // One character for each square, from the top row down; a space gives a plain square. Each
    // text must have 9 characters, as the loop below reads 9 without checking the length.
    constexpr std::string_view Board[] = {"W  l l  W", " w  t  w ", "  l   l  ", "l       l", " t  S  t ",
                                          "l       l", "  l   l  ", " w  t  w ", "W  l l  W"};
    for (int row = 0; row < 9; ++row) {
        for (int column = 0; column < 9; ++column) {
            const char mark = Board[row][static_cast<size_t>(column)];
            const std::string_view sprite = mark == 'W'   ? "square_3w"
                                            : mark == 'w' ? "square_2w"
                                            : mark == 't' ? "square_3l"
                                            : mark == 'l' ? "square_2l"
                                            : mark == 'S' ? "square_start"
                                                          : "square";
            // Column 4 and row 4 are the middle, so x runs from -312 to 312 and y from 272 down to
            // -352, around the centre of the bed at -40.
            AddSprite(scene, sprite, {(column - 4) * 78, -40 + (4 - row) * 78, 40});
        }
    }
    const std::string_view word = "LANTERN";
    for (size_t i = 0; i < word.size(); ++i) {
        // The fourth of the seven letters is at x = 0, on the start square, and the word fills
        // columns 1 to 7 of the middle row.
        const float x = (static_cast<float>(i) - 3) * 78;
        AddSprite(scene, "glow_word", {x, -40, 30}, 0.76f);
        // `i % 3` is 0 for the letters 0, 3 and 6, which become the opponent's tiles with 10
        // points.
        AddTile(scene, i % 3 ? "tile_own" : "tile_opponent", word.substr(i, 1), i % 3 ? "1" : "10", {x, -40, 20},
                0.75f);
    }
    for (int i = 0; i < 7; ++i)
        AddTile(scene, "tile_own", std::string(1, "QBADWGM"[i]), "10", {(i - 3) * 102, -461, 20}, 0.96f);

    // Multiplying by `side` mirrors the panels: the portraits are at x = -284 and 284, towards the
    // edges, and the scores at -125 and 125, towards the middle.
    for (const int side : {-1, 1}) {
        SlicedSprite& panel = Add<SlicedSprite>(scene, "panel", {side * 183, 497, 40});
        panel.SetSprite(side < 0 ? "panel_active" : "panel_rest");
        panel.SetDimensions({345, 174});
        AddSprite(panel.GetObject(), side < 0 ? "portrait_fox" : "portrait_owl", {side * 101, 1, -1});
        AddSprite(panel.GetObject(), side < 0 ? "lantern_gold" : "lantern_silver", {side * 101, 1, -2});
        AddText(panel.GetObject(), side < 0 ? "49" : "154", {side * -58, 8, -2}, 92, side < 0 ? 0xFFFFFF : 0xC2DDFF);
    }
    SlicedSprite& track = Add<SlicedSprite>(scene, "track", {0, 352, 40});
    track.SetSprite("clock_track");
    track.SetDimensions({702, 28});
    SlicedSprite& fill = Add<SlicedSprite>(scene, "fill", {-345, 352, 39});
    fill.SetSprite("bar_fill_gain");
    fill.SetDimensions({462, 16});
    // With its left end fixed at -345, the bar reaches to -345 + 462 = 117, where the flame is
    // placed below. A new width moves only the right end.
    fill.SetAnchor(Anchor::MiddleLeft);
    AddSprite(scene, "flame", {115, 361, 38}, 1.15f);
    AddSprite(scene, "submit_valid", {279, -585, 10}, 0.92f);
    AddSprite(scene, "icon_check", {279, -580, 9}, 1.7f).SetColor(Color::Hex(0x0A1F28));
    AddSprite(scene, "board_shuffle_button", {-295, -585, 10});
    TextMesh& text = AddText(scene, "Straße, Île, ¿Qué?\n^CFFCB52FFsun ^C5CDB8EFFgo ^CFFFFFFFFand wrapped words",
                             {0, -590, 0}, 28, 0xFFFFFF);
    text.SetWrapWidth(340);

    world.Step();
    const auto file = Screen::Save("match_parts");
    EXPECT_TRUE(std::filesystem::exists(file));
}

// Draws all sprites with their names, for developers who look for one: build/screens/art.png. Panels and bars are
// stretched, which shows their borders.
TEST(Screen, DrawsAllArt)
{
    constexpr int Columns = 16;
    constexpr float Cell = 120;
    World world;
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    const auto sprites = SpriteArt::All();
    ASSERT_FALSE(sprites.empty());
    // Rounds up, so that a last row that isn't full counts, too: 33 sprites give (33 + 15) / 16 =
    // 3 rows.
    const int rows = (static_cast<int>(sprites.size()) + Columns - 1) / Columns;
    Screen::SetSize({Columns * Cell, static_cast<float>(rows) * Cell});
    // Fits the height of the sheet to the view, so it has to follow `SetSize`. With a native
    // height of 1334 and 10 rows, 1200 units high, the zoom is about 1.11.
    camera.SetZoom(camera.GetNativeSize().y / Screen::GetSize().y);

    SceneObject& sheet = SceneObject::Create("sheet");
    for (size_t i = 0; i < sprites.size(); ++i) {
        const SpriteArt& art = sprites[i];
        // The middle of the picture, a little above that of its cell, as the name stands below.
        const float x = (static_cast<float>(i % Columns) + 0.5f - Columns / 2.0f) * Cell;
        // `i / Columns` is a division of integers and gives the row. With 3 rows, the first is at
        // y = 130 and the last at -110.
        const float y = (static_cast<float>(rows) / 2.0f - static_cast<float>(i / Columns) - 0.5f) * Cell + 10;
        const Vector2 size = art.IsSliced() ? art.bounds.Size() * Vector2(1.5f, 1.2f) : art.bounds.Size();
        // Shrinks a picture to fit into 100 by 76 units but never enlarges it: one of 200 by 100
        // gets min(1, 0.5, 0.76) = 0.5.
        const float scale = std::min({1.0f, 100 / size.x, 76 / size.y});
        // The bounds of a sprite needn't be centred on its origin, so their middle, scaled like
        // the picture, is subtracted from the position below.
        const Vector2 middle = art.IsSliced() ? Vector2(0) : art.bounds.Center() * scale;
        Sprite* sprite = nullptr;
        if (art.IsSliced()) {
            SlicedSprite& panel = Add<SlicedSprite>(sheet, art.name, {x, y, 0}, scale);
            panel.SetDimensions(size);
            sprite = &panel;
        } else {
            sprite = &Add<Sprite>(sheet, art.name, {x - middle.x, y - middle.y, 0}, scale);
        }
        sprite->SetSprite(art.name);
        // The name is 48 units below the middle of its cell, whose lower edge is at 60.
        TextMesh& name = AddText(sheet, art.name, {x, y - 58, 0}, 13, 0xFFFFFF);
        name.SetWrapWidth(Cell - 4);
    }
    Screen::Save("art");
}
