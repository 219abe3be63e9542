using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// What the player's moves are worth, and the stars behind it. Stones that come home count for nothing here, so each
/// threshold lies lower by those that the target asks for.
/// </summary>
internal sealed class PointRank
{
    private ScoringPoints _points;

    public int Total { get; private set; }

    /// <summary>Empty in a game without stars.</summary>
    public List<StarThreshold> Thresholds { get; private set; } = [];

    public Rank Rank => (Rank)StarScoringOperations.GetStarLevel(Total, Thresholds);

    /// <param name="store">The stones that lie in the player's store at the start.</param>
    public void Begin(LevelBasedScoringConfig? level, int target, int store)
    {
        Total = 0;
        _points = level?.ScoringPoints ?? default;
        var collected = _points.StoneCollectedPoints * Math.Max(0, target - store);
        Thresholds = level == null ? [] : level.StarThresholds.ConvertAll(threshold => threshold with { PointsRequired = Math.Max(0, threshold.PointsRequired - collected) });
    }

    public void Count(IEnumerable<BoardStep> steps) => Total += steps.Sum(step => step.Kind switch
    {
        BoardStepKind.Capture => _points.CapturePoints,
        BoardStepKind.FreeTurn => _points.ExtraTurnPoints,
        BoardStepKind.Powerup => _points.BoosterUsagePoints,
        _ => 0,
    });

    /// <summary>For testers: some more or less, as if they had been played for.</summary>
    public void Add(int points) => Total = Math.Max(0, Total + points);

    public void CountVictory(int own, int others, int target) =>
        Total += _points.VictoryPoints + (own - others) * _points.FinalDiffPoints + Math.Max(0, own - target) * _points.ScoreAboveTargetPoints;
}
