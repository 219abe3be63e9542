using Stagix;

namespace Varnolo.Avatars.Rig;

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

    public override void Embed()
    {
        base.Embed();
        UpdateTraits();
        UpdateBlenderSources();
    }

    /// <summary>Applies the avatar's current colours to the piece.</summary>
    public void UpdateTraits() => Node.Get<TraitDefiner>()?.UpdateTraitsFromProvider();

    /// <summary>Makes the piece take part in the avatar's motions, such as a smile.</summary>
    internal void UpdateBlenderSources()
    {
        foreach (var set in Node.AllBelow<BlenderSet>()) set.UpdateSources();
    }

    /// <summary>Returns the components that this one requires.</summary>
    public List<AvatarComponent> GetDependencies() => Node.Get<IComponentDependencies>()?.Dependencies ?? [];

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Name = Space;
    }
}

/// <summary>Components that the one on the same node requires. They're put on and taken off together with it. At present, no component has any.</summary>
internal interface IComponentDependencies
{
    List<AvatarComponent> Dependencies { get; }

    /// <summary>Puts the dependencies on the avatar.</summary>
    void UnpackDependencies();
}

/// <summary>The parent node for all components of one type.</summary>
public sealed class AvatarComponentSet(AvatarComponentSet.Type type) : RigStagelet
{
    public enum Type { Feature = 0, Accessory = 1 }

    public Type ComponentType { get; } = type;
}
