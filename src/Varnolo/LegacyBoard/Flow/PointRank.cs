using Varnolo.Core.Utilities;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// The points and stars for the player's moves. Collected stones earn no points here, so each threshold is lowered by what the target's
/// stones would be worth. Praise only earns points here, so each threshold is raised by what it usually brings.
/// </summary>
internal sealed class PointRank
{
    /// <summary>The points that praise usually brings in a won level, for good and average players alike.</summary>
    private const int UsualPraise = 5;

    private ScoringPoints _points;

    public int Total { get; private set; }

    /// <summary>Empty in a game without stars.</summary>
    public List<StarThreshold> Thresholds { get; private set; } = [];

    /// <summary>Lets tutorials multiply the points, or limit the total.</summary>
    public Affect<float>.Set MultiplierAffect { get; } = new();
    public Affect<float>.Set MaxRankAffect { get; } = new();

    public Rank Rank => GetRank(Total);

    public Rank GetRank(int amount) => (Rank)StarScoringOperations.GetStarLevel(amount, Thresholds);

    /// <summary>Returns the points needed for a rank, or 0 in a game without stars.</summary>
    public int GetThreshold(Rank rank) => Thresholds.Find(threshold => threshold.StarLevel == (int)rank).PointsRequired;

    /// <param name="store">The number of stones in the player's store at the start.</param>
    public void Begin(LevelBasedScoringConfig? level, int target, int store)
    {
        Total = 0;
        MultiplierAffect.Clear();
        MaxRankAffect.Clear();
        _points = level?.ScoringPoints ?? default;
        var collected = _points.StoneCollectedPoints * Math.Max(0, target - store);
        Thresholds = level == null
            ? []
            : level.StarThresholds.ConvertAll(threshold => threshold with { PointsRequired = Math.Max(0, threshold.PointsRequired - collected + UsualPraise) });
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
        var total = Total + points * MultiplierAffect.Pass(1);
        Total = (int)Math.Max(0, MaxRankAffect.HasAffects ? Math.Min(total, MaxRankAffect.Pass(0)) : total);
    }

    public void CountVictory(int own, int others, int target) =>
        Add(_points.VictoryPoints + Math.Max(0, own - others) * _points.FinalDiffPoints + Math.Max(0, own - target) * _points.ScoreAboveTargetPoints);
}
