using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Online.Ranks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Match.Online;

/// <inheritdoc cref="IPvPService"/>
internal sealed partial class PvPService() : BaseService(autoInitialize: true), IPvPService
{
    /// <summary>How long a search lasts when no other players can be found, in seconds.</summary>
    private const float MinAloneSeconds = 2, MaxAloneSeconds = 3;

    private static readonly TimeSpan ExitTimeout = TimeSpan.FromSeconds(1), RetryTimeout = TimeSpan.FromSeconds(30);

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial OnlineModes Modes { get; }
    [Injected] private partial MatchmakingManager MatchmakingManager { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial INetworkAdaptor NetworkAdaptor { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial OnlineStakes Stakes { get; }
    [Injected] private partial DuelRankManager Ranks { get; }
    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private bool _hasClosedGame;

    public event Action? OnUnlockPvP, OnLockPvP;

    public int UserTrophyCount => CharacterManager.Player.Trophies;

    public Profile PlayerProfile => CharacterManager.Player;

    public bool IsPvPUnlocked => Modes.IsPvPUnlocked;

    /// <summary>Whether the player is in a match against a person, not a bot. True from when the match is found until it ends.</summary>
    private bool IsWithPerson => PvPManager.Duel.IsRemoteGame && (PvPManager.Duel.IsReady || IsInOnlineMatch);

    /// <summary>Whether an online match is on the board. Unlike all other games, it has no level.</summary>
    private bool IsInOnlineMatch => GameModeManager is { IsInGame: true, CurrentLevel: null };

    /// <summary>Notifies the menus whether duels are unlocked.</summary>
    public void CheckPvPUnlockStatus()
    {
        if (IsPvPUnlocked) OnUnlockPvP?.Invoke();
        else OnLockPvP?.Invoke();
    }

    public void StartFindMatch()
    {
        var general = GeneralConfig.Data;
        var seconds = OnlineOptions.Current.CanHaveOtherPlayers
            ? Random.Range(general.MatchmakingTimeoutMinSeconds, general.MatchmakingTimeoutMaxSeconds)
            : Random.Range(MinAloneSeconds, MaxAloneSeconds);
        MatchmakingManager.FindStranger(seconds);
        TrackingManager.LogPvpFindMatch();
    }

    public void SubscribeToMatchFound(Action found) => MatchmakingManager.SubscribeToMatchFound(found);

    public void CancelFindMatch() => MatchmakingManager.CancelFind();

    public OnlineDuel GetDuel() => PvPManager.Duel;

    public bool LaunchPvPMatch()
    {
        var duel = PvPManager.Duel;
        if (!duel.IsReady || duel.Parameters.Terms is not { } terms) return false;
        duel.IsReady = false;
        // Matches with friends cost neither a life nor trophies.
        var hasStakes = duel.Parameters.Type == GameType.PvP;
        // The older board has its own connection.
        var usesAdaptor = duel.IsRemoteGame && !terms.IsForOlderBoard;

        if (hasStakes) HoldDuel(duel, terms);
        // If a match against a person turns out to be void, players get back the boosts that they have used in it, so list those from now on.
        CharacterManager.Player.SpentBoosts = duel.IsRemoteGame ? new(terms.MatchId, Boosts: []) { IsDuelRunning = true } : null;
        if (usesAdaptor) NetworkAdaptor.Join(terms, CharacterManager.Player.PlayerId, duel.StartsAt);
        CharacterManager.Player.PlayedMultiplayerMatch();
        if (TryShowBoard(duel))
        {
            // Until the duel has ended, others see the player's trophies as if they had lost it.
            if (hasStakes) Ranks.BeginDuel();
            return true;
        }
        // The match can't be played, so return the reserved life and leave.
        if (hasStakes) Stakes.Release();
        if (usesAdaptor) NetworkAdaptor.ReportLeaving();
        return false;
    }

    public void LeaveFoundMatch() => Leave(hasSeen: false);

    protected override Task OnInitialize()
    {
        // The opponent keeps playing when this window is hidden, so the game must keep running too.
        Stage.Current.RunsWhileMinimised = () => MatchmakingManager.IsFindingMatch || IsWithPerson;
        PvPManager.OnFindMatchComplete += OnMatchFound;
        Hooks.OnApplicationQuitEvent += OnGameClosed;
        Own(
            new Subscription(static () => Stage.Current.RunsWhileMinimised = static () => false),
            new Subscription(() => PvPManager.OnFindMatchComplete -= OnMatchFound),
            new Subscription(() => Hooks.OnApplicationQuitEvent -= OnGameClosed));
        return Task.CompletedTask;
    }

    /// <summary>Holds the duel in the save until it's settled, and reserves the life that losing it costs.</summary>
    private void HoldDuel(OnlineDuel duel, DuelTerms terms)
    {
        var hasLife = Stakes.HoldDuel(terms.MatchId, meetsPerson: duel.IsRemoteGame);
        if (!hasLife) Log.Warning("[PvPService] No life left to reserve; starting the duel without one");
    }

    /// <summary>Shows the board and starts the match. Returns false if the match can't be played.</summary>
    private bool TryShowBoard(OnlineDuel duel) => duel.OpponentProfile switch
    {
        CharacterProfile bot => GameModeManager.LaunchGameMode(duel.Parameters, bot),
        PvpOpponentProfile person => GameModeManager.LaunchGameMode(duel.Parameters, person),
        _ => false,
    };

    /// <summary>Leaves the match when the player closes the game, so that the opponent doesn't have to wait.</summary>
    private void OnGameClosed()
    {
        _hasClosedGame = true;
        if (IsWithPerson) Leave(hasSeen: true);
    }

    /// <param name="hasSeen">Whether the player was shown that an opponent was found. If so, leaving loses the match.</param>
    private void Leave(bool hasSeen)
    {
        var duel = PvPManager.Duel;
        duel.IsReady = false;
        // A bot doesn't need to know that the player has left.
        if (duel is not { IsRemoteGame: true, Parameters.Terms: { } terms }) return;
        var leaving = GameClock.Instance.RetryWhileUnavailable(RetryTimeout, () => ReportLeaving(terms, hasSeen));
        leaving.LogCloudFailure("[PvPService] Could not tell the opponent that the player has left");
        Stage.Current.FinishBeforeExit(Task.WhenAny(leaving, Task.Delay(ExitTimeout)));
    }

    private async Task ReportLeaving(DuelTerms terms, bool hasSeen)
    {
        var player = CharacterManager.Player.PlayerId;
        var isVoid = !hasSeen && await Matchmaker.TryVoidMatch(Cloud.Functions, player, terms.MatchId, VoidReason.LeavingUnseen);
        if (!isVoid) await Cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, player, isPresent: false)]);
    }

    private void OnMatchFound()
    {
        // The player closed the game just as an opponent was found, and will never see the match.
        if (_hasClosedGame) LeaveFoundMatch();
        // Attract the player's attention, since they may be using another program while waiting for an opponent.
        else if (!Stage.Current.HasFocus) Stage.Current.Window.RequestAttention();
    }
}
