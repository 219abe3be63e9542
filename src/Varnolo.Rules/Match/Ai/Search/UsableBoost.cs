using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A boost that a player can use now, and its price in stones.</summary>
internal readonly record struct UsableBoost(string Type, int Cost)
{
    public TurnEvents Event => EventOf(Type);

    /// <summary>Returns the side on which bots use this boost. Boosts that only do harm are used on the opponent's pits.</summary>
    /// <param name="ownSide">The side of the player who uses the boost.</param>
    public SideSlots GetTargetSide(SideSlots ownSide) => Type is BoostType.Incinerate or BoostType.BackOne ? ownSide.Opposite : ownSide;

    /// <summary>The boosts that a bot can use now: one per turn, and <see cref="BoostType.TakeOne"/> only before it sows.</summary>
    public static List<UsableBoost> Find(MatchData match, string? player)
    {
        match.TryGetLastTurn(out var turn);
        return Find(match.MatchParameters, player,
            hasBoosted: turn?.TurnContainsMove(MoveType.Boost, out _) == true,
            hasSown: turn?.TurnContainsMove(MoveType.Sow, out _) == true);
    }

    public static List<UsableBoost> Find(MatchParameters parameters, string? player, bool hasBoosted, bool hasSown)
    {
        var usable = new List<UsableBoost>(BoostRule.All.Length);
        if (hasBoosted || BoostModifier.Find(parameters)?.IsEnabledFor(player, parameters) != true) return usable;
        foreach (var item in parameters.GetInventory(player)?.Items ?? [])
        {
            var isKnown = EventOf(item.Id) != TurnEvents.None;
            if (!isKnown || item.Count <= 0) continue;
            if (hasSown && item.Id == BoostType.TakeOne) continue;
            if (usable.Exists(boost => boost.Type == item.Id)) continue;
            usable.Add(new UsableBoost(item.Id!, BoostMoves.GetCost(item.Id!, parameters)));
        }
        return usable;
    }

    public static TurnEvents EventOf(string? boostType) => boostType switch
    {
        BoostType.Incinerate => TurnEvents.Incinerate,
        BoostType.BackOne => TurnEvents.BackOne,
        BoostType.Swap => TurnEvents.Swap,
        BoostType.TakeOne => TurnEvents.TakeOne,
        _ => TurnEvents.None,
    };

    /// <summary>Returns the boost's type, or null for a sow and for boosts that bots don't know.</summary>
    public static string? NameOf(TurnEvents boost)
    {
        if (boost == TurnEvents.None) return null;
        return Array.Find(BoostRule.All, rule => EventOf(rule.Type) == boost)?.Type;
    }
}
