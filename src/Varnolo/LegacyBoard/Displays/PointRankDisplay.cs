using System.Numerics;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Match.Stars;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Shows the player's points in the current level in the star bar.</summary>
internal sealed partial class PointRankDisplay : StageletServiceReceiver
{
    private readonly Board _board;
    private readonly StarProgressionController _bar = new() { IsShown = static () => true };
    private readonly Stagenode _barNode;

    /// <summary>Whether the bar has the thresholds for the stars. They're only known when the first round begins.</summary>
    private bool _hasThresholds;

    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public PointRankDisplay(Board board)
    {
        _board = board;
        _barNode = _bar.Build();
        _barNode.Active = false;
        board.OnGameStarted += Begin;
        // Points are counted immediately, but the bar must not reveal the result of a sow that's still being shown.
        board.Animator.OnRoundBegan += _ => UpdateDisplay();
        board.Animator.OnRoundEnded += (_, _) => UpdateDisplay();
        board.Animator.OnStep += (step, _) =>
        {
            if (step.Kind != BoardStepKind.Sow) UpdateDisplay();
        };
    }

    /// <summary>The position that points fly to, in canvas pixels.</summary>
    public Vector2 Position => _barNode.AnchoredPosition;

    public bool IsShowing => _barNode.Active;

    public Stagenode Build() => new("Points") { this, _barNode };

    protected override void Update()
    {
        if (!_barNode.Active) return;
        // Praise earns points while the next player is already thinking, so the bar must be updated without a step on the board.
        if (_board.Flow.IsTurn && _board.Flow.Points.Total != _bar.Points) UpdateDisplay();
        _bar.Advance();
    }

    private void Begin(GameParameters parameters)
    {
        _hasThresholds = false;
        _barNode.Active = parameters.Type == GameType.Saga && parameters.Level >= Features.GetFeatureNumber("rankingUnlock");
        // Until the first round begins, the bar is empty and has no stars.
        _bar.BeginLevel(level: null);
    }

    private void UpdateDisplay()
    {
        var flow = _board.Flow;
        if (!_barNode.Active || flow.Terms is not { } terms) return;
        if (!_hasThresholds)
        {
            // Restart the empty bar, now with the stars.
            _hasThresholds = true;
            _bar.BeginLevel(terms.Stars == null ? null : terms.Stars with { StarThresholds = flow.Points.Thresholds });
        }
        _bar.FillTo(flow.Points.Total);
    }
}
