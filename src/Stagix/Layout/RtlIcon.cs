namespace Stagix;

/// <summary>Mirrors an icon that points in reading direction, such as an arrow, in right-to-left languages.</summary>
public sealed class RtlIcon : Layout
{
    protected override void AddToHash(ref HashCode hash) => hash.Add(PlayerCulture.IsRightToLeft);

    protected override void Arrange() => Node.Scale = new(PlayerCulture.IsRightToLeft ? -1 : 1, 1);
}
