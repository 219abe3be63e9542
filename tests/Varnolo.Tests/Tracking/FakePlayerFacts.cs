/*
 * Supplies fixed but settable facts about a player, so a test changes only those that matter to
 * it. Initialization follows the Loading task, which is complete unless a test replaces it.
 */
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Tests.Tracking;

/// <summary>Provides a value for every fact about the player.</summary>
sealed class FakePlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    public string? PlayerId { get; set; } = "Ada";
    public int Gems { get; set; } = 30;
    public int Coins { get; set; } = 200;
    public int Lives { get; set; } = 4;
    public bool HasInfiniteLives { get; set; }
    public IEnumerable<KeyValuePair<string, int>> Boosts { get; set; } = [new("Swap", 2), new("Burn", 1)];
    public string? PerkEquipped { get; set; } = "TakeOne";
    public int TotalStars { get; set; } = 20;
    public int NextLevel { get; set; } = 12;
    public int OnlineMatchesPlayed { get; set; } = 9;
    public int CompletedPurchases { get; set; } = 1;
    public int Sessions { get; set; } = 6;
    public int DaysSinceFirstJoining { get; set; } = 3;
    public TrackingData? TrackingData { get; set; } = new();
    /// <summary>
    /// Assign a pending or failed task before initialization to simulate a slow or broken load.
    /// </summary>
    public Task Loading { get; set; } = Task.CompletedTask;

    /// <summary>
    /// Levels below NextLevel count as played once: with the default 12, level 11 gives 1 and level
    /// 12 gives 0.
    /// </summary>
    public int? GetTimesPlayed(int level) => level < NextLevel ? 1 : 0;
    protected override Task OnInitialize() => Loading;
}
