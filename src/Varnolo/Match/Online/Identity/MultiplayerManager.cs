using Varnolo.Core.Services;
using Varnolo.Match.Online.Ranks;
using Varnolo.Players;

namespace Varnolo.Match.Online.Identity;

public enum MultiplayerStatus { Connecting = 0, Connected = 1, ConnectFailed = 2, ClientOutdated = 3 }

public interface MultiplayerStateListener
{
    void OnMultiplayerState(MultiplayerStatus status);
}

/// <summary>Holds who the player is online, and how the game stands with the cloud.</summary>
public sealed partial class MultiplayerManager : Manager<MultiplayerManager>, ConnectionManager.ConnectionStateListener, RankRedeemedListener
{
    private readonly List<MultiplayerStateListener> _listeners = [];

    [Injected] private partial OnlineModes Modes { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial DuelRankManager DuelRankManager { get; }

    public MultiplayerStatus Status { get; private set; } = MultiplayerStatus.Connecting;

    public MultiplayerIdentity Identity => field ??= new(CharacterManager.Player, SaveGame, OnIdentityConfirmed);

    public bool IsMultiplayerUnlocked => Modes.IsPwFUnlocked;

    public void AddMultiplayerStateListener(MultiplayerStateListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void RemoveMultiplayerStateListener(MultiplayerStateListener listener) => _listeners.Remove(listener);

    public void TriggerMultiplayerStateListeners(MultiplayerStatus status)
    {
        foreach (var listener in _listeners.ToArray()) listener.OnMultiplayerState(status);
    }

    public void OnLogin() { }

    public void OnLoginFailed() => Report("Cannot reach Servers");

    public void OnUpdatedClientConfirmed()
    {
        Log.Info("Confirming identity");
        Identity.BuildIdentity();
        SetStatus(MultiplayerStatus.Connected);
    }

    /// <summary>Others play by newer rules.</summary>
    public void OnNotUpdatedClientConfirmed() => SetStatus(MultiplayerStatus.ClientOutdated);

    public void OnIdentityConfirmed() => Log.Info($"Identity confirmed as {Identity.Self?.username}");

    public void OnReachabilityChanged(Reachability state, Reachability previous)
    {
        if (state == Reachability.NotReachable && Status == MultiplayerStatus.Connecting) Report("Connection Interrupted");
    }

    public void OnAvailabilityChanged(Availability availability, Availability previous)
    {
        if (availability == Availability.NotAvailable && Status == MultiplayerStatus.Connecting) Report("Connection Interrupted");
    }

    public void OnRankRedeemed() => Identity.UpdateRank(CharacterManager.Player.Trophies);

    public override void Initialize() => Instance = this;

    protected override void Start()
    {
        DuelRankManager.AddRankRedeemedListener(this);
        Own(new Stagix.Subscription(() => DuelRankManager.RemoveRankRedeemedListener(this)));
        if (!IsMultiplayerUnlocked || ConnectionManager.Instance is not { } connection) return;
        connection.AddConnectionStateListener(this);
        Own(new Stagix.Subscription(() => connection.RemoveConnectionStateListener(this)));
    }

    private void SetStatus(MultiplayerStatus status)
    {
        Status = status;
        TriggerMultiplayerStateListeners(status);
    }

    private static void Report(string message) => Log.Warning($"[MultiplayerManager] {message}");
}
