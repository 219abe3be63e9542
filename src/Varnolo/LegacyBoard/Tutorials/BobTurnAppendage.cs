using Stagix;
using Varnolo.LegacyBoard.Displays;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>Makes the panel for the player's turn bob while a tutorial waits for their move.</summary>
internal sealed class BobTurnAppendage(Board board, TutorialSet tutorials, TurnDisplay turns) : Stagelet
{
    private const float Interval = 5;

    private float _waitedSeconds;

    protected override void Update()
    {
        _waitedSeconds = tutorials.HasActiveTutorial() && board.Flow.IsOwnTurn ? _waitedSeconds + Stage.Clock.Delta : 0;
        if (_waitedSeconds < Interval) return;
        _waitedSeconds = 0;
        turns.OnTurn(isPlayersTurn: true);
    }
}
