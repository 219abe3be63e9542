namespace Varnolo.Match.Engine;

/// <summary>Everything the rules know about a boost. Adding an entry here adds the boost to matches, the referee and the board's markers.</summary>
/// <param name="Type">The boost's name in matches.</param>
/// <param name="PowerupId">The boost's name in saves and tables, including the price table.</param>
/// <param name="CanHit">Whether the boost would have an effect on a pit.</param>
/// <param name="Effect">Returns the board after the boost, which has already been paid for.</param>
public sealed record BoostRule(
    string Type, string PowerupId, Func<BoardStateData, int, bool> CanHit, Func<BoardStateData, BoostMoveData, BoardStateData> Effect)
{
    public static readonly BoostRule[] All =
    [
        new(
            BoostType.Incinerate, "boost_incinerate", DestroyAllStones.CanPlay,
            static (board, data) => DestroyAllStones.Execute(board, data.TargetSlot))
        {
            CreateMove = static () => new IncinerateMoveData(),
        },
        new(
            BoostType.BackOne, "boost_back_one", MoveAllStonesToSlot.CanPlay,
            static (board, data) => MoveAllStonesToSlot.Execute(board, data.TargetSlot, SlotOperations.GetPreviousValidSlot(board, data.TargetSlot)))
        {
            CreateMove = static () => new BackOneMoveData(),
        },
        new(
            BoostType.Swap, "boost_swap", SwapSlotStones.CanPlay,
            static (board, data) => SwapSlotStones.Execute(board, data.TargetSlot))
        {
            CreateMove = static () => new SwapMoveData(),
        },
        new(
            BoostType.TakeOne, "perk_take_ball", MoveStoneToSlot.CanPlay,
            static (board, data) => MoveStoneToSlot.Execute(board, data.TargetSlot, data.PlayerStoreSlot))
        {
            CreateMove = static () => new TakeOneMoveData(),
        },
    ];

    /// <summary>Creates empty data for a move with this boost. Only boosts that need to be distinguished by class have their own class.</summary>
    public Func<BoostMoveData> CreateMove { get; init; } = static () => new();

    /// <summary>The price in stones, unless a match sets another one.</summary>
    public int Price => BoostPrices.Of(PowerupId);

    public static BoostRule? Find(string? type) => Array.Find(All, rule => rule.Type == type);
}
