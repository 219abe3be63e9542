using Varnolo.Core.Services;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>Duels with strangers, for use by the menus.</summary>
public interface IPvPService : IService
{
    int UserTrophyCount { get; }
    Profile PlayerProfile { get; }

    event Action? OnUnlockPvP;
    event Action? OnLockPvP;

    bool IsPvPUnlocked { get; }

    void StartFindMatch();

    /// <summary>Calls the action whenever a match has been found, against a person or a bot.</summary>
    void SubscribeToMatchFound(Action found);

    void CancelFindMatch();

    /// <summary>Starts the match that was found. Returns false if it was already started or left, or if it can't be played, which is logged.</summary>
    bool LaunchPvPMatch();

    /// <summary>
    /// Leaves the match that was found, so that the opponent doesn't have to wait. Called when the player has moved on to something else.
    /// </summary>
    void LeaveFoundMatch();

    /// <summary>Notifies subscribers whether this game mode is unlocked.</summary>
    void CheckPvPUnlockStatus();

    /// <summary>Returns the match that was found last.</summary>
    OnlineDuel GetDuel();
}
