using Varnolo.Core.Services;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>Duels with strangers, as the menus see them.</summary>
public interface IPvPService : IService
{
    int UserTrophyCount { get; }
    Profile PlayerProfile { get; }

    event Action? OnUnlockPvP;
    event Action? OnLockPvP;

    bool IsPvPUnlocked { get; }

    void StartFindMatch();

    /// <summary>The action runs whenever a match was found, against a person or a bot.</summary>
    void SubscribeToMatchFound(Action found);

    void CancelFindMatch();

    /// <summary>Starts the match that was found; false, with the reason in the log, when it cannot be played.</summary>
    bool LaunchPvPMatch();

    /// <summary>The player has gone on to something else, and whoever was found need not wait for him.</summary>
    void LeaveFoundMatch();

    /// <summary>Tells all who listen whether duels are open.</summary>
    void CheckPvPUnlockStatus();

    /// <summary>The match that was found last.</summary>
    OnlineDuel GetDuel();
}
