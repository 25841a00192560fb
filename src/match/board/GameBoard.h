#pragma once

#include "match/board/MoveResult.h"
#include "match/board/WordSequence.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "words/BoardTemplate.h"
#include "words/Grid.h"
#include "words/SimpleBoardSquare.h"
#include "words/TilePlacement.h"

#include <memory>
#include <vector>

class ActiveBoardBlocker;
class ActiveLetterTile;
class BoardScoreDisplay;
class BoardSquare;
class BoardWord;
class GhostTile;

// The board of a match: its squares, and the rules by which words are laid on it. Squares are always visited and listed
// column by column, each from the top.
//
// A tile on the board is pending until its move is locked in. Functions such as `FindPlayedTiles` call pending tiles
// "played".
class GameBoard : public Component {
public:
    Event<BoardSquare&, ActiveLetterTile&> OnTilePlaced;
    Event<BoardSquare&> OnTileRemoved;
    Event<> OnBoardChanged; // the pending word or its score may be another one now

    // ---- set-up and snapshot ----

    void SetUpFrom(std::shared_ptr<const BoardTemplate> boardTemplate);
    // Shows the bonuses on their squares, with the sprites of the match's language.
    void SetupBonusSquares();
    // Returns the board as it is without the pending tiles.
    Grid<SimpleBoardSquare> GetBoardState() const;

    BoardSquare& GetSquare(int x, int y) const { return *m_boardSquares(x, y); }
    bool IsInBounds(int x, int y) const { return m_boardSquares.Contains(x, y); }
    int Width() const { return m_boardSquares.Width(); }
    int Height() const { return m_boardSquares.Height(); }
    const BoardTemplate& GetBoardTemplate() const { return *m_boardTemplate; }
    const Grid<Ref<BoardSquare>>& GetAllBoardSquares() const { return m_boardSquares; }

    // ---- the rules ----

    // Checks and scores the pending tiles as the move of the current turn.
    MoveResult VerifyAndScoreCurrentPlacement() const;
    std::vector<Ref<BoardSquare>> FindBoardPositionsForPlacedTiles() const { return FindPlayedSquares(); }
    // Whether the squares lie in one line, with tiles on all squares between them.
    bool VerifyPlacedTiles(const std::vector<Ref<BoardSquare>>& playedPositions) const;
    // Returns all words that contain one of these squares: first the words across, then the words down.
    std::vector<WordSequence> FindSequencesForPositions(const std::vector<Ref<BoardSquare>>& playedPositions) const;
    // Appends only the words of one direction: (1, 0) is across, (0, 1) is down.
    void GetSequencesForPositionsByDirection(std::vector<Ref<BoardSquare>> positions, int moveX, int moveY,
                                             std::vector<WordSequence>& toAppend) const;
    // Returns the main word of a move: the first with at least two of its tiles, else the first of all. Null if there
    // are no words.
    static const WordSequence* GetPrimarySequenceForPositions(const std::vector<WordSequence>& sequences,
                                                              const std::vector<Ref<BoardSquare>>& playedPositions);

    // Makes the move permanent: locks its tiles, uses up the bonuses below them and keeps the result.
    void LockInSubmission(const MoveResult& moveResult);
    // Writes the move into `snapshot`, and leaves the board as it is.
    void LockInSubmissionSoft(const MoveResult& moveResult, Grid<SimpleBoardSquare>& snapshot) const;

    // Multiplies the score of a move in the current turn.
    void SetScoreModifier(int32_t modifier);

    // The moves locked in so far, oldest first.
    const std::vector<MoveResult>& GetAllMoveResults() const { return m_resultsPerRound; }
    std::vector<std::shared_ptr<const BoardWord>> GetAllBoardWords() const;
    // Forgets the result of the last move. The caller removes its tiles.
    void RemoveLastMove();

    // ---- queries ----

