using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Online;

namespace Varnolo.Match.Session;

/// <summary>Shows and hides the board, and provides access to its pits and stores.</summary>
public interface IBoardViewService : IService
{
    /// <summary>Raised when the board of a new match is ready.</summary>
    event Action? OnSlotsReady;

    /// <summary>Whether the board shows a match: from the match's first move, which follows a little after its start, until its end.</summary>
    bool ActiveMatch { get; }

    void ShowBoard();
    void HideBoard();

    /// <summary>Returns a pit or store by its index, or null.</summary>
    Stagenode? FindSlot(int index);
}

/// <summary>Starts matches on the board, and gives the rest of the game access to the current one.</summary>
public interface IBoardGameService : IService
{
    /// <summary>Raised before a bot uses a boost, with the boost and the bot's player ID.</summary>
    event Action<string?, string?>? OnBoostAboutToBeUsed;

    /// <summary>Raised with the boost that was selected, or with null when it was used or deselected.</summary>
    event Action<string?>? SelectedBoostChanged;

    /// <summary>The boost that the next tap on a pit uses.</summary>
    string? SelectedBoost { get; }

    IVarnoloCoreService? VarnoloCoreService { get; }
    IStoneLandingService? StoneLandingService { get; }

    /// <summary>The connection to a remote opponent. Null while there is no board.</summary>
    IPvPMatchService? PvPMatchService { get; }

    /// <summary>How fast stones move in the current match.</summary>
    StoneSpeedConfig StoneSpeedConfig { get; }

    /// <summary>Whether a match is running, from its start until its end has been shown.</summary>
    bool IsMatchRunning { get; }

    /// <summary>Whether the player has opened the pause panel over the board.</summary>
    bool IsPaused { get; set; }

    /// <summary>
    /// Whether the player is looking at the pause panel, or at any popup except the offer to continue a lost round.
    /// A level is then paused and its board covered, so that the player doesn't get extra time to think.
    /// </summary>
    bool IsPlayerAway { get; }

    /// <summary>Starts a match. If that isn't possible, returns false and logs the reason.</summary>
    bool StartMatch(MatchParameters matchParameters);

    /// <summary>Converts the parameters to those of a match, and starts it. If that isn't possible, returns false and logs the reason.</summary>
    bool StartMatch(GameParameters gameParameters);

    /// <summary>Starts a level from the tables, or its lesson if one is due.</summary>
    bool StartMatch(int level, string playerId, string opponentId);

    void ShowBoard();
    void HideBoard();

    /// <summary>Adds a listener for all matches, including those on future boards.</summary>
    void RegisterMoveListener(IMoveListener listener);

    void UnregisterMoveListener(IMoveListener listener);

    // Each board registers its parts here. They replace those of the previous board, and the listeners follow the matches on the new one.
    void RegisterCoreService(IVarnoloCoreService coreService);
    void RegisterAIService(IAIService aiService);
    void RegisterPvPMatchService(IPvPMatchService? pvpMatchService);
    void RegisterInputController(IInputController inputController);
    void RegisterViewService(IBoardViewService boardView);
    void RegisterStoneLandingService(IStoneLandingService stoneLandingService);
}
