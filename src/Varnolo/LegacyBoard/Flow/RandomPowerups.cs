using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Random boosts from those that a player has unlocked, and the player's own perk. Using them doesn't reduce the stock.</summary>
internal sealed class RandomPowerups(Profile profile) : IPowerupStock
{
    private const int MaxBoosts = 3;

    private readonly string[] _powerupIds =
    [
        .. profile.GetPowerups()
            .Where(static powerup => powerup is { IsBoost: true })
            .Select(static powerup => powerup!.ID)
            .Distinct()
            .OrderBy(static _ => Random.Cosmetic(0, 1))
            .Take(MaxBoosts),
        .. profile.GetLoadout().Perk is { } perk ? new[] { perk.ID } : [],
    ];

    public IReadOnlyList<string> Powerups => _powerupIds;

    public int Count(string powerup) => _powerupIds.Contains(powerup) ? 1 : 0;

    public void Use(string powerup) { }
}
