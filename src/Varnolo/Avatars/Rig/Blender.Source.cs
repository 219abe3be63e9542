using Stagix;

namespace Varnolo.Avatars.Rig;

// Clips only animate the avatar's own blenders, one for each motion. Every piece has its own blenders for the motions that it takes part in, and these copy the
// ratio of the avatar's. They find their source by its name: "Propagate Smile" copies "Smile".
public sealed partial class Blender
{
    private string _appliedName = "";

    /// <summary>The beginning of the name of a blender that copies another one's ratio.</summary>
    public string PropagationKeyword { get; init; } = "Propagate ";

    /// <summary>The blender whose ratio this one copies, if any.</summary>
    internal Blender? Source { get; private set; }

    /// <summary>Whether this blender sets the ratio of its source instead of copying it. Only avatar editors use this.</summary>
    internal bool SetsSource { get; set; }

    /// <summary>Whether the blender's name says that it copies another one's ratio.</summary>
    internal bool CopiesOther => Name.StartsWith(PropagationKeyword, StringComparison.OrdinalIgnoreCase);

    private bool HasSourceMoved => Source != null && !SetsSource && Source.Ratio != Ratio;

    /// <summary>Gives this blender and its source the same ratio.</summary>
    internal void CopyRatio()
    {
        if (Source == null) return;
        if (SetsSource) Source.Ratio = Ratio;
        else Ratio = Source.Ratio;
    }

    /// <summary>If the blender has been renamed, finds its new source and renames its node.</summary>
    internal void ApplyNewName()
    {
        if (Name == _appliedName) return;
        UpdateSource();
        _appliedName = Name;
        Node.Name = Name;
    }

    /// <summary>Finds the source again, for example after a piece has been replaced.</summary>
    internal void UpdateSource() => Source = FindSource();

    /// <summary>Searches the avatar for the blender that the name refers to.</summary>
    internal Blender? FindSource() => CopiesOther ? FindAvatarNode()?.AllBelow<Blender>().FirstOrDefault(RefersTo) : null;

    internal bool RefersTo(Blender other)
    {
        var sourceName = Name.Replace(PropagationKeyword, "", StringComparison.OrdinalIgnoreCase);
        return sourceName.Equals(other.Name, StringComparison.InvariantCultureIgnoreCase);
    }

    /// <summary>Returns the avatar's node, or the top of the tree if there is no avatar.</summary>
    internal Stagenode? FindAvatarNode()
    {
        var ancestor = Node.Parent;
        while (ancestor is { Parent: { } parent } && ancestor.Get<AvatarControl>() == null) ancestor = parent;
        return ancestor;
    }

    protected override void OnCreated() => UpdateSource();
}
