using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Match.Session.Games;

// What game modes ask of the older board.

/// <summary>The board itself, with the two who play on it.</summary>
public interface IBoard
{
    GameMode? GameMode { get; set; }
    IReadOnlyList<IPlayer> Players { get; }
    ITurnManager TurnManager { get; }
    INetworkedGameManager NetworkedGameManager { get; }

    /// <summary>Who has won, as soon as that is settled.</summary>
    IPlayer? Victor => null;

    /// <summary>The player has let so many turns pass that the game is lost.</summary>
    bool HasTimedOut(IPlayer player) => false;

    /// <summary>The stones that win; 0 where none do.</summary>
    int Target => 0;

    /// <summary>The one being played, from 1. It lasts until the next one is laid out.</summary>
    int Round => 1;

    /// <summary>The picture below the pits.</summary>
    Sprite? BoardSprite { get; set; }

    /// <summary>The seconds that are left of the turn, and those that it has; null for as long as one likes.</summary>
    (float Remaining, float Whole)? TurnTime => null;

    bool IsOwnTurn => false;

    /// <summary>The player thinks better of using a powerup. Answers whether he had one in the hand.</summary>
    bool TryPutDownPowerup() => false;

    /// <summary>The one who plays on this machine.</summary>
    IPlayer? GetPlayerControlledPlayer();
}

/// <summary>One side of the board.</summary>
public interface IPlayer
{
    IController Controller { get; }

    PlayerGameResult GetResults();

    /// <summary>Lets a computer opponent play this side.</summary>
    IController SetAIController();

    /// <summary>Lets somebody on a far machine play it.</summary>
    IController SetPvpOpponentController();
}

/// <summary>Whoever makes the moves of a side.</summary>
public interface IController
{
    Profile Profile { get; set; }
}

/// <summary>The page on which the board lies.</summary>
public interface ITableTop
{
    void Show();
    Callback Hide();
}

public interface ITurnManager
{
    void StartTurns(GameParameters parameters);

    /// <summary>The turns played so far.</summary>
    int GetNumberOfTurns();
}

/// <summary>Keeps the board in step with the one on the opponent's machine, if there is one.</summary>
public interface INetworkedGameManager
{
    void StartGame(GameParameters parameters);

    /// <summary>Ends an online match; the opponent is then set as the winner.</summary>
    void AbortGame();

    void OnGameModeEnd(GameMode gameMode, GameResults results);
}
