using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Filters;

/// <summary>Plays any of the ranked moves. A bot that cannot make its move asks the board itself what is left (<see cref="BotTurn"/>).</summary>
internal static class RandomMoveSelector
{
    public static Move? SelectMove(MoveFilterContext context, IReadOnlyList<IFilterConfig>? configs = null) =>
        FilteredMoveSelector.SelectMove(context, [configs?.OfType<RandomConfig>().FirstOrDefault() ?? new()]);
}
