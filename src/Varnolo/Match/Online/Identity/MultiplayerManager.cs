/*
 * Tracks whether online play is available and tells listeners whenever that status is set. If
 * multiplayer is unlocked, Start schedules Connect, which subscribes to the connection and
 * evaluates its current state. Later changes in reachability or availability run Connect again, so
 * the status can move between connected and failed. The identity is built before the status first
 * becomes Connected, and redeemed ranks are copied into it separately.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Online.Ranks;
using Varnolo.Players;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Match.Online.Identity;

public enum MultiplayerStatus { Connecting = 0, Connected = 1, ConnectFailed = 2, ClientOutdated = 3 }

public interface MultiplayerStateListener
{
    void OnMultiplayerState(MultiplayerStatus status);
}

/// <summary>Holds the player's online identity and the state of the connection to the cloud.</summary>
public sealed partial class MultiplayerManager : Manager<MultiplayerManager>, ConnectionManager.ConnectionStateListener, RankRedeemedListener
{
    /// <summary>How long to wait before checking the connection, whose state isn't known immediately.</summary>
    private const float SecondsToSettle = 1;

    private readonly List<MultiplayerStateListener> _listeners = [];
    /// <summary>
    /// Set by the first Connect that finds a ConnectionManager and never reset, so repeated calls
    /// don't subscribe again.
    /// </summary>
    private bool _followsConnection;

    [Injected] private partial OnlineModes Modes { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial DuelRankManager DuelRankManager { get; }

    public MultiplayerStatus Status { get; private set; } = MultiplayerStatus.Connecting;

    /// <summary>
    /// Created on first use and then kept, so its listeners and its Confirmed flag survive a lost
    /// connection.
    /// </summary>
    public MultiplayerIdentity Identity => field ??= new(CharacterManager.Player, SaveGame);

    public bool IsMultiplayerUnlocked => Modes.IsPwFUnlocked;

    public void AddMultiplayerStateListener(MultiplayerStateListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void RemoveMultiplayerStateListener(MultiplayerStateListener listener) => _listeners.Remove(listener);

    public void TriggerMultiplayerStateListeners(MultiplayerStatus status)
    {
        // Loops over a copy, because a listener may add or remove listeners during the callback.
        // One removed midway is still called in this round.
        foreach (var listener in _listeners.ToArray()) listener.OnMultiplayerState(status);
    }

    /// <summary>Starts monitoring the connection, if necessary, and updates the status.</summary>
    public void Connect()
    {
        if (ConnectionManager.Instance is not { } connection) return;
        if (!_followsConnection)
        {
            _followsConnection = true;
            connection.AddConnectionStateListener(this);
            Own(new Subscription(() => connection.RemoveConnectionStateListener(this)));
        }
        // A working connection changes only Connecting and ConnectFailed. Connected needs no
        // second notification, and ClientOutdated stays, since reconnecting doesn't update the
        // rules.
        if (!connection.Connected) Fail(connection);
        else if (Status is MultiplayerStatus.Connecting or MultiplayerStatus.ConnectFailed) CompleteConnection();
    }

    /// <summary>Changes the status to connected. Creates the player's identity if there is none yet.</summary>
    public void CompleteConnection()
    {
        // BuildIdentity sets Confirmed, so a reconnection skips this step. Identity listeners are
        // therefore notified before status listeners.
        if (!Identity.Confirmed)
        {
            Log.Info("Confirming identity");
            Identity.BuildIdentity();
        }
        SetStatus(MultiplayerStatus.Connected);
    }

    /// <summary>Changes the status to outdated, because other players use newer rules.</summary>
    public void MarkAsOutdated() => SetStatus(MultiplayerStatus.ClientOutdated);

    public void OnReachabilityChanged(Reachability state, Reachability previous) => Connect();

    public void OnAvailabilityChanged(Availability availability, Availability previous) => Connect();

    public void OnRankRedeemed() => Identity.UpdateRank(CharacterManager.Player.Trophies);

    public override void Initialize() => Instance = this;

    protected override void Start()
    {
        DuelRankManager.AddRankRedeemedListener(this);
        Own(new Subscription(() => DuelRankManager.RemoveRankRedeemedListener(this)));
        // While multiplayer is locked, nothing is scheduled here, so monitoring begins only when
        // Connect is called from elsewhere.
        if (IsMultiplayerUnlocked) Timer.Run(Connect, SecondsToSettle);
    }

    /// <summary>Reports a failed connection. If the game's rules are outdated, that status takes precedence.</summary>
    private void Fail(ConnectionManager connection)
    {
        if (Status is MultiplayerStatus.ConnectFailed or MultiplayerStatus.ClientOutdated) return;
        // The message depends on the old status, so it must be chosen before SetStatus: Connecting
        // means that no connection was established yet, Connected that one was lost.
        Report(Status == MultiplayerStatus.Connecting
            ? "Connection Not Available"
            : $"Connection Interrupted: {(connection.Reachable ? "the cloud doesn't respond" : "there is no network")}");
        SetStatus(MultiplayerStatus.ConnectFailed);
    }

    private void SetStatus(MultiplayerStatus status)
    {
        // Stored first, so that listeners who read Status see the new value.
        Status = status;
        TriggerMultiplayerStateListeners(status);
    }

    private static void Report(string message) => Log.Warning($"[MultiplayerManager] {message}");
}
