using Stagix;
using Varnolo.LegacyBoard.Displays;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>Makes the panel for the player's turn bob while a tutorial waits for their move.</summary>
internal sealed class BobTurnAppendage(Board board, TutorialSet tutorials, TurnDisplay turns) : Stagelet
{
    private const float Interval = 5;

    private float _waited;

    protected override void Update()
    {
        _waited = tutorials.HasActiveTutorial() && board.Flow.IsOwnTurn ? _waited + Stage.Clock.Delta : 0;
        if (_waited < Interval) return;
        _waited = 0;
        turns.OnTurn(isOwn: true);
    }
}
