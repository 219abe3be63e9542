using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Match.Session.Games;

// The interfaces through which game modes use the older board.

/// <summary>The board with its two players.</summary>
public interface IBoard
{
    GameMode? GameMode { get; set; }
    IReadOnlyList<IPlayer> Players { get; }
    ITurnManager TurnManager { get; }
    INetworkedGameManager NetworkedGameManager { get; }

    /// <summary>The winner, as soon as there is one.</summary>
    IPlayer? Victor => null;

    /// <summary>Whether the player has lost the game by letting too many turns time out.</summary>
    bool HasTimedOut(IPlayer player) => false;

    /// <summary>How many stones are needed to win, or 0 if there is no target.</summary>
    int Target => 0;

    /// <summary>The number of the current round, starting from 1. It changes when the next round is laid out.</summary>
    int Round => 1;

    /// <summary>The image under the pits.</summary>
    Sprite? BoardSprite { get; set; }

    /// <summary>The remaining and the total seconds of the current turn, or null if there is no time limit.</summary>
    (float Remaining, float Whole)? TurnTime => null;

    bool IsOwnTurn => false;

    /// <summary>Deselects the powerup that the player was about to use. Returns whether there was one.</summary>
    bool TryDeselectPowerup() => false;

    /// <summary>Returns the player who plays on this machine.</summary>
    IPlayer? GetPlayerControlledPlayer();
}

/// <summary>One side of the board.</summary>
public interface IPlayer
{
    IController Controller { get; }

    PlayerGameResult GetResults();

    /// <summary>Hands this side over to a computer opponent, and returns its new controller.</summary>
    IController SetAIController();

    /// <summary>Hands this side over to a remote opponent, and returns its new controller.</summary>
    IController SetPvpOpponentController();
}

/// <summary>Makes the moves of one side. Game modes only need to know whose side it is.</summary>
public interface IController
{
    Profile Profile { get; set; }
}

/// <summary>The page that shows the board.</summary>
public interface ITableTop
{
    void Show();
    Callback Hide();
}

public interface ITurnManager
{
    void StartTurns(GameParameters parameters);

    /// <summary>Returns how many turns have begun. An extra move counts as another turn.</summary>
    int GetNumberOfTurns();
}

/// <summary>Keeps the board in sync with a remote opponent's, if there is one.</summary>
public interface INetworkedGameManager
{
    void StartGame(GameParameters parameters);

    /// <summary>Ends an online match; the opponent is then set as the winner.</summary>
    void AbortGame();

    void OnGameModeEnd(GameMode gameMode, GameResults results);
}