    std::vector<Ref<ActiveLetterTile>> FindPlayedTiles() const { return FindTiles(/*pending=*/true); }
    std::vector<Ref<ActiveLetterTile>> FindAllTiles() const { return FindTiles(/*pending=*/false); } // the locked ones
    // Returns the squares with pending tiles.
    std::vector<Ref<BoardSquare>> FindPlayedSquares(bool includeStartSquare = true) const;
    // Returns the squares with an unused bonus and no blocker, also if a tile lies on them.
    std::vector<Ref<BoardSquare>> FindAllBonusSquares() const;
    // Returns the squares without tile, blocker or unused bonus, except for the start square.
    std::vector<Ref<BoardSquare>> FindAllEmptyBasicBoardTiles() const;
    std::vector<Ref<ActiveBoardBlocker>> FindAllBoardBlockers() const;
    // Returns `tiles`, followed by the locked tiles of all words that they are part of.
    std::vector<Ref<ActiveLetterTile>>
    FindSequenceTilesForPositions(const std::vector<Ref<ActiveLetterTile>>& tiles) const;
    // Returns the squares to the right, to the left, below and above, as far as the board has them.
    std::vector<Ref<BoardSquare>> GetNeighbouringSquares(const BoardSquare& square) const;
    // Whether one of the squares is the start square.
    bool IsSquaresOnStartSquare(const std::vector<Ref<BoardSquare>>& squares) const;

    // ---- changes of the tiles on the board ----

    // Called by a square whose tile has changed; `tile` is null if the square is empty now. `sendOnSquareModified` also
    // raises `OnBoardChanged`, upon which the player's word is checked.
    void SetSquareModified(BoardSquare& square, ActiveLetterTile* tile, bool applyHighlights,
                           bool sendOnSquareModified);
    // Lets the pending tiles glow; if the move is valid, in another colour and with all other tiles of its words.
    void ApplyHighlights();
    // Ends the glow of all tiles but the spared ones.
    void ClearHighlights(const std::vector<Ref<ActiveLetterTile>>& spared = {});
    // Removes a tile from its square, because a player picks the tile up.
    void DisconnectTile(ActiveLetterTile& tile);
    // Returns each pending tile to the hand that it came from. The result is their number.
    int ReturnTilesToHand();
    // Tells the other player's device where the pending tiles lie.
    void SendTilePlaced();
    void ShakePendingTiles();
    // Moves each tile to the middle of its square, if it lies elsewhere.
    void VerifyTilePositionOnBoard();

    // ---- presentation ----

    // Reveals the move's tiles, then shows how the player's score grows.
    Sequence AnimatePlayedWord(MoveResult moveResult);
    // Reminds the player where the first word must go.
    void PingStartSquares();
    // Shows both players' portraits beside their scores.
    void ShowProfilePicture();

    // ---- ghost tiles: the letters that the tutorial asks for ----

    void PlaceGhostTiles(const std::vector<TilePlacement>& placements);
    const std::vector<Ref<GhostTile>>& GetGhostTiles() const { return m_ghostTiles; }
    // Returns the first ghost tile whose square has no tile yet, or null.
    GhostTile* GetFirstActiveGhostTile() const;
    // Whether the played squares have exactly the letters that the ghost tiles ask for; true without ghost tiles.
    bool VerifyTilesPlacedOnGhost(const std::vector<Ref<BoardSquare>>& playedSquares) const;
    void DeleteGhosts();

private:
    void OnWake() override;
    std::vector<Ref<BoardSquare>> FindSquares(bool (*condition)(const BoardSquare&)) const;
    std::vector<Ref<ActiveLetterTile>> FindTiles(bool pending) const;
    // Highlights the first ghost tile whose square has no tile yet, and no other.
    void TryShowGhostTileDragHilight();

    std::shared_ptr<const BoardTemplate> m_boardTemplate;
    Ref<BoardSquare> m_squareTemplate;
    Ref<GhostTile> m_ghostTileTemplate;
    float m_boardSquareSize = 78; // from centre to centre
    Ref<Transform> m_boardHierarchy;
    Ref<BoardScoreDisplay> m_localPlayerScoreDisplay;
    Ref<BoardScoreDisplay> m_opponentPlayerScoreDisplay;

    Grid<Ref<BoardSquare>> m_boardSquares;
    std::vector<MoveResult> m_resultsPerRound;
    int32_t m_scoreModifier = 1;
    std::vector<Ref<GhostTile>> m_ghostTiles; // in the order in which they were placed
    PUBLISH(GameBoard, Component, m_boardTemplate, m_squareTemplate, m_ghostTileTemplate, m_boardSquareSize,
            m_boardHierarchy, m_localPlayerScoreDisplay, m_opponentPlayerScoreDisplay)
};
