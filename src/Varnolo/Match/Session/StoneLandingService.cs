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
/// Raises two events for every stone that lands: first the one for any landing, and then the one for its effect. Captured stones land again, normally, when
/// they reach the store.
/// </summary>
public interface IStoneLandingService : IService
{
    event Action<RawStoneLandingData>? AnyLanding;

    /// <summary>Raised with the index of the pit or store.</summary>
    event Action<int>? NormalLanding;

    /// <summary>Raised when the last stone of a sow earns the player another move.</summary>
    event Action? ExtraMoveLanding;

    /// <summary>Raised when the last stone of a sow captures others.</summary>
    event Action? CaptureLanding;

    void RegisterStoneLandingSource(IStoneLandingSource source);
    void UnregisterStoneLandingSource(IStoneLandingSource source);
}

/// <summary>Subscribes to landings until the returned object is disposed.</summary>
public static class StoneLandings
{
    public static IDisposable ListenToAllLandings(this IStoneLandingService landings, Action<RawStoneLandingData> callback)
    {
        landings.AnyLanding += callback;
        return new Subscription(() => landings.AnyLanding -= callback);
    }

    public static IDisposable ListenToNormalLandings(this IStoneLandingService landings, Action<int> callback)
    {
        landings.NormalLanding += callback;
        return new Subscription(() => landings.NormalLanding -= callback);
    }

    public static IDisposable ListenToExtraMoveLandings(this IStoneLandingService landings, Action callback)
    {
        landings.ExtraMoveLanding += callback;
        return new Subscription(() => landings.ExtraMoveLanding -= callback);
    }

    public static IDisposable ListenToCaptureLandings(this IStoneLandingService landings, Action callback)
    {
        landings.CaptureLanding += callback;
        return new Subscription(() => landings.CaptureLanding -= callback);
    }
}

/// <inheritdoc cref="IStoneLandingService"/>
/// <remarks>The log calls a source of landings an agent pool.</remarks>
internal sealed partial class StoneLandingService() : BaseService(autoInitialize: true), IStoneLandingService
{
    private readonly List<IStoneLandingSource> _registeredSources = [];

    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }

    public event Action<RawStoneLandingData>? AnyLanding;
    public event Action<int>? NormalLanding;
    public event Action? ExtraMoveLanding;
    public event Action? CaptureLanding;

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

    private void Relay(RawStoneLandingData landing)
    {
        AnyLanding?.Invoke(landing);
        var effect = landing.IsLastStone ? FindLastStoneEffect() : MoveType.Sow;
        switch (effect)
        {
            case MoveType.ExtraMove: ExtraMoveLanding?.Invoke(); break;
            case MoveType.Capture: CaptureLanding?.Invoke(); break;
            default: NormalLanding?.Invoke(landing.SlotIndex); break;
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
