#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "profile/TilebackData.h"

#include <memory>

class ClickableItem;
class SceneObject;
class Sprite;
class TextMesh;

// A tile back in a list, which players who own it can choose.
class CollectionTileBack : public Component {
public:
    Event<CollectionTileBack&> OnSelected;

    void UpdateWithTileBackData(std::shared_ptr<const TilebackData> data, bool ownsTileBack);
    const std::shared_ptr<const TilebackData>& GetTileBackData() const { return m_tileBackData; }

protected:
    void OnStart() override;

private:
    void Select();

    Ref<ClickableItem> m_button;
    Ref<TextMesh> m_titleField;
    Ref<Sprite> m_meshRenderer;         // the picture of the tile back
    Ref<SceneObject> m_notOwningFilter; // covers the picture if the player doesn't own the tile back
    std::shared_ptr<const TilebackData> m_tileBackData;
    bool m_ownsTileBack = false;
    PUBLISH(CollectionTileBack, Component, m_button, m_titleField, m_meshRenderer, m_notOwningFilter)
};
