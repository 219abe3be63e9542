using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Powerups that chance has drawn among those that somebody has unlocked. Nobody's stock has less for it.</summary>
internal sealed class RandomHand(Profile profile) : IHand
{
    private const int MaxPowerups = 3;

    private readonly string[] _drawn =
    [
        .. profile.GetPowerups().Where(static powerup => powerup is { IsBoost: true }).Select(static powerup => powerup!.ID).Distinct().OrderBy(static _ => Random.Cosmetic(0, 1)).Take(MaxPowerups),
    ];

    public IReadOnlyList<string> Powerups => _drawn;

    public int Count(string powerup) => _drawn.Contains(powerup) ? 1 : 0;

    public void Use(string powerup) { }
}
