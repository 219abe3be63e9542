using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Determines which powerups the players can use now. A boost can be used once per turn, the perk once per round.</summary>
internal sealed class PowerupUse(BoardFlow flow)
{
    private readonly HashSet<(Player Player, string Powerup)> _usedPowerups = [];

    public void BeginRound() => _usedPowerups.Clear();

    public void BeginTurn() => _usedPowerups.RemoveWhere(static use => use.Powerup != PowerupRule.Perk);

    public void Use(Player player, string powerup)
    {
        player.Stock?.Use(powerup);
        _usedPowerups.Add((player, powerup));
    }

    /// <summary>Whether a player has the powerup and hasn't used it too often. Whether they can pay for it isn't checked.</summary>
    public bool IsAvailable(Player player, string powerup) => player.Stock?.Count(powerup) > 0 && !_usedPowerups.Contains((player, powerup));

    /// <summary>Returns the slots where the powerup would have an effect now.</summary>
    public IEnumerable<int> FindTargets(Player player, string powerup)
    {
        if (!IsAvailable(player, powerup)) return [];
        if (PowerupRule.Find(powerup) is not { } rule || flow.Terms?.FindPowerup(powerup) is not { } terms) return [];
        var stones = flow.State.ToCounts();
        var side = player.Side;
        return Enumerable.Range(0, BoardState.SlotCount).Where(slot => BoardRules.CanUse(stones, rule, terms.Cost, side, slot));
    }
}
