using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Filters;

/// <summary>Selects any of the ranked moves. If the bot can't make that move, <see cref="BotTurn"/> asks the board for the remaining ones.</summary>
internal static class RandomMoveSelector
{
    public static Move? SelectMove(MoveFilterContext context, IReadOnlyList<IFilterConfig>? configs = null) =>
        FilteredMoveSelector.SelectMove(context, [configs?.OfType<RandomConfig>().FirstOrDefault() ?? new()]);
}
