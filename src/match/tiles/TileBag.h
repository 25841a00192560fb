#pragma once

#include "platform/objects/Component.h"
#include "words/Tile.h"

#include <functional>
#include <memory>
#include <vector>

class ActiveLetterTile;
class BoardLanguageSettings;
class GamePlayer;
class PlayerHand;
struct TilebagBotDistribution;

// The tiles that haven't been drawn yet, alike on both devices, and the scene tiles that are in play.
class TileBag : public Component {
public:
    // Fills the bag with the letters of the language, shuffled by the match's seed. Against some bots it gets a fixed
    // series of letters instead.
    void SetUpFrom(const BoardLanguageSettings& language);
    void SetupFixedTileBagForBot(const TilebagBotDistribution& distribution, const BoardLanguageSettings& language);

    // ---- the tiles in the bag; the first is drawn next ----

    const std::vector<std::shared_ptr<Tile>>& GetTilesInBag() const { return m_tilesInBag; }
    int GetNumberOfTilesInBag() const { return static_cast<int>(m_tilesInBag.size()); }
    std::shared_ptr<Tile> GetTileWithIdFromBag(int32_t id) const;
    // Returns the tiles that the player will draw next. They are marked as the player's, but stay in the bag.
    std::vector<std::shared_ptr<Tile>> GetTheNextTilesSoft(int64_t userId, int count);
    // Replaces the bag's tiles by those of the room's state if they differ.
    void SyncTileBagFromServer(std::vector<std::shared_ptr<Tile>> serverBag);
    // Creates one tile of each letter, in the order of the alphabet. They have no ids, and don't come from the bag.
    std::vector<std::shared_ptr<Tile>> GetAllTilesForCurrentLanguage() const;

    // ---- ids ----

    int32_t GetTileBagLastId() const { return m_lastId; }
    void SetTileBagLastId(int32_t id) { m_lastId = id; }
    void GiveTileAnId(Tile& tile) { tile.m_id = ++m_lastId; }
    // Makes sure that no new tile gets this id or a lower one.
    void UpdateTileBagIdIfNeeded(int32_t id);

    // ---- tiles in play: in a hand, on the way, on the board ----

    // Draws the next tile. Returns null if the bag is empty.
    ActiveLetterTile* InstantiateNextTile(GamePlayer& player);
    // Brings a tile into play that doesn't come from the bag, but from a booster or the room's state. It gets an id if
    // it has none.
    ActiveLetterTile& InstantiateNewTile(GamePlayer& player, std::shared_ptr<Tile> tile);
    // Creates a scene tile that isn't in play: one of those among which the player chooses.
    ActiveLetterTile& InstantiateNewPlaceholderTile(GamePlayer& player, std::shared_ptr<Tile> tile);
    void SetTileInPlay(ActiveLetterTile& tile);
    void RemoveActiveLetterTile(ActiveLetterTile& tile);
    void ForEachActiveTile(const std::function<void(ActiveLetterTile&)>& callback) const;
    ActiveLetterTile* GetActiveTileWithId(int32_t id) const;
    // A player's tiles that aren't locked on the board: their number, and the tiles themselves.
    int GetPlayableTilesForPlayer(bool isLocalPlayer) const;
    std::vector<std::shared_ptr<Tile>> GetPlayableTilesForPlayer(int64_t userId) const;
    int GetNumberOfTilesDraggedFromHand(const PlayerHand& hand) const;

private:
    void AddNewTile(char16_t letter, int32_t score);

    Ref<ActiveLetterTile> m_tileTemplate;
    Vector3 m_tileBagPosition{0, 0, 0};

    std::vector<std::shared_ptr<Tile>> m_tilesInBag;
    std::vector<Ref<ActiveLetterTile>> m_letterTilesInPlay; // oldest first
    int32_t m_lastId = 0;
    PUBLISH(TileBag, Component, m_tileTemplate, m_tileBagPosition)
};
