using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Components that the one on the same node requires, such as a belt for trousers. To unpack them is to put them on the avatar, and to pack them is to take
/// them off again. Those with a template are created and destroyed each time. The others are kept below <see cref="DependencyParent"/>.
/// </summary>
internal sealed class AvatarComponentDependencies : RigStagelet, IComponentDependencies
{
    /// <summary>All dependencies that exist at the moment.</summary>
    public List<AvatarComponent> Dependencies { get; } = [];

    /// <summary>The templates of those that don't exist at the moment.</summary>
    public List<AvatarComponent> StagemoldDependencies { get; init; } = [];

    public Stagenode? DependencyParent { get; private set; }

    public void UnpackDependencies()
    {
        JustUnpackDependencies();
        foreach (var dependency in Dependencies) dependency.Embed();
    }

    /// <summary>Puts the dependencies on the avatar, but doesn't connect them with its other pieces yet.</summary>
    public void JustUnpackDependencies()
    {
        foreach (var template in StagemoldDependencies.ToArray()) Create(template);
        foreach (var dependency in Dependencies) dependency.Node.SetParent(Node.Parent);
    }

    public void PackDependencies()
    {
        var created = Dependencies.FindAll(static dependency => dependency.Template != null);
        foreach (var dependency in created) ListTemplateOf(dependency);
        foreach (var kept in Dependencies)
        {
            kept.Separate();
            kept.Node.SetParent(DependencyParent);
        }
        foreach (var dependency in created)
        {
            dependency.Separate();
            dependency.Node.DestroyNow();
        }
    }

    /// <summary>Whether the dependency isn't part of this avatar, and so can only be a template.</summary>
    public bool IsStagemold(AvatarComponent dependency) => dependency.Node.GetAbove<AvatarControl>() != Node.GetAbove<AvatarControl>();

    protected override void OnCreated()
    {
        if (DependencyParent != null) return;
        DependencyParent = new("Dependencies");
        Node.Add(DependencyParent);
    }

    internal void Create(AvatarComponent template) => List(AvatarPiece.Instantiate(template, DependencyParent, keepWorldPlace: false));

    /// <summary>Lists a created dependency instead of its template.</summary>
    internal void List(AvatarComponent dependency)
    {
        if (dependency.Template is AvatarComponent template) StagemoldDependencies.Remove(template);
        Dependencies.Add(dependency);
    }

    /// <summary>Lists a dependency's template instead of the dependency, which is about to be destroyed.</summary>
    internal void ListTemplateOf(AvatarComponent dependency)
    {
        Dependencies.Remove(dependency);
        if (dependency.Template is AvatarComponent template) StagemoldDependencies.Add(template);
    }
}
