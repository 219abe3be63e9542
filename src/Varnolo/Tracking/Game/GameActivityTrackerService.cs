using Varnolo.Core.Services;

namespace Varnolo.Tracking.Game;

/// <summary>Collects the data that reports need about the current game. The data is kept until the next game starts.</summary>
public interface IGameActivityTrackerService : IService
{
    int PerkCount { get; }

    /// <summary>The number of times each boost was used, for example "[A, 2];[B, 1]".</summary>
    string BoostCount { get; }
    int OpponentPerkCount { get; }
    string OpponentBoostCount { get; }

    bool IsFirstMove { get; set; }

    /// <summary>The perk that the local player brought. Empty if there is none.</summary>
    string PerkEquipped { get; set; }
    string? OpponentId { get; set; }

    /// <summary>The number of stones needed to win the game.</summary>
    int Target { get; set; }

    /// <summary>Clears the counts, the opponent and the perk.</summary>
    void Reset();

    /// <summary>Counts a boost or perk that a side has used on the older board.</summary>
    void CountActivation(bool isLocalPlayer, string powerupId, bool isPerk);
}

internal sealed partial class GameActivityTrackerService() : BaseService(autoInitialize: true), IGameActivityTrackerService
{
    private readonly PowerupCount _playerUsage = new();
    private readonly PowerupCount _opponentUsage = new();

    [Injected] private partial ITrackingManager TrackingManager { get; }

    public int PerkCount => _playerUsage.Perks;
    public string BoostCount => Render(_playerUsage);
    public int OpponentPerkCount => _opponentUsage.Perks;
    public string OpponentBoostCount => Render(_opponentUsage);
    public bool IsFirstMove { get; set; }
    public string PerkEquipped { get; set; } = "";
    public string? OpponentId { get; set; } = "";
    public int Target { get; set; }

    public void Reset()
    {
        _playerUsage.Clear();
        _opponentUsage.Clear();
        OpponentId = "";
        PerkEquipped = "";
    }

    public void CountActivation(bool isLocalPlayer, string powerupId, bool isPerk)
    {
        (isLocalPlayer ? _playerUsage : _opponentUsage).Count(powerupId, isPerk);
        if (isLocalPlayer) TrackingManager.Level.CountActivation(powerupId, isPerk);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static string Render(PowerupCount count) => string.Join(';', count.Boosts.Select(static boost => $"[{boost.Key}, {boost.Value}]"));
}
