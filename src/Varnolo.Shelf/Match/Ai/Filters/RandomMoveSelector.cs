using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Filters;

/// <summary>Selects a random move from the ranked ones. If the bot can't make it, <see cref="BotTurn"/> asks the board which moves are left.</summary>
internal static class RandomMoveSelector
{
    public static Move? SelectMove(MoveFilterContext context, IReadOnlyList<IFilterConfig>? configs = null)
    {
        var config = configs?.OfType<RandomConfig>().FirstOrDefault() ?? new RandomConfig();
        return FilteredMoveSelector.SelectMove(context, [config]);
    }
}
