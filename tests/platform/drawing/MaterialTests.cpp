/*
 * Checks the values of a material, first on its own, where defaults come from the shader and
 * setters are read back by getters, then with two sprites that share one. The second test rests on
 * the difference between `GetMaterial`, through which one renderer's values are changed, and
 * `GetSharedMaterial`, which shows what a renderer draws with at present.
 */
#include "platform/drawing/Material.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

TEST(Material, ReturnsItsValuesWithoutAGpu)
{
    Material material("grey");
    // The defaults in assets/shaders/grey.glsl.
    EXPECT_FLOAT_EQ(material.GetFloat("_Saturation"), 0.08f);
    EXPECT_EQ(material.GetColor("_Brightness"), (Color{0.72f, 0.76f, 0.8f, 1}));
    EXPECT_EQ(material.GetColor("_TintColor"), Color());
    EXPECT_FALSE(material.HasValue("_Unknown"));
    // An unknown value reads as 0 and raises no error, so only `HasValue` can tell it from a real
    // 0.
    EXPECT_EQ(material.GetFloat("_Unknown"), 0);

    // Values that the shader doesn't declare are kept, too.
    const auto picture = std::make_shared<Texture>(2, 2);
    material.SetFloat("_Saturation", 0.5f);
    material.SetInteger("_Count", 7);
    material.SetVector("_Offset", Vector2(1, 2));
    material.SetVector("_Place", Vector3(1, 2, 3));
    material.SetColor("_Color1", Color::Hex(0xFF9B4B));
    material.SetTexture("_Overlay", picture);
    EXPECT_EQ(material.GetFloat("_Saturation"), 0.5f);
    EXPECT_EQ(material.GetInteger("_Count"), 7);
    EXPECT_EQ(material.GetVector2("_Offset"), Vector2(1, 2));
    EXPECT_EQ(material.GetVector3("_Place"), Vector3(1, 2, 3));
    EXPECT_EQ(material.GetColor("_Color1"), Color::Hex(0xFF9B4B));
    EXPECT_EQ(material.GetTexture("_Overlay"), picture);
}

TEST(Material, IsCopiedByARendererThatChangesIt)
{
    World world;
    Sprite& first = SceneObject::Create("first").AddComponent<Sprite>();
    Sprite& second = SceneObject::Create("second").AddComponent<Sprite>();
    const auto shared = std::make_shared<const Material>("grey");
    first.SetMaterial(shared);
    second.SetMaterial(shared);
    // `GetMaterial` gives `first` a copy of its own before the value changes, so `shared` still
    // has 0.08.
    first.GetMaterial().SetFloat("_Saturation", 1);
    EXPECT_FLOAT_EQ(second.GetSharedMaterial().GetFloat("_Saturation"), 0.08f); // still the shader's default
    // Compares addresses, as equal values wouldn't show whether `second` had been given a needless
    // copy.
    EXPECT_EQ(&second.GetSharedMaterial(), shared.get());

    // A renderer keeps its main texture when it gets another material: it then draws with a copy of that material.
    const auto picture = std::make_shared<Texture>(2, 2);
    first.GetMaterial().SetMainTexture(picture);
    first.SetMaterial(shared);
    EXPECT_EQ(first.GetSharedMaterial().GetMainTexture(), picture);
    EXPECT_EQ(shared->GetMainTexture(), nullptr);
}
