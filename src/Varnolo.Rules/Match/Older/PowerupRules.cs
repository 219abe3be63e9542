using Varnolo.Match.Engine;

namespace Varnolo.Match.Older;

/// <summary>Stones that move from one slot to another, are added to the board or leave it.</summary>
public readonly record struct Transfer(int From, int To, int Count)
{
    public const int Nowhere = -1;
}

/// <summary>Whether a player can use a powerup on a pit.</summary>
/// <param name="stones">The number of stones in each slot, from player one's first pit.</param>
/// <param name="side">The player's side: 0 for player one, 1 for player two.</param>
public delegate bool PowerupCondition(int[] stones, int side, int pit);

/// <summary>Returns the stones that a powerup moves. All of them are removed before any are added.</summary>
/// <param name="stones">The number of stones in each slot, from player one's first pit.</param>
/// <param name="side">The player's side: 0 for player one, 1 for player two.</param>
/// <param name="count">How many stones a perk takes, if the pit has that many. Other powerups ignore it.</param>
public delegate Transfer[] PowerupEffect(int[] stones, int side, int pit, int count);

/// <summary>The effect of a powerup, defined once for the rules, the computer opponent's search and the animation of the stones.</summary>
public sealed record PowerupRule(string Id, PowerupCondition IsTarget, PowerupEffect Act)
{
    public const string Perk = "perk_take_ball";

    private static readonly int[] Pits = [.. Enumerable.Range(0, BoardState.SlotCount).Where(BoardRing.IsPit)];

    public static readonly PowerupRule[] All =
    [
        new(
            "boost_swap",
            IsTarget: static (stones, side, pit) => BoardRing.SideOf(pit) == side && stones[pit] + stones[BoardRing.Facing(pit)] > 0,
            Act: static (stones, _, pit, _) => Swap(stones, pit, BoardRing.Facing(pit))),
        new(
            "boost_back_one",
            IsTarget: static (stones, side, pit) => BoardRing.SideOf(pit) == side && stones[pit] > 0,
            Act: static (stones, _, pit, _) => [new(pit, BoardRing.Previous(pit), stones[pit])]),
        new(
            "boost_incinerate",
            IsTarget: static (stones, _, pit) => stones[pit] > 0,
            Act: static (stones, _, pit, _) => [new(pit, Transfer.Nowhere, stones[pit])]),
        new(
            "boost_bomb",
            IsTarget: static (stones, side, pit) => BoardRing.SideOf(pit) == side && stones[pit] > 0,
            Act: static (stones, _, pit, _) => Explode(stones, pit)),
        new(
            "boost_vacuum",
            IsTarget: static (stones, _, pit) => stones[pit] == 0,
            Act: static (stones, _, pit, _) => [.. Pits.Where(other => stones[other] > 0).Select(other => new Transfer(other, pit, Count: 1))]),
        new(
            Perk,
            IsTarget: static (stones, _, pit) => stones[pit] > 0,
            Act: static (stones, side, pit, count) => [new(pit, BoardRing.StoreOf(side), Math.Min(count, stones[pit]))]),
    ];

    public bool IsPerk => Id == Perk;

    public static PowerupRule? Find(string? id) => Array.Find(All, rule => rule.Id == id);

    /// <summary>
    /// Returns the powerups for the boosts in a duel's terms, which use the newer board's names. Leaves out boosts that the older board doesn't have.
    /// </summary>
    public static string[] FromTerms(IEnumerable<string> boosts) =>
        [.. boosts.Select(static boost => Find(BoostRule.Find(boost)?.PowerupId)?.Id).OfType<string>()];

    private static Transfer[] Swap(int[] stones, int pit, int otherPit) => [new(pit, otherPit, stones[pit]), new(otherPit, pit, stones[otherPit])];

    /// <summary>Moves one stone to each neighbouring pit, however many this pit has. Surplus stones are lost, and missing ones are created.</summary>
    private static Transfer[] Explode(int[] stones, int pit)
    {
        var facing = BoardRing.Facing(pit);
        int[] neighbours = [.. new[] { facing + 1, facing, facing - 1, pit - 1, pit + 1 }.Where(BoardRing.IsPit)];
        List<Transfer> transfers = [];
        for (var i = 0; i < neighbours.Length; i++)
        {
            var from = i < stones[pit] ? pit : Transfer.Nowhere;
            transfers.Add(new Transfer(from, neighbours[i], Count: 1));
        }
        var surplus = stones[pit] - neighbours.Length;
        if (surplus > 0) transfers.Add(new Transfer(pit, Transfer.Nowhere, surplus));
        return [.. transfers];
    }
}
