/*
 * Tells the filter's type and carries no settings of its own.
 */
namespace Varnolo.Match.Ai.Filters;

internal sealed class RemoveAllMovesFilterConfig : IFilterConfig
{
    public string FilterType => MoveFilterType.RemoveAllMoves;
}
