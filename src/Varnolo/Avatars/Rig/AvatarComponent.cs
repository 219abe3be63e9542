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

    public bool OccupiesSpace(string space)
    {
        space = space.Trim();
        return Space.Trim().Contains(' ')
            ? Spaces.Any(name => name.Trim().Equals(space, StringComparison.OrdinalIgnoreCase))
            : Space.Trim().Equals(space, StringComparison.OrdinalIgnoreCase);
    }

    public List<AvatarComponent> GetDependencies() => Node.Get<AvatarComponentDependencies>()?.Dependencies ?? [];

    public void UpdateTraits() => Node.Get<TraitDefiner>()?.UpdateTraitsFromProvider();

    public void UpdatePropagationBlenders()
    {
        foreach (var set in Node.AllBelow<BlenderSet>()) set.UpdatePropagationBlenders();
    }

    public void PackDependencies() => Node.Get<AvatarComponentDependencies>()?.PackDependencies();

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

/// <summary>Other components that a component requires. They're added and removed together with it.</summary>
internal sealed class AvatarComponentDependencies : RigStagelet
{
    public List<AvatarComponent> Dependencies { get; } = [];

    /// <summary>The templates of dependencies that haven't been created yet.</summary>
    public List<AvatarComponent> StagemoldDependencies { get; init; } = [];

    /// <summary>The parent node of dependencies that are currently not in use.</summary>
    public Stagenode? DependencyParent { get; private set; }

    /// <summary>Puts all dependencies on the avatar and connects them to its other pieces.</summary>
    public void UnpackDependencies()
    {
        JustUnpackDependencies();
        foreach (var dependency in Dependencies) dependency.Embed();
    }

    /// <summary>Like <see cref="UnpackDependencies"/>, but without connecting them.</summary>
    public void JustUnpackDependencies()
    {
        foreach (var template in StagemoldDependencies.ToArray()) UnpackStagemoldDependency(template);
        foreach (var dependency in Dependencies) UnpackDependency(dependency);
    }

    /// <summary>Takes all dependencies off the avatar. Those created from a template are destroyed, and the others are kept for later.</summary>
    public void PackDependencies()
    {
        List<AvatarComponent> instantiated = [];
        foreach (var dependency in Dependencies.ToArray())
        {
            if (dependency.Stagemold != null)
            {
                SetAsStagemoldDependency(dependency);
                instantiated.Add(dependency);
                continue;
            }
            dependency.Separate();
            PackDependency(dependency);
        }
        foreach (var dependency in instantiated)
        {
            dependency.Separate();
            PackStagemoldDependency(dependency);
        }
    }

    public void UnpackStagemoldDependency(AvatarComponent template) =>
        SetAsDependency(AvatarPiece.Instantiate(template, DependencyParent, keepWorldPlace: false));

    /// <summary>Lists a component that has been created from its template.</summary>
    public void SetAsDependency(AvatarComponent dependency)
    {
        if (dependency.Stagemold is AvatarComponent template) StagemoldDependencies.Remove(template);
        Dependencies.Add(dependency);
    }

    /// <summary>Moves the dependency next to the component that requires it.</summary>
    public void UnpackDependency(AvatarComponent dependency) => dependency.Node.SetParent(Node.Parent);

    /// <summary>Lists only the component's template again. The component itself must then be destroyed.</summary>
    public void SetAsStagemoldDependency(AvatarComponent dependency)
    {
        Dependencies.Remove(dependency);
        if (dependency.Stagemold is AvatarComponent template) StagemoldDependencies.Add(template);
    }

    public void PackDependency(AvatarComponent dependency) => dependency.Node.SetParent(DependencyParent);

    public void PackStagemoldDependency(AvatarComponent dependency) => dependency.Node.DestroyNow();

    /// <summary>Whether the dependency isn't part of the same avatar, and so is only a template.</summary>
    public bool IsStagemold(AvatarComponent dependency) => dependency.Node.GetAbove<AvatarControl>() != Node.GetAbove<AvatarControl>();

    protected override void OnCreated()
    {
        if (DependencyParent != null) return;
        DependencyParent = new("Dependencies");
        Node.Add(DependencyParent);
    }
}
