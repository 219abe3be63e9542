using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Converts the board for the bot's search, and the search's results into moves.</summary>
internal static class MindConversions
{
    /// <param name="usePowerups">Whether the search includes the player's own powerups. The opponent's are always ignored.</param>
    public static MindBoard CreateMindBoard(this BoardFlow flow, Player player, bool usePowerups)
    {
        var terms = flow.Terms!;
        var powerupIds = usePowerups ? player.Stock?.Powerups : null;
        MindPowerup[] powerups = [.. powerupIds?.Where(id => flow.Powerups.IsAvailable(player, id)).Select(ToMindPowerup).OfType<MindPowerup>() ?? []];
        return MindBoard.Root(new(flow.Standings.Target, terms.HasCaptures, terms.HasFreeTurns) { Powerups = powerups }, flow.State.ToCounts(), player.Side);

        MindPowerup? ToMindPowerup(string id) =>
            PowerupRule.Find(id) is { } rule && terms.FindPowerup(id) is { } powerupTerms
                ? new MindPowerup(rule, powerupTerms.Cost, player.Stock!.Count(id), powerupTerms.Count)
                : null;
    }

    /// <summary>Converts an action into a move. Moves number the slots from the mover's side.</summary>
    public static BoardMove ToMove(this MindAction action, Player player) =>
        new(player.Id, (action.Slot + player.Side * BoardState.SlotsPerSide) % BoardState.SlotCount, action.Powerup?.Id);
}
