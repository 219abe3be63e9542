using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Session.Levels;

internal interface IBoardLayoutConfigProvider : IRemoteConfigDataProvider<BoardLayoutConfigData>
{
    /// <summary>Returns the layout with this ID, or a random layout if the ID is unknown.</summary>
    BoardLayoutConfigItem GetBoardLayoutConfig(string? layoutId);
    IReadOnlyList<BoardLayoutConfigItem> GetAllBoardLayouts();
}

internal sealed class BoardLayoutConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("boardLayouts")] public List<BoardLayoutConfigItem>? BoardLayouts { get; init; }
}

/// <summary>The initial number of stones in each slot. Which of the values apply depends on <see cref="Type"/>.</summary>
public sealed class BoardLayoutConfigItem : IDiffableRemoteConfigDataItem
{
    private const int DefaultStones = 4;

    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("layoutId")] public string? LayoutId { get; init; }

    /// <summary>One of <see cref="BoardLayoutType"/>.</summary>
    [JsonProperty("type")] public string? Type { get; init; }

    /// <summary>The number of stones in each of the 14 slots, as a JSON array.</summary>
    [JsonProperty("customSlotCounts")] public string? CustomSlotCounts { get; init; }
    [JsonProperty("classicStonesPerSlot")] public int? ClassicStonesPerSlot { get; init; }
    [JsonProperty("randomMinStoneCount")] public int? RandomMinStoneCount { get; init; }
    [JsonProperty("randomMaxStoneCount")] public int? RandomMaxStoneCount { get; init; }
    [JsonProperty("distributedTotalStones")] public int? DistributedTotalStones { get; init; }

    /// <summary>Creates the layout that this row describes. If the row is invalid, every pit gets four stones.</summary>
    public BoardLayout ConvertToBoardLayout()
    {
        switch (Type)
        {
            case BoardLayoutType.Custom:
                return CreateCustomLayout();
            case BoardLayoutType.Classic:
                return new ClassicBoardLayout(ClassicStonesPerSlot ?? DefaultStones);
            case BoardLayoutType.Random:
                return new RandomBoardLayout(RandomMinStoneCount ?? 1, RandomMaxStoneCount ?? 6);
            case BoardLayoutType.Distributed:
                return new DistributedBoardLayout(DistributedTotalStones ?? 20);
            default:
                Log.Error($"[BoardLayoutConfig] Unknown board layout type: {Type}");
                return new ClassicBoardLayout(DefaultStones);
        }
    }

    /// <summary>Creates a layout from one non-negative number for each slot. Invalid numbers result in the default board.</summary>
    /// <param name="name">The name of the layout, for the log.</param>
    internal static CustomBoardLayout ConvertToBoardLayout(int[]? counts, string? name)
    {
        if (counts is { Length: BoardStateData.SlotCount } && Array.TrueForAll(counts, static count => count >= 0)) return new(counts);
        Log.Error($"[BoardLayoutConfig] Custom board layout {name} missing slot counts data");
        return CreateDefaultBoard();
    }

    private static CustomBoardLayout CreateDefaultBoard() => new(
        [.. Enumerable.Range(0, BoardStateData.SlotCount).Select(static slot => BoardStateOperations.IsPlayableSlot(slot) ? DefaultStones : 0)]);

    private CustomBoardLayout CreateCustomLayout()
    {
        try
        {
            return ConvertToBoardLayout(JsonConvert.DeserializeObject<int[]>(CustomSlotCounts ?? ""), LayoutId);
        }
        catch (JsonException exception)
        {
            Log.Error($"[BoardLayoutConfig] Failed to deserialize custom slot counts for {LayoutId}: {exception.Message}");
            return CreateDefaultBoard();
        }
    }
}

internal sealed class BoardLayoutConfig : LevelTable<BoardLayoutConfig, BoardLayoutConfigData, BoardLayoutConfigItem>, IBoardLayoutConfigProvider
{
    private BoardLayoutConfig() : base("BoardLayoutConfig", remoteKey: "boardLayoutConfig", subject: "layout", reportsMisses: false) { }

    public BoardLayoutConfigItem GetBoardLayoutConfig(string? layoutId) => Get(layoutId);

    public IReadOnlyList<BoardLayoutConfigItem> GetAllBoardLayouts() => GetAll();

    protected override List<BoardLayoutConfigItem>? GetRows(BoardLayoutConfigData data) => data.BoardLayouts;

    protected override string? GetKey(BoardLayoutConfigItem row) => row.LayoutId;

    protected override BoardLayoutConfigItem CreateFallback(string key) => new()
    {
        LayoutId = key,
        Type = BoardLayoutType.Random,
        RandomMinStoneCount = 3,
        RandomMaxStoneCount = 6,
    };
}
