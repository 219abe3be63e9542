namespace Stagix;

/// <summary>What is read as a line: where one reads from the right, the node's children and what they say stand the other way round.</summary>
public sealed class ReadingLine : Layout
{
    protected override void Look(ref HashCode look) => look.Add(PlayerCulture.IsRightToLeft);

    protected override void Arrange() => Node.IsReadFromRight = PlayerCulture.IsRightToLeft;
}
