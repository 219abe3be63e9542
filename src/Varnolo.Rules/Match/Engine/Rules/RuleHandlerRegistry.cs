namespace Varnolo.Match.Engine;

/// <summary>A rule that the engine applies after a move. It sees the whole match and adds a move to its last turn.</summary>
public interface IRuleHandler
{
    /// <summary>Identifies the rule. Usually the type of the move that it adds.</summary>
    string MoveType { get; }

    /// <summary>Whether the rule applies now. Has no side effects.</summary>
    bool CanPlay(MatchData match);

    void Execute(MatchData match);
}

/// <summary>The rules of one match, in the order in which they run. Later rules see what earlier ones have added.</summary>
public sealed class RuleHandlerRegistry
{
    private readonly List<IRuleHandler> _handlers;

    public RuleHandlerRegistry(MatchModifierHandlerRegistry modifiers, MatchParameters? parameters)
    {
        (bool IsInPlay, IRuleHandler Handler)[] rules =
        [
            (modifiers.TryGetHandlerForMatch<CaptureModifier>(MatchModifierType.CaptureMode, out _), new CaptureHandler()),
            (true, new ContinueMoveHandler()),
            (true, new EmptyBoardSideHandler()),
            (true, new AbortMatchHandler()),
            (true, new ScoreVictoryHandler()),
            (true, new ScoreDrawHandler()),
            (true, new ContinueMoveHandler()), // Again, because a boost can lead to a draw.
            (modifiers.TryGetHandlerForMatch<ExtraMoveModifier>(MatchModifierType.ExtraMoveMode, out _), new ExtraMoveHandler()),
            (true, new EndTurnHandler()),
            (BringsTakeOne(parameters), new ResetTakeOneHandler()),
        ];
        _handlers = [.. rules.Where(static rule => rule.IsInPlay).Select(static rule => rule.Handler)];
    }

    // Both players of a duel need the same rules. Each is the local player on their own machine, so check both inventories.
    private static bool BringsTakeOne(MatchParameters? parameters) =>
        parameters?.PlayerMatchInventory?.CountOf(BoostType.TakeOne) > 0
        || parameters is { GameMode: GameModeType.PvP } && parameters.OpponentMatchInventory?.CountOf(BoostType.TakeOne) > 0;

    public IReadOnlyList<IRuleHandler> GetRuleHandlers() => _handlers;
}

internal static class RuleMoves
{
    /// <summary>Adds a move of the engine to the last turn. Without a new board, the stones stay where they are.</summary>
    public static void Append(this MatchData match, string moveType, MoveData data, BoardStateData? board = null)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var last)) return;
        turn.Moves.Add(ProcessedMove.BySystem(moveType, data, board ?? last));
    }
}
