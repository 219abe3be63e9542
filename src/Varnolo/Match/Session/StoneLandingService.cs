using System.Numerics;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>A stone that has landed in a slot.</summary>
public sealed record RawStoneLandingData(string? StoneId, int SlotIndex, Vector2 WorldPosition, bool IsLastStone);

/// <summary>Raises an event for each stone that lands on a board.</summary>
public interface IStoneLandingSource
{
    string Name { get; }
    event Action<RawStoneLandingData>? OnStoneLanding;
}

/// <summary>
/// Notifies subscribers of every stone that lands and, for the last stone of a sow, of its effect. Each landing is first
/// reported to the subscribers for all landings, and then to those for normal, extra-move or capture landings. Captured stones
/// are reported again as normal landings when they reach the store.
/// </summary>
public interface IStoneLandingService : IService
{
    void RegisterStoneLandingSource(IStoneLandingSource source);
    void UnregisterStoneLandingSource(IStoneLandingSource source);

    void SubscribeToNormalLandings(Action<int> callback);
    void SubscribeToExtraMoveLandings(Action callback);
    void SubscribeToCaptureLandings(Action callback);
    void SubscribeToAllLandings(Action<RawStoneLandingData> callback);

    void UnsubscribeFromNormalLandings(Action<int> callback);
    void UnsubscribeFromExtraMoveLandings(Action callback);
    void UnsubscribeFromCaptureLandings(Action callback);
    void UnsubscribeFromAllLandings(Action<RawStoneLandingData> callback);
}

/// <summary>Subscribes to landings until the returned object is disposed.</summary>
public static class StoneLandings
{
    public static IDisposable ListenToNormalLandings(this IStoneLandingService landings, Action<int> callback) =>
        Listen(landings.SubscribeToNormalLandings, landings.UnsubscribeFromNormalLandings, callback);

    public static IDisposable ListenToExtraMoveLandings(this IStoneLandingService landings, Action callback) =>
        Listen(landings.SubscribeToExtraMoveLandings, landings.UnsubscribeFromExtraMoveLandings, callback);

    public static IDisposable ListenToCaptureLandings(this IStoneLandingService landings, Action callback) =>
        Listen(landings.SubscribeToCaptureLandings, landings.UnsubscribeFromCaptureLandings, callback);

    public static IDisposable ListenToAllLandings(this IStoneLandingService landings, Action<RawStoneLandingData> callback) =>
        Listen(landings.SubscribeToAllLandings, landings.UnsubscribeFromAllLandings, callback);

    private static Subscription Listen<T>(Action<T> subscribe, Action<T> unsubscribe, T callback)
    {
        subscribe(callback);
        return new(() => unsubscribe(callback));
    }
}

/// <inheritdoc cref="IStoneLandingService"/>
/// <remarks>The log calls a source of landings an agent pool.</remarks>
internal sealed partial class StoneLandingService() : BaseService(autoInitialize: true), IStoneLandingService
{
    private readonly List<IStoneLandingSource> _registeredSources = [];
    private Action<int>? _normalLanding;
    private Action? _extraMoveLanding, _captureLanding;
    private Action<RawStoneLandingData>? _allLandings;

    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }

    protected override Task OnInitialize()
    {
        Log.Info("[StoneLandingService] Initialized with semantic hooks");
        return VarnoloCoreService.Initialize();
    }

    public void RegisterStoneLandingSource(IStoneLandingSource source)
    {
        if (_registeredSources.Contains(source))
        {
            Log.Warning("[StoneLandingService] Agent pool already registered");
            return;
        }
        source.OnStoneLanding += Relay;
        _registeredSources.Add(source);
        Log.Info($"[StoneLandingService] Registered stone landing source: {source.Name}");
    }

    public void UnregisterStoneLandingSource(IStoneLandingSource source)
    {
        if (!_registeredSources.Remove(source))
        {
            Log.Warning("[StoneLandingService] Agent pool not registered");
            return;
        }
        source.OnStoneLanding -= Relay;
        Log.Info($"[StoneLandingService] Unregistered stone landing source: {source.Name}");
    }

    public void SubscribeToNormalLandings(Action<int> callback) => _normalLanding += callback;
    public void SubscribeToExtraMoveLandings(Action callback) => _extraMoveLanding += callback;
    public void SubscribeToCaptureLandings(Action callback) => _captureLanding += callback;
    public void SubscribeToAllLandings(Action<RawStoneLandingData> callback) => _allLandings += callback;

    public void UnsubscribeFromNormalLandings(Action<int> callback) => _normalLanding -= callback;
    public void UnsubscribeFromExtraMoveLandings(Action callback) => _extraMoveLanding -= callback;
    public void UnsubscribeFromCaptureLandings(Action callback) => _captureLanding -= callback;
    public void UnsubscribeFromAllLandings(Action<RawStoneLandingData> callback) => _allLandings -= callback;

    private void Relay(RawStoneLandingData landing)
    {
        _allLandings?.Invoke(landing);
        var effect = landing.IsLastStone ? FindLastStoneEffect() : MoveType.Sow;
        switch (effect)
        {
            case MoveType.ExtraMove: _extraMoveLanding?.Invoke(); break;
            case MoveType.Capture: _captureLanding?.Invoke(); break;
            default: _normalLanding?.Invoke(landing.SlotIndex); break;
        }
    }

    /// <summary>
    /// Returns the effect of a sow's last stone. The match is ahead of the animation, so its history already contains the resulting move.
    /// </summary>
    private string FindLastStoneEffect()
    {
        if (!VarnoloCoreService.LastGameMatchData.TryGetLastRound(out var round))
        {
            Log.Warning("[StoneLandingService] No played rounds available");
            return MoveType.Sow;
        }
        foreach (var move in round.Turns.SelectMany(static turn => turn.Moves).Reverse())
            switch (move.MoveType)
            {
                case MoveType.Capture: return VarnoloCoreService.AreCapturesShown() ? MoveType.Capture : MoveType.Sow;
                case MoveType.ExtraMove: return MoveType.ExtraMove;
                // Earlier moves have nothing to do with this stone.
                case MoveType.Sow or MoveType.Boost: return MoveType.Sow;
            }
        Log.Warning("[StoneLandingService] No relevant move type found in history");
        return MoveType.Sow;
    }
}
