namespace Varnolo.Avatars.Rig;

/// <summary>Moves what it stands on to another order while an avatar moves.</summary>
internal sealed class SortingInfluencer : Influencer
{
    protected override void OnChange() => RenderIndex.SetOrder(Node, (int)Value);
}
