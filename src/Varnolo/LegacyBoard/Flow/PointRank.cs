using Varnolo.Core.Utilities;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>The points for the player's moves, and the stars that they are worth.</summary>
internal sealed class PointRank
{
    /// <summary>The points that praise usually brings in a won level, for good and average players alike.</summary>
    private const int TypicalPraisePoints = 5;

    private ScoringPoints _points;

    public int Total { get; private set; }

    /// <summary>The points needed for each star. Empty in a game without stars.</summary>
    public List<StarThreshold> Thresholds { get; private set; } = [];

    /// <summary>The factors by which tutorials multiply all points.</summary>
    public Affect<float>.Set MultiplierAffect { get; } = new();

    /// <summary>The limit that tutorials set to the total: the points for a certain rank.</summary>
    public Affect<float>.Set MaxRankAffect { get; } = new();

    private float Multiplier => MultiplierAffect.Pass(1);

    /// <summary>The highest total that a tutorial allows, or null if there is no limit.</summary>
    private float? MaxTotal => MaxRankAffect.HasAffects ? MaxRankAffect.Pass(0) : null;

    public Rank Rank => GetRank(Total);

    public Rank GetRank(int amount) => (Rank)StarScoringOperations.GetStarLevel(amount, Thresholds);

    /// <summary>Returns the points needed for a rank, or 0 in a game without stars.</summary>
    public int GetThreshold(Rank rank) => Thresholds.Find(threshold => threshold.StarLevel == (int)rank).PointsRequired;

    /// <param name="startScore">The number of stones in the player's store at the start.</param>
    public void Begin(LevelBasedScoringConfig? scoring, int target, int startScore)
    {
        Total = 0;
        MultiplierAffect.Clear();
        MaxRankAffect.Clear();
        _points = scoring?.ScoringPoints ?? default;

        // The thresholds were made for the newer board, where collected stones earn points. Here praise does instead.
        var pointsForStones = _points.StoneCollectedPoints * Math.Max(0, target - startScore);
        Thresholds = (scoring?.StarThresholds ?? []).ConvertAll(threshold => threshold with
        {
            PointsRequired = Math.Max(0, threshold.PointsRequired - pointsForStones + TypicalPraisePoints),
        });
    }

    public void Count(IEnumerable<BoardStep> steps) => Add(steps.Sum(step => step.Kind switch
    {
        BoardStepKind.Capture => _points.CapturePoints,
        BoardStepKind.FreeTurn => _points.ExtraTurnPoints,
        BoardStepKind.Powerup => _points.BoosterUsagePoints,
        _ => 0,
    }));

    /// <summary>Adds points. Testers may also pass negative numbers.</summary>
    public void Add(int points)
    {
        var total = Total + points * Multiplier;
        if (MaxTotal is { } maxTotal) total = Math.Min(total, maxTotal);
        Total = (int)Math.Max(0, total);
    }

    public void CountVictory(int playerScore, int opponentScore, int target) =>
        Add(_points.VictoryPoints
            + Math.Max(0, playerScore - opponentScore) * _points.FinalDiffPoints
            + Math.Max(0, playerScore - target) * _points.ScoreAboveTargetPoints);
}
