using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Marks the pits that the player can sow, and above all those that win another turn or capture. The marks go with his first move.</summary>
internal sealed class MoveHighlightDisplay(Board board)
{
    /// <summary>In a duel, everybody looks for himself.</summary>
    public bool IsDuel { get; set; }

    public void ShowPlayerTurn()
    {
        if (IsDuel) return;
        for (var pit = 0; pit < BoardState.Pits; pit++)
        {
            var steps = board.Flow.Foresee(new(board.Flow.Players[0].Id, pit));
            var slot = board.Show.Skin.GetSlotAgent(pit);
            if (steps.Any(static step => step.Kind == BoardStepKind.FreeTurn)) slot.ShowExtraMoveHint();
            else if (steps.Any(static step => step.Kind == BoardStepKind.Capture)) slot.ShowCaptureHint();
            else if (steps.Count > 0) slot.ShowSowHint();
        }
    }

    /// <summary>Lights up all that can be sown, for whoever taps in vain.</summary>
    public void Invite()
    {
        for (var pit = 0; pit < BoardState.Pits; pit++)
            if (board.Flow.Foresee(new(board.Flow.Players[0].Id, pit)).Count > 0) board.Show.Skin.GetSlotAgent(pit).PlayInvitation();
    }
}
