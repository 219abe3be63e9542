namespace Varnolo.Match.Engine;

/// <summary>All that the rules know of a boost. A line here makes it known to the match, its referee, the bots and the marks on the board.</summary>
/// <param name="CreateMove">The data that its moves carry, still empty.</param>
/// <param name="CanHit">Whether it would do something to a pit.</param>
public sealed record BoostRule(
    string Type, Func<BoostMoveData> CreateMove, Func<BoardStateData, int, bool> CanHit, Func<BoardStateData, BoostMoveData, BoardStateData> Effect)
{
    public static readonly BoostRule[] All =
    [
        new(BoostType.Incinerate, static () => new IncinerateMoveData(), DestroyAllStones.CanPlay, static (board, data) => DestroyAllStones.Execute(board, data.TargetSlot)),
        new(BoostType.BackOne, static () => new BackOneMoveData(), MoveAllStonesToSlot.CanPlay,
            static (board, data) => MoveAllStonesToSlot.Execute(board, data.TargetSlot, SlotOperations.GetPreviousValidSlot(board, data.TargetSlot))),
        new(BoostType.Swap, static () => new SwapMoveData(), SwapSlotStones.CanPlay, static (board, data) => SwapSlotStones.Execute(board, data.TargetSlot)),
        new(BoostType.TakeOne, static () => new TakeOneMoveData(), MoveStoneToSlot.CanPlay, static (board, data) => MoveStoneToSlot.Execute(board, data.TargetSlot, data.PlayerStoreSlot)),
    ];

    public static BoostRule? Find(string? type) => Array.Find(All, rule => rule.Type == type);
}
