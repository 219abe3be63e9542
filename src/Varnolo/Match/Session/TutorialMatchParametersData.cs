/*
 * Turns the rows of the lesson table, as read from JSON, into the objects that the match engine
 * works with. The provider calls ConvertToMatchParameters for each lookup, and that method passes
 * rounds, modifiers and layouts on to the converters of their own data types. Entries that can't
 * be used are dropped on the way instead of failing the lesson. The rows are only read here and
 * the lists are built anew, so the same row can be converted again for the next match.
 */
using Newtonsoft.Json;
using Varnolo.Match.Engine;
using Varnolo.Players.Powerups;

namespace Varnolo.Match.Session;

/// <summary>The match of a lesson, as the table of lessons describes it.</summary>
public sealed class TutorialMatchParametersData
{
    [JsonProperty("playerId")] public string? PlayerId { get; init; }
    [JsonProperty("opponentId")] public string? OpponentId { get; init; }
    [JsonProperty("startingPlayerId")] public string? StartingPlayerId { get; init; }
    [JsonProperty("gameMode")] public string? GameMode { get; init; }
    [JsonProperty("playerStoneSkin")] public string? PlayerStoneSkin { get; init; }
    [JsonProperty("opponentStoneSkin")] public string? OpponentStoneSkin { get; init; }
    [JsonProperty("boardSkin")] public string? BoardSkin { get; init; }
    [JsonProperty("playerMatchInventory")] public MatchInventory? PlayerMatchInventory { get; init; }
    [JsonProperty("opponentMatchInventory")] public MatchInventory? OpponentMatchInventory { get; init; }
    /// <summary>
    /// Rounds that aren't playable are left out and the later ones move up: if the second of three
    /// has stones on one side only, the match gets two rounds.
    /// </summary>
    [JsonProperty("roundParameters")] public List<TutorialRoundParameters>? RoundParameters { get; init; }
    [JsonProperty("matchModifiers")] public List<TutorialMatchModifierData>? MatchModifiers { get; init; }
    /// <summary>
    /// Null stays null here, while a layout without a known type becomes the random one.
    /// </summary>
    [JsonProperty("drawAddStonesLayout")] public TutorialDrawAddStonesData? DrawAddStonesLayout { get; init; }
    [JsonProperty("tutorialSteps")] public List<TutorialStep>? TutorialSteps { get; init; }

    internal MatchParameters ConvertToMatchParameters()
    {
        // Without a starting player, the lesson's own player starts. If that id is missing too,
        // both stay null.
        MatchParameters match = new()
        {
            PlayerId = PlayerId,
            OpponentId = OpponentId,
            StartingPlayerId = StartingPlayerId ?? PlayerId,
            GameMode = GameMode ?? GameModeType.PvE,
            PlayerStoneSkin = PlayerStoneSkin ?? "default",
            OpponentStoneSkin = OpponentStoneSkin ?? "default",
            BoardSkin = BoardSkin ?? "default",
            PlayerMatchInventory = Copy(PlayerMatchInventory),
            OpponentMatchInventory = Copy(OpponentMatchInventory),
            RoundParameters = [.. (RoundParameters ?? []).Where(static round => round.IsPlayable).Select(static round => round.ConvertToRoundParameters())],
            MatchModifiers = [.. (MatchModifiers ?? []).Select(static modifier => modifier.ConvertToMatchModifier()).OfType<IMatchModifier>()],
            DrawAddStonesLayout = DrawAddStonesLayout == null ? null : TutorialDrawAddStonesData.ConvertToBoardLayout(DrawAddStonesLayout),
        };
        // The steps become one more modifier, added after those of the row. An empty list adds
        // none. The list is new, but the step objects in it are the row's own.
        if (TutorialSteps is { Count: > 0 }) match.MatchModifiers.Add(new TutorialMatchModifier { TutorialSteps = [.. TutorialSteps] });
        return match;
    }

    /// <summary>
    /// Keeps a missing inventory null, so it stays distinct from an empty one. Items are rebuilt
    /// one by one, so a count that changes during the match doesn't change the row.
    /// </summary>
    private static MatchInventory? Copy(MatchInventory? inventory) => inventory == null ? null : new()
    {
        Items = [.. (inventory.Items ?? []).Select(static item => new MatchInventoryItem { Id = item.Id, Count = item.Count })],
    };
}

