using Varnolo.Config;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;

namespace Levels.Converters;

/// <summary>Writes the table of matches: their rounds, their rules and who starts.</summary>
sealed class MatchConfigConverter
{
    private const int BossRounds = 3;

    private readonly TableRows<MatchConfigItem> _matches = new();

    /// <param name="earlierLayoutIds">The boards of a boss's first rounds, if they differ from the last round's board.</param>
    public string ProcessMatch(LevelParameters level, string modifierId, string layoutId, string difficultyId, params IReadOnlyList<string> earlierLayoutIds)
    {
        var isBoss = level.Level % 10 == 0;
        var rounds = Enumerable.Range(0, isBoss ? BossRounds : 1)
            .Select(round => new MatchRoundData { BoardLayoutId = earlierLayoutIds.ElementAtOrDefault(round) ?? layoutId, AiDifficultyId = difficultyId, WinTargetScore = level.WinTargetScore }).ToList();
        return _matches.Add(level.Level, $"{(isBoss ? "bossMatch" : "match")}{_matches.Rows.Count + 1:000}", (id, name) => new()
        {
            Id = id,
            MatchConfigId = name,
            MatchModifierId = modifierId,
            Rounds = rounds,
            StartingPlayerChance = level.StartingPlayerChance,
            DrawAddStonesLayoutId = BoardLayoutConfigConverter.AddedStones,
        });
    }

    public TableFile WriteMatchConfig() => _matches.Write("LevelParameters/MatchConfig", "matchConfigs");
}

/// <summary>
/// Writes the table of additional rules. New rules are introduced at fixed levels, so most of them follow from the level's number.
/// </summary>
sealed class MatchModifierConfigConverter(IReadOnlyList<HintMoveLevelConfig> hintMoves)
{
    private const int LastLevelWithHints = 10, FirstExtraMove = 2, FirstCapture = 3, FirstKeepPlaying = 8;

    /// <summary>The time added to a turn for an extra move, because sowing takes about that long.</summary>
    private const float SecondsForAnotherMove = 3;

    private readonly TableRows<MatchModifierConfigItem> _sets = new();

    public string ProcessMatchModifier(LevelParameters level)
    {
        var number = level.Level ?? throw new ArgumentException("The level has no number, but its rules depend on it");
        var hints = number <= LastLevelWithHints ? hintMoves.FirstOrDefault(row => row.Level == number) : null;
        List<(string Name, MatchModifierData Modifier)> modifiers = [];
        if (hints != null) Add($"ynwa{hints.Frequency}", new() { MatchHandlerType = MatchModifierType.YnwaHint, HintConfig = new() { Frequency = hints.Frequency, Delay = hints.Delay } });
        if (number >= FirstExtraMove && level.LeftOutRule != MatchModifierType.ExtraMoveMode) Add("ExtraMove", new() { MatchHandlerType = MatchModifierType.ExtraMoveMode, EnableHints = true });
        if (number >= FirstCapture && level.LeftOutRule != MatchModifierType.CaptureMode) Add("Capture", new() { MatchHandlerType = MatchModifierType.CaptureMode, EnableHints = true });
        if (number >= FirstKeepPlaying)
            Add("KeepPlaying", new() { MatchHandlerType = MatchModifierType.KeepPlaying, AddStonesLayout = BoardLayoutConfigConverter.AddedStones, KeepPlayingTargetIncrements = [10, 10, 10] });
        if (number % 10 == 0) Add("Boss", new() { MatchHandlerType = MatchModifierType.AlternatingStartingPlayer });
        if (level.TurnSeconds is { } seconds) Add($"Timed{seconds:0}", new() { MatchHandlerType = MatchModifierType.TimedMode, InitialTimerDuration = seconds, TimeExtensionSeconds = SecondsForAnotherMove });
        if (modifiers.Count > 0)
            Add("Boost", new()
            {
                MatchHandlerType = MatchModifierType.BoostMode,
                PlayerBoostsEnabled = true,
                OpponentBoostsEnabled = true,
            });
        var name = modifiers.Count == 0 ? "noModifier" : string.Concat(modifiers.Select(static entry => entry.Name)) + "Mode";
        Add("", new() { MatchHandlerType = MatchModifierType.StoneSpeed, StoneSpeedConfig = StoneSpeedConfig.Standard });
        return _sets.Add(level.Level, name, (id, unique) => new() { Id = id, MatchModifierId = unique, Modifiers = [.. modifiers.Select(static entry => entry.Modifier)] });

        void Add(string part, MatchModifierData modifier) => modifiers.Add((part, modifier));
    }

    public TableFile WriteMatchModifierConfig() => _sets.Write("LevelParameters/MatchModifierConfig", "matchModifiers");
}

/// <summary>Writes the table of boards: how the stones are distributed at the start.</summary>
sealed class BoardLayoutConfigConverter
{
    private const int PitsPerSide = 6, UsualStones = 4;

    /// <summary>The layout of the stones that are added after a draw, and when a player continues a lost round.</summary>
    public const string AddedStones = "distributedLayout20";

    private static readonly int[] DistributedTotals = [15, 18, 20, 22, 24, 30];

    private readonly TableRows<BoardLayoutConfigItem> _layouts = new();
    private int _customBoards;

    public string ProcessBoardLayout(LevelParameters level)
    {
        if (level is { Player1Board: not { Length: > 0 }, Player2Board: not { Length: > 0 } })
            return _layouts.Add(level.Level, "randomLayout3to6", static (id, name) => new() { Id = id, LayoutId = name, Type = BoardLayoutType.Random, RandomMinStoneCount = 3, RandomMaxStoneCount = 6 });

        // Use the level's number as the seed, so that it gets the same board every time.
        var random = new Random(level.Level ?? 0);
        int[] counts = [.. GetPits(level.Player1Board), level.Player1Store ?? 0, .. GetPits(level.Player2Board), level.Player2Store ?? 0];
        var pits = counts.Where(static (_, slot) => BoardStateOperations.IsPlayableSlot(slot)).Distinct().ToArray();
        var isClassic = pits is [> 0] && counts[BoardStateData.PlayerStore] + counts[BoardStateData.OpponentStore] == 0;
        var rowsBefore = _layouts.Rows.Count;
        var layoutId = _layouts.Add(level.Level, isClassic ? $"classicLayout{pits[0]}" : $"customLayout{_customBoards + 1:000}", (id, name) =>
            new() { Id = id, LayoutId = name, Type = BoardLayoutType.Custom, CustomSlotCounts = $"[{string.Join(',', counts)}]" });
        if (!isClassic && _layouts.Rows.Count > rowsBefore) _customBoards++;
        return layoutId;

        IEnumerable<int> GetPits(int[]? board) => Enumerable.Range(0, PitsPerSide)
            .Select(pit => board == null || pit >= board.Length ? UsualStones : board[pit] == -1 ? random.Next(1, 7) : board[pit]);
    }

    public string[] ProcessEarlierBoards(LevelParameters level) => [.. (level.EarlierBoards ?? []).Select(board =>
        ProcessBoardLayout(new() { Level = level.Level, Player1Board = board.Player1Board, Player2Board = board.Player2Board, Player1Store = level.Player1Store, Player2Store = level.Player2Store }))];

    public TableFile WriteBoardLayoutConfig()
    {
        foreach (var total in DistributedTotals)
            _layouts.Add($"distributed{total}", $"distributedLayout{total}", (id, name) => new() { Id = id, LayoutId = name, Type = BoardLayoutType.Distributed, DistributedTotalStones = total });
        return _layouts.Write("LevelParameters/BoardLayoutConfig", "boardLayouts");
    }
}
