using Varnolo.Match.Engine;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Converts the board for the bot's search, and the search's results into moves.</summary>
internal static class MindConversions
{
    /// <param name="usePowerups">Whether the search includes the player's own powerups. The opponent's are always ignored.</param>
    public static MindBoard CreateMindBoard(this BoardFlow flow, Player player, bool usePowerups)
    {
        var terms = flow.Terms!;
        var rules = new MindRules(flow.Standings.Target, terms.HasCaptures, terms.HasFreeTurns)
        {
            Powerups = usePowerups ? FindPowerups(flow, player) : [],
        };
        return MindBoard.Root(rules, flow.State.ToCounts(), player.Side);
    }

    /// <summary>Returns the powerups that a player can use now.</summary>
    private static MindPowerup[] FindPowerups(BoardFlow flow, Player player)
    {
        if (player.Stock is not { } stock) return [];
        List<MindPowerup> powerups = [];
        foreach (var id in stock.Powerups)
            if (flow.Powerups.IsAvailable(player, id) && PowerupRule.Find(id) is { } rule && flow.Terms!.FindPowerup(id) is { } terms)
                powerups.Add(new MindPowerup(rule, terms.Cost, Uses: stock.Count(id), terms.Count));
        return [.. powerups];
    }

    /// <summary>Converts an action into a move. Moves number the slots from the mover's side.</summary>
    public static BoardMove ToMove(this MindAction action, Player player)
    {
        var slot = player.Side == 0 ? action.Slot : Seat.Rotate(action.Slot);
        return new BoardMove(player.Id, slot, action.Powerup?.Id);
    }
}
