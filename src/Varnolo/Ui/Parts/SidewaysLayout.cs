using System.Numerics;
using Stagix;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Enlarges and moves its node while the board lies sideways.</summary>
internal abstract class SidewaysLayout : WideLayout
{
    protected sealed override WidePlace FindPlace(Rect wideWindow) =>
        BoardPose.Current is { IsSideways: true } pose ? FindPlace(pose, wideWindow) : WidePlace.OnCanvas;

    protected abstract WidePlace FindPlace(BoardPose pose, Rect window);
}

/// <summary>Enlarges its node with the board.</summary>
/// <param name="scale">The scale of a sideways board, or null for that of a match.</param>
internal sealed class BoardScale(float? scale = null) : SidewaysLayout
{
    protected override WidePlace FindPlace(BoardPose pose, Rect window) => WidePlace.OnCanvas with { Scale = scale ?? pose.Scale };
}

/// <summary>Enlarges its node, which is above the board.</summary>
/// <param name="top">The distance from the top of the canvas that is at the top of a wide window.</param>
/// <param name="isOnBoard">Whether the node also grows with the board.</param>
internal sealed class AboveBoard(float top = 0, bool isOnBoard = false) : SidewaysLayout
{
    /// <summary>The scale at which the header fills the space above a sideways board.</summary>
    public const float Scale = 1.25f;

    /// <summary>The top for tags below the header. In wide windows, they overlap its lower edge.</summary>
    public const float TagTop = 40;

    protected override WidePlace FindPlace(BoardPose pose, Rect window)
    {
        var parentScale = isOnBoard ? pose.Scale : 1;
        var windowTop = new Vector2(0, Canvas.Height / 2);
        return new(From: windowTop - new Vector2(0, top), To: windowTop / parentScale, Scale / parentScale);
    }
}

/// <summary>Enlarges its node, which is beside the board.</summary>
internal sealed class BesideBoard : SidewaysLayout
{
    /// <summary>The scale at which the star bar and what is above and below it fill the height of the window.</summary>
    private const float MaxScale = 1.5f;

    /// <summary>The height that stays where it is. With it, the pause button is beside the header, and the turn clock inside the window.</summary>
    private const float FixedY = 160;

    protected override WidePlace FindPlace(BoardPose pose, Rect window)
    {
        var boardWidth = pose.Scale * BoardPose.SidewaysSlab.Width;
        var sideWidth = Math.Min(2 * BoardPose.SideWidth, (window.Width - boardWidth) / 2);
        return new(
            From: GetMiddle(BoardPose.UprightSlab.Width, BoardPose.SideWidth),
            To: GetMiddle(boardWidth, sideWidth),
            Math.Min(MaxScale, sideWidth / BoardPose.SideWidth));
    }

    /// <summary>Returns the middle of the space to the left or right of a board.</summary>
    private Vector2 GetMiddle(float boardWidth, float sideWidth)
    {
        var isLeft = Node.AnchoredPosition.X < 0;
        var distance = (boardWidth + sideWidth) / 2;
        return new(isLeft ? -distance : distance, FixedY);
    }
}
