namespace Stagix;

/// <summary>In right-to-left languages, mirrors the positions of the node's children and the alignment of their labels.</summary>
public sealed class RtlLayout : Layout
{
    protected override void AddToHash(ref HashCode hash) => hash.Add(PlayerCulture.IsRightToLeft);

    protected override void Arrange() => Node.MirrorsChildren = PlayerCulture.IsRightToLeft;
}
