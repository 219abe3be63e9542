using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Match.Stars;

/// <summary>Fills the star bar with the points for the player's moves in a level. In other matches, the bar stays empty.</summary>
public sealed class StarProgressionController : Stagelet, IMoveListener
{
    /// <summary>The number of stars on the bar's first layer.</summary>
    private const int FirstLayerStars = 3;

    private const float Width = 104, Height = 720;

    /// <summary>How close the animated bar must be to a threshold to count as having reached it.</summary>
    private const float Tolerance = .01f;

    /// <summary>The layers of the bar, from bottom to top: one for the first three stars together, and one for each later threshold.</summary>
    private readonly StarSliderController[] _sliders =
    [
        new(minThresholdIndex: -1, maxThresholdIndex: 2, ColorScheme.Sun),
        new(minThresholdIndex: 2, maxThresholdIndex: 3, ColorScheme.Lilac),
        new(minThresholdIndex: 3, maxThresholdIndex: 4, ColorScheme.Opponent),
    ];
    private readonly StarAnimationController _stars = new();
    private IBoardGameService? _boardGameService;
    private IStarScoringConfigProvider _starScoring = null!;
    private LevelBasedScoringConfig? _level;

    /// <summary>The points for the player's moves so far.</summary>
    public int Points { get; private set; }

    /// <summary>The time until which the end of a round must wait.</summary>
    internal double EarliestRoundEnd { get; set; }

    /// <summary>Returns whether the bar is visible. If it isn't, the match doesn't wait for it.</summary>
    public required Func<bool> IsShown { get; init; }

    /// <summary>The fraction of a layer that fills per second.</summary>
    public float AnimationSpeed { get; set => field = Math.Max(.1f, value); } = .8f;

    /// <summary>How many seconds to delay the end of a round after the points have changed, so that the player has time to see them.</summary>
    public float CompletionDelayDuration { get; set => field = Math.Max(.1f, value); } = .5f;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => _level != null && IsShown() && (Array.Exists(_sliders, static slider => slider.IsAnimating) || Stage.Clock.Time < EarliestRoundEnd);

    /// <summary>Builds the bar beside the board. It also fills while it is hidden.</summary>
    public Stagenode Build()
    {
        var groove = new Stagenode("Groove", Rect.Around(0, -8, 48, Height - 96)) { new Picture(SlabArt.Groove) };
        foreach (var slider in _sliders) groove.Add(new Stagenode("Layer", Rect.Around(0, 0, groove.Size.X, groove.Size.Y)) { slider });
        groove.Add(new Stagenode("Stars", Rect.Around(0, 0, groove.Size.X, groove.Size.Y)) { _stars });
        return new("Star bar", Grid.Box(Canvas.Width - Grid.Margin - Width, 532, Width, Height))
        {
            this, new BesideBoard(), new Picture(SlabArt.Slab(ColorScheme.Frame, 48, 12)), groove,
        };
    }

    /// <summary>Subscribes to the moves of all matches.</summary>
    public void Init(IBoardGameService boardGameService, IStarScoringConfigProvider starScoring)
    {
        _boardGameService = boardGameService;
        _starScoring = starScoring;
        boardGameService.RegisterMoveListener(this);
    }

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData { MatchParameters.Metadata: PvEMatchMetadata { SagaLevel: > 0 and var level } }:
                BeginLevel(_starScoring.GetConfigForLevel(level));
                break;
            case StartMatchMoveData:
                BeginLevel(null);
                break;
            case SowMoveData or CaptureMoveData or VictoryCheatMoveData or BoostMoveData or ExtraMoveData:
                CountPoints();
                break;
            case VictoryMoveData:
                CountPoints();
                DelayRoundEnd();
                break;
            case EndRoundMoveData or EndMatchMoveData:
                var previousPoints = Points;
                CountPoints();
                if (Points != previousPoints) DelayRoundEnd();
                break;
        }
    }

    /// <summary>Fills the bar with the points for all moves so far.</summary>
    internal void CountPoints()
    {
        if (_level == null || _boardGameService?.VarnoloCoreService?.LastGameMatchData is not { } match) return;
        FillTo(StarScoringOperations.GetStarPoints(_level.ScoringPoints, match, match.MatchParameters.PlayerId));
    }

    /// <summary>Fills the layers one at a time, up to the given points.</summary>
    internal void FillTo(int points)
    {
        Points = points;
        foreach (var slider in _sliders) slider.SetTargetPoints(points);
    }

    /// <summary>Advances the animation by one frame.</summary>
    internal void Advance()
    {
        if (Array.Find(_sliders, static slider => slider.IsAnimating) is not { } current) return;
        current.UpdateAnimation(AnimationSpeed * Stage.Clock.Delta);
        ShowStars();
    }

    /// <summary>Skips to the end of all animations.</summary>
    public void CompleteAllAnimations()
    {
        foreach (var slider in _sliders) slider.CompleteAnimation();
        ShowStars();
    }

    /// <param name="level">The level's star thresholds, or null for a match without stars.</param>
    internal void BeginLevel(LevelBasedScoringConfig? level)
    {
        if (level != null && !StarAnimationController.AreValid(level.StarThresholds)) level = null;
        _level = level;
        Points = 0;
        EarliestRoundEnd = 0;
        _sliders[0].GetHeight = level == null ? null : share => StarAnimationController.GetHeight(level.StarThresholds, share);
        foreach (var slider in _sliders) slider.Configure(level?.StarThresholds ?? []);
        if (level == null) _stars.ResetAllStars();
        else _stars.Configure(level.StarThresholds);
    }

    protected override void OnDestroy() => _boardGameService?.UnregisterMoveListener(this);

    private void DelayRoundEnd() => EarliestRoundEnd = Stage.Clock.Time + CompletionDelayDuration;

    private void ShowStars() => _stars.UpdateStars(Points, HasBarReached);

    /// <summary>Whether the animated bar has reached a star.</summary>
    /// <param name="index">The star's index, from 0.</param>
    private bool HasBarReached(int index) => index < FirstLayerStars ? HasFirstLayerReached(index) : HasFilledLayerOf(index);

    private bool HasFirstLayerReached(int index)
    {
        var thresholds = _level!.StarThresholds;
        var pointsOfFullLayer = thresholds[FirstLayerStars - 1].PointsRequired;
        var shownPoints = _sliders[0].CurrentProgress * pointsOfFullLayer;
        return shownPoints >= thresholds[index].PointsRequired - Tolerance;
    }

    /// <summary>Whether the layer of a later star is full. Each of them has a layer of its own, above the first one.</summary>
    private bool HasFilledLayerOf(int index)
    {
        var layer = 1 + (index - FirstLayerStars);
        return _sliders[layer].CurrentProgress > 1 - Tolerance;
    }
}
