using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.Boards;

public enum BoardView { Hide, Show }

/// <summary>Shows the board. While hidden, the board ignores taps but keeps animating moves, because the match waits for it.</summary>
internal sealed class ShowBoardView : View, IView<BoardView>
{
    /// <param name="curtain">Covers the board and its banners.</param>
    public ShowBoardView(Curtain curtain) => Curtain = curtain;

    public BoardView ViewType => BoardView.Show;

    public required Group Board { get; init; }

    protected override void EnableView()
    {
        // Hides the board until it has been painted.
        Curtain!.Lower();
        Board.Alpha = 1;
        Board.CatchesInput = true;
    }

    protected override void DisableView()
    {
        Board.Alpha = 0;
        Board.CatchesInput = false;
    }
}

internal sealed class HideBoardView : View, IView<BoardView>
{
    public BoardView ViewType => BoardView.Hide;
}
