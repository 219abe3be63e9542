using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Ai.Search;

namespace Levels.Simulation;

/// <summary>How a player plays simulated matches: either like a certain bot, or as people are assumed to play.</summary>
public sealed record SimulatedPlayer(HeuristicsData Heuristics, int SearchDepth = 1)
{
    /// <summary>A player who taps random pits.</summary>
    public static readonly SimulatedPlayer Random = new(default(HeuristicsData)) { Carelessness = 1 };

    public float StandardMoveCullWeight { get; init; }

    /// <summary>Limits the choice of moves. If null, the best move is played.</summary>
    public LegacySkillFilterData? Skill { get; init; }

    /// <summary>By how much the player's skill falls each time the other side continues a lost round.</summary>
    public int Discouragement { get; init; }

    /// <summary>Whether to choose at random among the moves that the skill allows.</summary>
    public bool Shuffles { get; init; }

    /// <summary>The fraction of moves that are random.</summary>
    public float Carelessness { get; init; }

    /// <summary>The typical error in judging a move, in points of its score. A stone in the store is worth two.</summary>
    public float Misjudgement { get; init; }

    /// <summary>
    /// The typical error in judging a sow of one stone. It grows with the square
    /// root of the number of stones, because counting errors partly cancel out.
    /// </summary>
    public float Miscounting { get; init; }

    /// <summary>The fraction of moves for which the player only considers the immediate result.</summary>
    public float Haste { get; init; }

    /// <summary>The fraction of possible moves that the player overlooks. They play the best of the others.</summary>
    public float Oversight { get; init; }

    /// <summary>The number of moves in a match that the player chooses carefully. After that, they tap any pit that captures or gives an extra move.</summary>
    public int GoodMoves { get; init; } = int.MaxValue;

    /// <summary>Creates the bot that a level's configuration describes.</summary>
    public static SimulatedPlayer Of(AIConfig config, BotProfile profile) => new(profile.Heuristics, config.SearchDepthOverride ?? profile.SearchDepth)
    {
        StandardMoveCullWeight = profile.StandardMoveCullWeight,
        Skill = config.SkillFilter,
        Discouragement = config.KeepPlayingDifficultyDecrease,
        Shuffles = config.MoveFilterConfigs?.Exists(static filter => filter.FilterType == MoveFilterType.Random) == true,
    };
}
