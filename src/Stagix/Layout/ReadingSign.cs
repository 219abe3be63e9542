namespace Stagix;

/// <summary>A sign that points along the line, such as an arrow: where one reads from the right, it points there.</summary>
public sealed class ReadingSign : Layout
{
    protected override void Look(ref HashCode look) => look.Add(PlayerCulture.IsRightToLeft);

    protected override void Arrange() => Node.Scale = new(PlayerCulture.IsRightToLeft ? -1 : 1, 1);
}
