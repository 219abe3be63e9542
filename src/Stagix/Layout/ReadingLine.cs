namespace Stagix;

/// <summary>What is read as a line: where one reads from the right, its parts stand the other way round.</summary>
/// <param name="turn">Does it in place of moving the node's children and what they say to the other side.</param>
public sealed class ReadingLine(Action? turn = null) : Layout
{
    private bool _isTurned;

    protected override void Look(ref HashCode look) => look.Add(PlayerCulture.IsRightToLeft);

    protected override void Arrange()
    {
        if (_isTurned == PlayerCulture.IsRightToLeft) return;
        _isTurned = PlayerCulture.IsRightToLeft;
        if (turn != null) turn();
        else
            foreach (var part in Node.Children) Mirror(part);
    }

    private static void Mirror(Stagenode part)
    {
        (part.AnchorMin, part.AnchorMax) = (part.AnchorMin with { X = 1 - part.AnchorMax.X }, part.AnchorMax with { X = 1 - part.AnchorMin.X });
        part.AnchoredPosition = part.AnchoredPosition with { X = -part.AnchoredPosition.X };
        foreach (var label in part.Stagelets.OfType<Label>()) label.Align = label.Align.Mirrored();
    }
}
