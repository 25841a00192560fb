#pragma once

#include "matchscreen/screens/RandomStringList.h"
#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "services/tournaments/TournamentConfig.h"

#include <memory>
#include <string>

class ClickableItem;
class TextMesh;

enum class SpinnerCellType { Hint = 0, Tournament = 1 };
ENUMERATORS(SpinnerCellType, Hint, Tournament)

// One slide of the carousel: a hint, or a tournament with a button to enter it.
class SpinnerViewCell : public Component {
public:
    // `tournament` is null for a hint.
    void SetupWithObject(const std::shared_ptr<const Tournament>& tournament);
    // Call this when the slide comes into view. A hint is replaced by the next one.
    void Show();
    void UpdateTitleText(const std::string& text);
    // Names of the sprites behind the slide.
    const std::string& GetTopBackground() const { return m_topBackgroundSpriteName; }
    const std::string& GetBottomBackground() const { return m_bottomBackgroundSpriteName; }

private:
    void OpenPage();
    void Enter(const TournamentTier& tier);

    SpinnerCellType m_cellType = SpinnerCellType::Hint;
    std::shared_ptr<const RandomStringList> m_hintList;
    Ref<TextMesh> m_hintText;
    Ref<ClickableItem> m_backgroundClick; // opens the page of the tournaments
    std::string m_topBackgroundSpriteName = "slide";
    std::string m_bottomBackgroundSpriteName = "slide";
    bool m_initiated = false; // `SetupWithObject` was called
    PUBLISH(SpinnerViewCell, Component, m_cellType, m_hintList, m_hintText, m_backgroundClick,
            m_topBackgroundSpriteName, m_bottomBackgroundSpriteName)
};
