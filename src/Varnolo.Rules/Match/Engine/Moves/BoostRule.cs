namespace Varnolo.Match.Engine;

/// <summary>All that the rules know of a boost. A line here makes it known to the match, its referee and the marks on the board.</summary>
/// <param name="Type">Its name in matches.</param>
/// <param name="PowerupId">Its name in saves and tables, that of prices among them.</param>
/// <param name="CanHit">Whether it would do something to a pit.</param>
public sealed record BoostRule(
    string Type, string PowerupId, Func<BoardStateData, int, bool> CanHit, Func<BoardStateData, BoostMoveData, BoardStateData> Effect)
{
    public static readonly BoostRule[] All =
    [
        new(BoostType.Incinerate, "boost_incinerate", DestroyAllStones.CanPlay, static (board, data) => DestroyAllStones.Execute(board, data.TargetSlot))
        {
            CreateMove = static () => new IncinerateMoveData(),
        },
        new(BoostType.BackOne, "boost_back_one", MoveAllStonesToSlot.CanPlay,
            static (board, data) => MoveAllStonesToSlot.Execute(board, data.TargetSlot, SlotOperations.GetPreviousValidSlot(board, data.TargetSlot)))
        {
            CreateMove = static () => new BackOneMoveData(),
        },
        new(BoostType.Swap, "boost_swap", SwapSlotStones.CanPlay, static (board, data) => SwapSlotStones.Execute(board, data.TargetSlot))
        {
            CreateMove = static () => new SwapMoveData(),
        },
        new(BoostType.TakeOne, "perk_take_ball", MoveStoneToSlot.CanPlay,
            static (board, data) => MoveStoneToSlot.Execute(board, data.TargetSlot, data.PlayerStoreSlot))
        {
            CreateMove = static () => new TakeOneMoveData(),
        },
    ];

    /// <summary>The data that its moves carry, still empty. Only who must be told apart by its class has one of its own.</summary>
    public Func<BoostMoveData> CreateMove { get; init; } = static () => new();

    /// <summary>In stones, unless a match says otherwise.</summary>
    public int Price => BoostPrices.Of(PowerupId);

    public static BoostRule? Find(string? type) => Array.Find(All, rule => rule.Type == type);
}
