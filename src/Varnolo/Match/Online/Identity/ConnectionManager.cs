using System.Collections;
using System.Diagnostics;
using System.Net.NetworkInformation;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Match.Online.Identity;

/// <summary>How this machine is connected to a network.</summary>
public enum Reachability { NotReachable = 0, CarrierData = 1, LocalNetwork = 2 }

/// <summary>Whether the cloud responds.</summary>
public enum Availability { NotAvailable = 0, Available = 1 }

/// <summary>Monitors whether this machine has a network and whether the cloud responds, and notifies listeners of changes.</summary>
public sealed partial class ConnectionManager : Manager<ConnectionManager>
{
    /// <summary>The time between two checks of the cloud, in seconds.</summary>
    private const float PingInterval = 1.5f;

    private readonly List<ConnectionStateListener> _stateListeners = [];
    private readonly List<UnableToConnectListener> _unableListeners = [];

    [Injected] private partial ICloud Cloud { get; }

    private Reachability _reachability;
    private Availability _availability = Availability.Available;

    /// <summary>Notified when the network (reachability) or the cloud (availability) comes or goes.</summary>
    public interface ConnectionStateListener
    {
        void OnAvailabilityChanged(Availability availability, Availability previous);
        void OnReachabilityChanged(Reachability state, Reachability previous);
    }

    public interface UnableToConnectListener
    {
        void OnUnableToConnect();
    }

    /// <summary>How long the cloud took to respond the last time, in milliseconds.</summary>
    public static int Ping { get; set; }

    /// <summary>The time between two checks of the network, in seconds.</summary>
    public float ConnectionCheckInterval { get; init; } = .5f;

    /// <summary>How many seconds beyond the ping interval the cloud may take to respond before it counts as unavailable.</summary>
    public float DisconnectPingDurationThreshold { get; init; } = 3;

    /// <summary>A setting for testers. If true, the cloud isn't checked and always counts as available.</summary>
    public bool GoodPing { get; init; }

    /// <summary>Whether this machine has a network.</summary>
    public bool Reachable => _reachability != Reachability.NotReachable;

    /// <summary>Whether the cloud responds.</summary>
    public bool Available => _availability == Availability.Available;

    public bool Connected => Reachable && Available;

    public void AddConnectionStateListener(ConnectionStateListener listener)
    {
        if (!_stateListeners.Contains(listener)) _stateListeners.Add(listener);
    }

    public void RemoveConnectionStateListener(ConnectionStateListener listener) => _stateListeners.Remove(listener);

    public void AddUnableToConnectListener(UnableToConnectListener listener)
    {
        if (!_unableListeners.Contains(listener)) _unableListeners.Add(listener);
    }

    public void RemoveUnableToConnectListener(UnableToConnectListener listener) => _unableListeners.Remove(listener);

    public void TriggerAvailibilityListeners(Availability availability, Availability previous)
    {
        foreach (var listener in _stateListeners.ToArray()) listener.OnAvailabilityChanged(availability, previous);
    }

    public void TriggerNetworkReachabilityListeners(Reachability reachability, Reachability previous)
    {
        foreach (var listener in _stateListeners.ToArray()) listener.OnReachabilityChanged(reachability, previous);
    }

    public void TriggerUnableToConnectListeners()
    {
        foreach (var listener in _unableListeners.ToArray()) listener.OnUnableToConnect();
    }

    public void SetReachability(Reachability reachability)
    {
        var previous = _reachability;
        _reachability = reachability;
        if (reachability != previous) TriggerNetworkReachabilityListeners(reachability, previous);
    }

    public void SetAvailability(Availability availability)
    {
        var previous = _availability;
        _availability = availability;
        if (availability != previous) TriggerAvailibilityListeners(availability, previous);
    }

    /// <summary>Returns whether the player is connected. If not, also notifies the listeners, which can inform the player.</summary>
    public bool ConfirmConnected()
    {
        if (!Connected) TriggerUnableToConnectListeners();
        return Connected;
    }

    public override void Initialize() => Instance = this;

    protected override void Start()
    {
        _reachability = FindReachability();
        StartRoutine(CheckReachability());
        // Testers can set GoodPing, so that the cloud always counts as available.
        if (!GoodPing) StartRoutine(CheckAvailability());
    }

    private static Reachability FindReachability() => NetworkInterface.GetIsNetworkAvailable() ? Reachability.LocalNetwork : Reachability.NotReachable;

    private IEnumerator CheckReachability()
    {
        while (true)
        {
            yield return Wait.Seconds(ConnectionCheckInterval);
            SetReachability(FindReachability());
        }
    }

    private IEnumerator CheckAvailability()
    {
        while (true)
        {
            var response = CheckCloud();
            yield return Wait.Seconds(PingInterval);
            if (!response.IsCompleted) yield return Wait.Seconds(DisconnectPingDurationThreshold);
            var isAvailable = response.IsCompletedSuccessfully && response.Result;
            SetAvailability(isAvailable ? Availability.Available : Availability.NotAvailable);
        }
    }

    private async Task<bool> CheckCloud()
    {
        var stopwatch = Stopwatch.StartNew();
        var isAvailable = await Cloud.Check() == CloudStatus.Available;
        if (isAvailable) Ping = (int)stopwatch.ElapsedMilliseconds;
        return isAvailable;
    }
}
