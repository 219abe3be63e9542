namespace Stagix;

/// <summary>Mirrors an icon in right-to-left languages. For icons that point in the reading direction, such as arrows.</summary>
public sealed class RtlIcon : Layout
{
    protected override void AddToHash(ref HashCode hash) => hash.Add(PlayerCulture.IsRightToLeft);

    protected override void Arrange() => Node.Scale = new(PlayerCulture.IsRightToLeft ? -1 : 1, 1);
}
