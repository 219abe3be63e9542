using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>
/// Marks the pits that the player can sow, and highlights those that earn an extra turn or a capture. The marks
/// disappear with the player's move.
/// </summary>
internal sealed class MoveHighlightDisplay(Board board)
{
    /// <summary>Whether the game is a duel, in which players get no marks.</summary>
    public bool IsDuel { get; set; }

    public void ShowPlayerTurn()
    {
        if (IsDuel) return;
        for (var pit = 0; pit < BoardState.PitsPerSide; pit++)
        {
            var steps = PreviewSow(pit);
            var slot = board.Animator.Skin.GetSlotAgent(pit);
            if (steps.Any(static step => step.Kind == BoardStepKind.FreeTurn)) slot.ShowExtraMoveHint();
            else if (steps.Any(static step => step.Kind == BoardStepKind.Capture)) slot.ShowCaptureHint();
            else if (steps.Count > 0) slot.ShowSowHint();
        }
    }

    /// <summary>Highlights all pits that can be sown, after a tap that had no effect.</summary>
    public void Invite()
    {
        for (var pit = 0; pit < BoardState.PitsPerSide; pit++)
            if (PreviewSow(pit).Count > 0) board.Animator.Skin.GetSlotAgent(pit).PlayInvitation();
    }

    /// <summary>Returns the steps that sowing one of the player's pits would result in, or none if that isn't possible.</summary>
    private IReadOnlyList<BoardStep> PreviewSow(int pit) => board.Flow.Preview(new BoardMove(board.Flow.LocalPlayer.Id, pit));
}
