namespace Stagix;

/// <summary>In right-to-left languages, mirrors the positions of the node's children and the alignment of their labels.</summary>
public class RtlLayout : Layout
{
    protected virtual bool Mirrors => PlayerCulture.IsRightToLeft;

    protected sealed override void AddToHash(ref HashCode hash) => hash.Add(Mirrors);

    protected sealed override void Arrange() => Node.MirrorsChildren = Mirrors;
}
