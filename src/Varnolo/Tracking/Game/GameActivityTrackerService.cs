using Varnolo.Core.Services;

namespace Varnolo.Tracking.Game;

/// <summary>What only the running game knows and its reports tell. Filled when a game starts, read until the next one does.</summary>
public interface IGameActivityTrackerService : IService
{
    int PerkCount { get; }

    /// <summary>The boosts that were used, as "[A, 2];[B, 1]".</summary>
    string BoostCount { get; }
    int OpponentPerkCount { get; }
    string OpponentBoostCount { get; }

    bool IsFirstMove { get; set; }

    /// <summary>The perk that the local player brought, empty when none.</summary>
    string PerkEquipped { get; set; }
    string? OpponentId { get; set; }

    /// <summary>The stones that win the game.</summary>
    int Target { get; set; }

    /// <summary>Forgets what was used, and who played with which perk.</summary>
    void Reset();

    /// <summary>A side has used a boost or a perk on the older board.</summary>
    void CountActivation(bool isLocalPlayer, string powerupId, bool isPerk);
}

internal sealed partial class GameActivityTrackerService() : BaseService(autoInitialize: true), IGameActivityTrackerService
{
    private readonly PowerupCount _own = new();
    private readonly PowerupCount _opponents = new();

    [Injected] private partial ITrackingManager TrackingManager { get; }

    public int PerkCount => _own.Perks;
    public string BoostCount => Render(_own);
    public int OpponentPerkCount => _opponents.Perks;
    public string OpponentBoostCount => Render(_opponents);
    public bool IsFirstMove { get; set; }
    public string PerkEquipped { get; set; } = "";
    public string? OpponentId { get; set; } = "";
    public int Target { get; set; }

    public void Reset()
    {
        _own.Clear();
        _opponents.Clear();
        OpponentId = "";
        PerkEquipped = "";
    }

    public void CountActivation(bool isLocalPlayer, string powerupId, bool isPerk)
    {
        (isLocalPlayer ? _own : _opponents).Count(powerupId, isPerk);
        if (isLocalPlayer) TrackingManager.Level.CountActivation(powerupId, isPerk);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static string Render(PowerupCount count) => string.Join(';', count.Boosts.Select(static boost => $"[{boost.Key}, {boost.Value}]"));
}