/// <summary>A rule in the match of a lesson. Which of the settings apply depends on <see cref="MatchHandlerType"/>.</summary>
public sealed class TutorialMatchModifierData
{
    /// <summary>One of <see cref="MatchModifierType"/>. Only the five that lessons need are supported.</summary>
    [JsonProperty("matchHandlerType")] public string? MatchHandlerType { get; init; }
    [JsonProperty("playerBoostsEnabled")] public bool PlayerBoostsEnabled { get; init; }
    [JsonProperty("opponentBoostsEnabled")] public bool OpponentBoostsEnabled { get; init; }
    [JsonProperty("boostCosts")] public TutorialBoostCostData? BoostCosts { get; init; }
    /// <summary>
    /// Read for both the extra move and the capture mode.
    /// </summary>
    [JsonProperty("enableHints")] public bool EnableHints { get; init; }
    /// <summary>
    /// Read only for the mode that lets players keep playing. If it's missing, that mode gets the
    /// random layout.
    /// </summary>
    [JsonProperty("addStonesLayout")] public TutorialDrawAddStonesData? AddStonesLayout { get; init; }
    /// <summary>
    /// Handed to the modifier as the same object, so matches from the same row share it.
    /// </summary>
    [JsonProperty("stoneSpeedConfig")] public StoneSpeedConfig? StoneSpeedConfig { get; init; }

    /// <summary>
    /// An unknown or missing type gives null, which ConvertToMatchParameters filters out. A new
    /// kind of modifier therefore has no effect in lessons until it has a case here.
    /// </summary>
    internal IMatchModifier? ConvertToMatchModifier() => MatchHandlerType switch
    {
        MatchModifierType.BoostMode => new BoostModifier
        {
            PlayerBoostsEnabled = PlayerBoostsEnabled, OpponentBoostsEnabled = OpponentBoostsEnabled,
            BoostCosts = PowerUpsConfig.Instance.GetBoostCosts(BoostCosts?.ToTable()),
        },
        MatchModifierType.KeepPlaying => new KeepPlayingModifier { AddStonesLayout = TutorialDrawAddStonesData.ConvertToBoardLayout(AddStonesLayout) },
        MatchModifierType.ExtraMoveMode => new ExtraMoveModifier { EnableHints = EnableHints },
        MatchModifierType.CaptureMode => new CaptureModifier { EnableHints = EnableHints },
        MatchModifierType.StoneSpeed => new StoneSpeedMatchModifier(StoneSpeedConfig),
        _ => null,
    };
}

/// <summary>The price of each boost in stones, for lessons with their own prices.</summary>
public sealed class TutorialBoostCostData
{
    /// <summary>
    /// These prices have no JSON names of their own, so Json.NET matches them by property name,
    /// ignoring case.
    /// </summary>
    public int TakeOne { get; init; }
    public int Incinerate { get; init; }
    public int BackOne { get; init; }
    public int Swap { get; init; }
    public int KeepPlayingToken { get; init; }

    /// <summary>
    /// Lists all five boosts, even those that the row leaves out. A row with only a swap price of 5
    /// gives 5 for the swap and 0 for the others.
    /// </summary>
    internal Dictionary<string, int> ToTable() => new()
    {
        [BoostType.TakeOne] = TakeOne, [BoostType.Incinerate] = Incinerate, [BoostType.BackOne] = BackOne, [BoostType.Swap] = Swap,
        [BoostType.KeepPlayingToken] = KeepPlayingToken,
    };
}

public sealed class TutorialDrawAddStonesData
{
    /// <summary>
    /// Used only if the type is the distributed one.
    /// </summary>
    [JsonProperty("totalStones")] public int TotalStones { get; init; }
    [JsonProperty("type")] public string? Type { get; init; }

    /// <summary>Returns a layout that distributes the given total or, by default, adds a few stones to every pit.</summary>
    internal static BoardLayout ConvertToBoardLayout(TutorialDrawAddStonesData? data) =>
        data is { Type: BoardLayoutType.Distributed, TotalStones: var total } ? new DistributedBoardLayout(total) : new RandomBoardLayout(minStoneCount: 1, maxStoneCount: 3);
}
