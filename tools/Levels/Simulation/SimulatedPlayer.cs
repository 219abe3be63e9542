using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Ai.Search;

namespace Levels.Simulation;

/// <summary>How somebody plays simulated matches: as a certain bot would, or as we imagine a person.</summary>
public sealed record SimulatedPlayer(HeuristicsData Heuristics, int SearchDepth = 1)
{
    /// <summary>Taps any pit.</summary>
    public static readonly SimulatedPlayer Random = new(default(HeuristicsData)) { Carelessness = 1 };

    public float StandardMoveCullWeight { get; init; }

    /// <summary>Without it, the best move is played.</summary>
    public LegacySkillFilterData? Skill { get; init; }

    /// <summary>By how much he plays worse each time that the other side goes on with a lost round.</summary>
    public int Discouragement { get; init; }

    /// <summary>Whether chance decides among the moves that the skill leaves.</summary>
    public bool Shuffles { get; init; }

    /// <summary>The share of moves that are made without a thought, 0 to 1.</summary>
    public float Carelessness { get; init; }

    /// <summary>By how many points the worth of a move is usually misjudged; a stone in the store is worth two.</summary>
    public float Misjudgement { get; init; }

    /// <summary>The misjudgement of a single stone's sow. It grows with the root of the stones, since errors of counting partly cancel out.</summary>
    public float Miscounting { get; init; }

    /// <summary>The share of moves for which he only looks at what they bring at once, 0 to 1.</summary>
    public float Haste { get; init; }

    /// <summary>The share of moves that are not even noticed, 0 to 1: among those that are left, the best is played.</summary>
    public float Oversight { get; init; }

    /// <summary>So many moves of a match are well chosen. After them any marked pit will do: one that captures or moves again.</summary>
    public int GoodMoves { get; init; } = int.MaxValue;

    /// <summary>The bot that a level's configuration describes.</summary>
    public static SimulatedPlayer Of(AIConfig config, BotProfile profile) => new(profile.Heuristics, config.SearchDepthOverride ?? profile.SearchDepth)
    {
        StandardMoveCullWeight = profile.StandardMoveCullWeight,
        Skill = config.SkillFilter,
        Discouragement = config.KeepPlayingDifficultyDecrease,
        Shuffles = config.MoveFilterConfigs?.Exists(static filter => filter.FilterType == MoveFilterType.Random) == true,
    };
}
