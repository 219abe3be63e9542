namespace Varnolo.Avatars.Rig;

/// <summary>Changes the drawing order of its node while an avatar moves.</summary>
internal sealed class SortingInfluencer : Influencer
{
    protected override void OnChange() => RenderIndex.SetOrder(Node, (int)Value);
}
