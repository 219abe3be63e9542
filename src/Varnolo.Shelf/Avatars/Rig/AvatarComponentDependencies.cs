using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Other components that a component requires. To "unpack" them is to put them on the avatar, and to "pack" them is to take them off again. Those with a
/// template (a "stagemold") are created and destroyed each time. The others are kept below <see cref="DependencyParent"/> while they aren't on the avatar.
/// </summary>
internal sealed class AvatarComponentDependencies : RigStagelet, IComponentDependencies
{
    public List<AvatarComponent> Dependencies { get; } = [];

    /// <summary>The templates of dependencies that don't exist at the moment.</summary>
    public List<AvatarComponent> StagemoldDependencies { get; init; } = [];

    /// <summary>The parent node of dependencies that exist but aren't on the avatar.</summary>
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
        var created = Dependencies.FindAll(static dependency => dependency.Template != null);
        foreach (var dependency in created) SetAsStagemoldDependency(dependency);
        // Only the dependencies to keep are left in the list.
        foreach (var dependency in Dependencies)
        {
            dependency.Separate();
            PackDependency(dependency);
        }
        foreach (var dependency in created)
        {
            dependency.Separate();
            PackStagemoldDependency(dependency);
        }
    }

    // For dependencies with a template:

    /// <summary>Creates a dependency from its template, and lists it instead of the template.</summary>
    public void UnpackStagemoldDependency(AvatarComponent template) =>
        SetAsDependency(AvatarPiece.Instantiate(template, DependencyParent, keepWorldPlace: false));

    /// <summary>Lists the created component instead of its template.</summary>
    public void SetAsDependency(AvatarComponent dependency)
    {
        if (dependency.Template is AvatarComponent template) StagemoldDependencies.Remove(template);
        Dependencies.Add(dependency);
    }

    /// <summary>Lists the template again instead of the component, which must then be destroyed.</summary>
    public void SetAsStagemoldDependency(AvatarComponent dependency)
    {
        Dependencies.Remove(dependency);
        if (dependency.Template is AvatarComponent template) StagemoldDependencies.Add(template);
    }

    /// <summary>Destroys a dependency that can be created again from its template.</summary>
    public void PackStagemoldDependency(AvatarComponent dependency) => dependency.Node.DestroyNow();

    // For dependencies that exist:

    /// <summary>Puts the dependency on the avatar, next to the component that requires it.</summary>
    public void UnpackDependency(AvatarComponent dependency) => dependency.Node.SetParent(Node.Parent);

    /// <summary>Takes the dependency off the avatar, but keeps it.</summary>
    public void PackDependency(AvatarComponent dependency) => dependency.Node.SetParent(DependencyParent);

    /// <summary>Whether the dependency isn't part of the same avatar, and so is only a template.</summary>
    public bool IsStagemold(AvatarComponent dependency) => dependency.Node.GetAbove<AvatarControl>() != Node.GetAbove<AvatarControl>();

    protected override void OnCreated()
    {
        if (DependencyParent != null) return;
        DependencyParent = new("Dependencies");
        Node.Add(DependencyParent);
    }
}
