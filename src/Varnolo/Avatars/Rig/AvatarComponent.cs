using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Other components that a component requires. They're put on the avatar together with it ("unpacked"), and taken off with it ("packed"). At present, no component
/// has any.
/// </summary>
internal interface IComponentDependencies
{
    List<AvatarComponent> Dependencies { get; }
    void PackDependencies();
    void UnpackDependencies();
}

/// <summary>A piece that occupies a space of the avatar, such as "Hats". Each space can hold one piece.</summary>
/// <param name="space">The name of the space, or several names separated by blanks.</param>
public class AvatarComponent(string space) : AvatarPiece
{
    private string[]? _spaces;

    /// <summary>The id used in tables and saves.</summary>
    public string Id { get; init; } = "";

    public AvatarComponentSet.Type Type { get; init; }

    public string Space { get; } = space;

    public IReadOnlyList<string> Spaces => _spaces ??= Space.Split(' ');

    public override bool ShouldRenameOnStagemoldbing => true;

    public bool OccupiesSpace(string space) => Spaces.Contains(space.Trim(), StringComparer.OrdinalIgnoreCase);

    public List<AvatarComponent> GetDependencies() => Node.Get<IComponentDependencies>()?.Dependencies ?? [];

    /// <summary>Applies the avatar's current colours to the piece.</summary>
    public void UpdateTraits() => Node.Get<TraitDefiner>()?.UpdateTraitsFromProvider();

    /// <summary>Makes the piece take part in the avatar's motions, such as a smile.</summary>
    internal void UpdateBlenderSources()
    {
        foreach (var set in Node.AllBelow<BlenderSet>()) set.UpdateSources();
    }

    public void PackDependencies() => Node.Get<IComponentDependencies>()?.PackDependencies();

    public void UnpackDependencies() => Node.Get<IComponentDependencies>()?.UnpackDependencies();

    public override void Embed()
    {
        base.Embed();
        UpdateTraits();
        UpdateBlenderSources();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Name = Space;
    }
}

/// <summary>The parent node for all components of one type.</summary>
public sealed class AvatarComponentSet(AvatarComponentSet.Type type) : RigStagelet
{
    public enum Type { Feature = 0, Accessory = 1 }

    public Type ComponentType { get; } = type;
}
