/*
 * Fades the pictures between turn colours. The Set methods only store a target; Update moves the
 * current colour towards it and Tint copies the result to the pictures.
 */
using Stagix;
using Varnolo.Art;

namespace Varnolo.Board;

/// <summary>Colours parts of the board by whose turn it is.</summary>
public sealed class TurnImageTinter(params Picture[] imagesToTint) : Stagelet
{
    private const float FadeSpeed = 2;
    private const float Unseen = 1 / 512f;

    private Color _currentColor = Color.Clear, _targetColor = Color.Clear;

    public Color PlayerColor { get; init; } = Palette.Player;
    public Color OpponentColor { get; init; } = Palette.Opponent;

    public void SetPlayerTurn() => _targetColor = PlayerColor;
    public void SetOpponentTurn() => _targetColor = OpponentColor;
    public void SetMatchStart() => _targetColor = Color.Clear;

    protected override void Awake() => Tint();

    protected override void Update()
    {
        if (_currentColor == _targetColor) return;
        // Covers a share of the remaining distance, so the fade slows down near its end: a delta
        // of 0.02 covers 4% of what is left.
        _currentColor = Color.Lerp(_currentColor, _targetColor, FadeSpeed * Stage.Clock.Delta);
        // Interpolation alone may only creep closer. Snapping makes both colours equal, so the
        // check above can stop the work.
        if (IsNear(_currentColor, _targetColor)) _currentColor = _targetColor;
        Tint();
    }

    private void Tint()
    {
        foreach (var image in imagesToTint) image.Color = _currentColor;
    }

    private static bool IsNear(Color a, Color b) =>
        Math.Abs(a.R - b.R) < Unseen && Math.Abs(a.G - b.G) < Unseen && Math.Abs(a.B - b.B) < Unseen && Math.Abs(a.A - b.A) < Unseen;
}
