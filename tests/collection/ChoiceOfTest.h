#pragma once

#include "menus/BoosterMenuCard.h"
#include "services/boosters/Booster.h"
#include "tests/collection/CollectorOfTest.h"

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Helpers that choose a hand of cards by touch. `seconds`: how long the game runs after the tap.
struct ChoiceOfTest : testing::Test, CollectorOfTest {
    using Hand = std::vector<std::string>;

    void TapOn(const SceneObject& object, double seconds = 1)
    {
        const Vector3 middle = object.GetComponent<BoxCollider>()->GetBounds().GetCenter();
        Touch::Tap(middle.x, middle.y);
        world.Run(seconds);
    }
    static SceneObject& CardInList(std::string_view name)
    {
        for (BoosterMenuCard* card : Find("menu/selection/upper/list").GetComponentsInChildren<BoosterMenuCard>())
            if (card->GetBooster()->boosterInternalName == name) return card->GetObject();
        throw std::runtime_error("no such card can be chosen: " + std::string(name));
    }
    // The button in the card's cell that opens the popup about the card.
    static SceneObject& InfoButtonOf(std::string_view name)
    {
        return *CardInList(name).GetParent()->GetParent()->Find("info");
    }
    static bool IsChoosing() { return Find("menu/selection").IsActive(); }
    void Back()
    {
        Touch::PressBack();
        world.Run(1);
    }
};
