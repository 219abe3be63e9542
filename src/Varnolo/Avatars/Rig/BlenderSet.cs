using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>An ordered list of blenders. Several can move the same node, so each pass combines them again from the rest pose.</summary>
public sealed class BlenderSet : RigStagelet
{
    private readonly HashSet<Stagenode> _originsOverriden = [];

    public List<Blender> Blenders { get; } = [];

    /// <summary>Whether to check the blenders for changes every frame.</summary>
    public new bool Update { get; set; } = true;

    /// <summary>How many more passes to make even if nothing has changed.</summary>
    public int UpdateSteps { get; set; }

    public Blender[] GetBlenders() => [.. Node.AllBelow<Blender>()];

    public void UpdateBlenders()
    {
        Blenders.Clear();
        Blenders.AddRange(GetBlenders());
    }

    public void UpdateBlenderSet()
    {
        _originsOverriden.Clear();
        for (var i = 0; i < Blenders.Count; i++) Blenders[i].UpdateBlender();
    }

    public void UpdateBlenderSetWithDisplay()
    {
        _originsOverriden.Clear();
        foreach (var blender in GetBlenders()) blender.DisplayBlendTransforms();
    }

    /// <summary>Whether another blend has already moved the node in this pass.</summary>
    public bool IsOverriden(Blend blend) => _originsOverriden.Contains(blend.Affected);

    public void Override(Blend blend) => _originsOverriden.Add(blend.Affected);

    public void UpdatePropagationBlenders()
    {
        foreach (var blender in GetBlenders()) blender.UpdatePropagationBlender();
    }

    public Blender[] GetDisplayBlenders() =>
        [.. GetBlenders().Where(static blender => !blender.Name.StartsWith("propagate ", StringComparison.OrdinalIgnoreCase))];

    public void DisableBlenders()
    {
        foreach (var blender in GetBlenders())
        {
            blender.DisplayBlended = false;
            blender.DisplayDefaultTransforms();
        }
    }

    public void EnableBlenders()
    {
        foreach (var blender in GetBlenders()) blender.DisplayBlended = true;
        UpdateBlenderSetWithDisplay();
    }

    public void AddBlender()
    {
        var node = new Stagenode();
        Node.Add(node);
        node.Name = $"Blender {Node.Children.Count}";
        node.Add(new Blender { Name = node.Name });
        CreateAll(node);
        UpdateBlenders();
    }

    /// <summary>Updates the blenders if necessary, and returns whether it did. Called once per frame.</summary>
    internal bool UpdateIfNeeded()
    {
        var isRequested = UpdateSteps > 0;
        if (isRequested) UpdateSteps--;
        var hasMoved = Update && Blenders.Exists(static blender => blender.HasMoved);
        if (!isRequested && !hasMoved) return false;
        UpdateBlenderSet();
        return true;
    }

    protected override void OnCreated() => UpdateBlenders();
}

/// <summary>Connects the blenders below its node with their set.</summary>
public sealed class BlendManager : RigStagelet
{
    public BlenderSet? BlendSet { get; private set; }

    public void UpdateBlenders()
    {
        BlendSet = Node.GetBelow<BlenderSet>();
        foreach (var blender in BlendSet?.GetBlenders() ?? []) blender.BlendManager ??= this;
    }

    public bool HasBlenders() => BlendSet?.GetBlenders().Any(static blender => !blender.IsPropagated()) == true;

    protected override void OnCreated() => UpdateBlenders();
}

/// <summary>The root of all nodes that blends move.</summary>
internal sealed class BlendBones : RigStagelet
{
    private readonly HashSet<Stagenode> _hidden = [];

    public bool HideBonesOnKeyframing { get; set; } = true;

    /// <summary>The bones that editors don't show.</summary>
    public IReadOnlySet<Stagenode> HiddenBones => _hidden;

    public void HideBones()
    {
        if (HideBonesOnKeyframing) _hidden.UnionWith(Node.SelfAndBelow().Where(node => node != Node));
    }

    public void ShowBones() => _hidden.ExceptWith(Node.SelfAndBelow());
}

/// <summary>Marks a blender whose clip must be interpolated instead of jumping from key to key.</summary>
internal sealed class KeepSmoothOverStep : RigStagelet;

/// <summary>Records the poses of a whole node tree, to detect changes and restore it later.</summary>
internal sealed class BlendEndRecorder : Stageasset
{
    public float LocationError { get; set; } = .001f;

    /// <summary>The smallest rotation that counts as a change, in degrees.</summary>
    public float RotationError { get; set; } = .01f;
    public float ScaleError { get; set; } = .00001f;

    public Dictionary<Stagenode, BlendEnd> RecordedStagenodes { get; } = [];

    /// <summary>Implemented by components whose node must not be recorded.</summary>
    public interface AntiRecorder
    {
        bool DoNotRecord();
    }

    public void Record(Stagenode parent, bool excludeItself = true)
    {
        Clear();
        foreach (var node in parent.SelfAndBelow())
        {
            if (excludeItself && node == parent) continue;
            if (node.GetAll<AntiRecorder>().Any(static component => component.DoNotRecord())) continue;
            RecordedStagenodes[node] = new(node);
        }
    }

    public void Clear() => RecordedStagenodes.Clear();

    public BlendEnd GetSavedBlend(Stagenode node) => RecordedStagenodes[node];

    public void Restore()
    {
        foreach (var (node, pose) in RecordedStagenodes) pose.Apply(node);
    }

    public bool ReadStagenodeChanges(Stagenode node, out BlendEnd difference)
    {
        difference = BlendEnd.Normal;
        return BlendEnd.BeDifferenceValue(ref difference, node, RecordedStagenodes[node], LocationError, RotationError, ScaleError);
    }
}
