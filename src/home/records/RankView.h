#pragma once

#include "platform/objects/Component.h"

#include <vector>

class ScrollRectWithBounce;
class TextMesh;
class ViewController;

// All leagues, and which one the player is in.
class RankView : public Component {
protected:
    void OnStart() override;

private:
    void OnWillShow();
    void RemoveCells();

    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_cellTemplate;
    Ref<SceneObject> m_cellTransform; // the parent of the cells
    Ref<TextMesh> m_trophies;         // the player's
    float m_paddingCells = 15;        // free space between two cells
    std::vector<Ref<SceneObject>> m_rankCells;
    PUBLISH(RankView, Component, m_scrollView, m_viewController, m_cellTemplate, m_cellTransform, m_trophies,
            m_paddingCells)
};
