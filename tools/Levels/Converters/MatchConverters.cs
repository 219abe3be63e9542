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
        List<MatchRoundData> rounds = [];
        for (var round = 0; round < (isBoss ? BossRounds : 1); round++)
        {
            rounds.Add(new MatchRoundData
            {
                BoardLayoutId = earlierLayoutIds.ElementAtOrDefault(round) ?? layoutId,
                AiDifficultyId = difficultyId,
                WinTargetScore = level.WinTargetScore,
            });
        }
        var kind = isBoss ? "bossMatch" : "match";
        return _matches.Add(level.Level, $"{kind}{_matches.Rows.Count + 1:000}", (id, name) => new()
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
        var hasExtraMoves = number >= FirstExtraMove && level.LeftOutRule != MatchModifierType.ExtraMoveMode;
        var hasCaptures = number >= FirstCapture && level.LeftOutRule != MatchModifierType.CaptureMode;
        var isBoss = number % 10 == 0;

        // The set's name lists its modifiers.
        var name = "";
        List<MatchModifierData> modifiers = [];
        if (hints != null)
        {
            var config = new HintConfig { Frequency = hints.Frequency, Delay = hints.Delay };
            Add($"ynwa{hints.Frequency}", new() { MatchHandlerType = MatchModifierType.YnwaHint, HintConfig = config });
        }
        if (hasExtraMoves) Add("ExtraMove", new() { MatchHandlerType = MatchModifierType.ExtraMoveMode, EnableHints = true });
        if (hasCaptures) Add("Capture", new() { MatchHandlerType = MatchModifierType.CaptureMode, EnableHints = true });
        if (number >= FirstKeepPlaying)
        {
            Add("KeepPlaying", new()
            {
                MatchHandlerType = MatchModifierType.KeepPlaying,
                AddStonesLayout = BoardLayoutConfigConverter.AddedStones,
                KeepPlayingTargetIncrements = [10, 10, 10],
            });
        }
        if (isBoss) Add("Boss", new() { MatchHandlerType = MatchModifierType.AlternatingStartingPlayer });
        if (level.TurnSeconds is { } seconds)
        {
            Add($"Timed{seconds:0}", new()
            {
                MatchHandlerType = MatchModifierType.TimedMode,
                InitialTimerDuration = seconds,
                TimeExtensionSeconds = SecondsForAnotherMove,
            });
        }
        if (modifiers.Count > 0)
        {
            Add("Boost", new()
            {
                MatchHandlerType = MatchModifierType.BoostMode,
                PlayerBoostsEnabled = true,
                OpponentBoostsEnabled = true,
            });
        }
        name = modifiers.Count == 0 ? "noModifier" : name + "Mode";

        // All levels have the same speed, so the name doesn't mention it.
        modifiers.Add(new MatchModifierData { MatchHandlerType = MatchModifierType.StoneSpeed, StoneSpeedConfig = StoneSpeedConfig.Standard });
        return _sets.Add(level.Level, name, (id, uniqueName) => new() { Id = id, MatchModifierId = uniqueName, Modifiers = modifiers });

        void Add(string modifierName, MatchModifierData modifier)
        {
            name += modifierName;
            modifiers.Add(modifier);
        }
    }

    public TableFile WriteMatchModifierConfig() => _sets.Write("LevelParameters/MatchModifierConfig", "matchModifiers");
}

/// <summary>Writes the table of boards: how the stones are distributed at the start.</summary>
sealed class BoardLayoutConfigConverter
{
    private const int UsualStones = 4;

    /// <summary>The number that stands for a random one in a level's pits.</summary>
    private const int RandomStones = -1;

    /// <summary>The layout of the stones that are added after a draw, and when a player continues a lost round.</summary>
    public const string AddedStones = "distributedLayout20";

    private static readonly int[] DistributedTotals = [15, 18, 20, 22, 24, 30];

    private readonly TableRows<BoardLayoutConfigItem> _layouts = new();
    private int _customBoards;

    public string ProcessBoardLayout(LevelParameters level)
    {
        if (level is { Player1Board: not { Length: > 0 }, Player2Board: not { Length: > 0 } })
        {
            return _layouts.Add(level.Level, "randomLayout3to6", static (id, name) => new()
            {
                Id = id,
                LayoutId = name,
                Type = BoardLayoutType.Random,
                RandomMinStoneCount = 3,
                RandomMaxStoneCount = 6,
            });
        }

        // Use the level's number as the seed, so that it gets the same board every time.
        var random = new Random(level.Level ?? 0);
        int[] counts = [.. GetPits(level.Player1Board), level.Player1Store ?? 0, .. GetPits(level.Player2Board), level.Player2Store ?? 0];
        int[] pitCounts = [.. counts.Where(static (_, slot) => BoardStateOperations.IsPlayableSlot(slot)).Distinct()];
        var hasEmptyStores = counts[BoardStateData.PlayerStore] + counts[BoardStateData.OpponentStore] == 0;
        var isClassic = hasEmptyStores && pitCounts is [> 0];
        var layoutName = isClassic ? $"classicLayout{pitCounts[0]}" : $"customLayout{_customBoards + 1:000}";
        var rowsBefore = _layouts.Rows.Count;
        var layoutId = _layouts.Add(level.Level, layoutName, (id, name) => new()
        {
            Id = id,
            LayoutId = name,
            Type = BoardLayoutType.Custom,
            CustomSlotCounts = $"[{string.Join(',', counts)}]",
        });
        var isNew = _layouts.Rows.Count > rowsBefore;
        if (isNew && !isClassic) _customBoards++;
        return layoutId;

        IEnumerable<int> GetPits(int[]? board) => Enumerable.Range(0, BoardStateData.PitsPerSide).Select(pit => GetStones(board, pit));

        int GetStones(int[]? board, int pit)
        {
            if (board == null || pit >= board.Length) return UsualStones;
            return board[pit] == RandomStones ? random.Next(1, 7) : board[pit];
        }
    }

    /// <summary>Returns the layouts of the rounds before the last one. They have the same stones in the stores as the last one.</summary>
    public string[] ProcessEarlierBoards(LevelParameters level) => [.. (level.EarlierBoards ?? []).Select(board => ProcessBoardLayout(new()
    {
        Level = level.Level,
        Player1Board = board.Player1Board,
        Player2Board = board.Player2Board,
        Player1Store = level.Player1Store,
        Player2Store = level.Player2Store,
    }))];

    public TableFile WriteBoardLayoutConfig()
    {
        foreach (var total in DistributedTotals)
        {
            _layouts.Add($"distributed{total}", $"distributedLayout{total}", (id, name) => new()
            {
                Id = id,
                LayoutId = name,
                Type = BoardLayoutType.Distributed,
                DistributedTotalStones = total,
            });
        }
        return _layouts.Write("LevelParameters/BoardLayoutConfig", "boardLayouts");
    }
}
