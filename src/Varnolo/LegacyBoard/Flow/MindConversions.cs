using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Tells the mind how the board stands, and the board what the mind has thought of.</summary>
internal static class MindConversions
{
    /// <param name="usePowerups">Whether the player's own powerups are thought of. Nobody reckons with those of the other one.</param>
    public static MindBoard CreateMindBoard(this BoardFlow board, Player player, bool usePowerups)
    {
        var terms = board.Terms!;
        var held = usePowerups ? player.Hand?.Powerups : null;
        MindPowerup[] powerups = [.. held?.Where(id => board.CanUse(player.Id, id)).Select(ToMindPowerup).OfType<MindPowerup>() ?? []];
        return MindBoard.Root(new(board.Standings.Target, terms.HasCaptures, terms.HasFreeTurns) { Powerups = powerups }, board.State.ToCounts(), player.Side);

        MindPowerup? ToMindPowerup(string id) =>
            PowerupRule.Find(id) is { } rule && terms.FindPowerup(id) is { } price
                ? new MindPowerup(rule, price.Cost, player.Hand!.Count(id), price.Count)
                : null;
    }

    /// <summary>Moves count from their mover's side.</summary>
    public static BoardMove ToMove(this MindAction action, Player player) =>
        new(player.Id, (action.Slot + player.Side * BoardState.Side) % BoardState.SlotCount, action.Powerup?.Id);
}
