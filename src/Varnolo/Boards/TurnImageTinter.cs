using System.Numerics;
using Stagix;

namespace Varnolo.Boards;

/// <summary>Lights up the board in the colour of the player whose turn it is.</summary>
/// <param name="playerImage">The light for the local player.</param>
public sealed class TurnImageTinter(Picture playerImage, Picture opponentImage) : Stagelet
{
    private const float FadeSpeed = 2;
    private const float InvisibleDifference = 1 / 128f;

    // The brightness of both lights: X for the player, Y for the opponent.
    private Vector2 _current, _target;

    public void SetPlayerTurn() => _target = new(1, 0);
    public void SetOpponentTurn() => _target = new(0, 1);

    protected override void Awake() => Show();

    protected override void Update()
    {
        if (_current == _target) return;
        _current = Vector2.Lerp(_current, _target, Math.Min(1, FadeSpeed * Stage.Clock.Delta));
        if (Vector2.DistanceSquared(_current, _target) < InvisibleDifference * InvisibleDifference) _current = _target;
        Show();
    }

    private void Show()
    {
        playerImage.Color = playerImage.Color with { A = _current.X };
        opponentImage.Color = opponentImage.Color with { A = _current.Y };
    }
}
