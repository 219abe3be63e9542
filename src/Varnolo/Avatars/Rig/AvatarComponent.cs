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

    public List<AvatarComponent> GetDependencies() => Node.Get<AvatarComponentDependencies>()?.Dependencies ?? [];

    public void UpdateTraits() => Node.Get<TraitDefiner>()?.UpdateTraitsFromProvider();

    public void UpdatePropagationBlenders()
    {
        foreach (var set in Node.AllBelow<BlenderSet>()) set.UpdatePropagationBlenders();
    }

    /// <inheritdoc cref="AvatarComponentDependencies.PackDependencies"/>
    public void PackDependencies() => Node.Get<AvatarComponentDependencies>()?.PackDependencies();

    /// <inheritdoc cref="AvatarComponentDependencies.UnpackDependencies"/>
    public void UnpackDependencies() => Node.Get<AvatarComponentDependencies>()?.UnpackDependencies();

    public override void Embed()
    {
        base.Embed();
        UpdateTraits();
        UpdatePropagationBlenders();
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
