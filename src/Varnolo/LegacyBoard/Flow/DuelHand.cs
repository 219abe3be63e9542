namespace Varnolo.LegacyBoard.Flow;

/// <summary>What somebody has brought to a duel with another person, who must know it too: each powerup works once.</summary>
/// <param name="stock">Whence it is taken; null for whoever sits far away.</param>
internal sealed class DuelHand(string[] powerups, IHand? stock) : IHand
{
    private readonly HashSet<string> _left = [.. powerups];

    public IReadOnlyList<string> Powerups => powerups;

    public int Count(string powerup) => _left.Contains(powerup) && stock?.Count(powerup) != 0 ? 1 : 0;

    public void Use(string powerup)
    {
        _left.Remove(powerup);
        stock?.Use(powerup);
    }
}
