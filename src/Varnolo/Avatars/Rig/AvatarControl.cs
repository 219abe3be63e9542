using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// The root of an avatar, where pieces are put on and taken off. Each frame has fixed phases that build on each other:
/// clips move blenders, blenders move nodes, attached nodes follow them, and the draw list reads their positions.
/// </summary>
public sealed class AvatarControl : RigStagelet
{
    private readonly List<AvatarComponent> _templates = [];

    /// <summary>The templates of all pieces that the avatar is wearing, in the order in which they were put on.</summary>
    public IReadOnlyList<AvatarComponent> Templates => _templates;

    public ExpressionManager? ExpressionManager { get; private set; }

    /// <summary>Provides the colours for the pieces.</summary>
    public TraitProvider? TraitProvider { get; set; }

    public bool BeingDestroyed { get; private set; }

    /// <summary>0 or 1 if the avatar only moves in even or odd frames, or null if it moves every frame.</summary>
    public int? FrameParity { get; set; }

    /// <summary>The parts to draw.</summary>
    public AvatarDrawList DrawList => field ??= new(this);

    internal AvatarMotion Motion => field ??= new(Node);

    /// <summary>Puts on a piece. It replaces the one that occupies the same space.</summary>
    public void SetAvatarComponent(AvatarComponent template)
    {
        if (_templates.Contains(template)) return;
        PutOn(template).Embed();
        Refresh();
    }

    /// <summary>Puts on several pieces, but refreshes the avatar only once.</summary>
    public void SetAvatarComponents(IEnumerable<AvatarComponent> templates)
    {
        foreach (var template in templates)
            if (!_templates.Contains(template)) PutOn(template);
        EmbedAll();
        Refresh();
    }

    public AvatarComponent? GetAvatarComponent(string space) => Node.AllBelow<AvatarComponent>().FirstOrDefault(component => component.OccupiesSpace(space));

    public List<AvatarComponent> GetAvatarComponents() => [.. Node.AllBelow<AvatarComponent>()];

    /// <summary>Takes off the last piece in this space. There can be two if one of them occupies several spaces.</summary>
    public void RemoveComponent(string space)
    {
        if (GetAvatarComponents().FindLast(component => component.OccupiesSpace(space)) is { } component) TakeOff(component);
    }

    /// <summary>Takes off the piece that was created from this template. Its space can't identify it, because a piece may occupy several.</summary>
    public void RemoveComponent(AvatarComponent template)
    {
        if (!_templates.Contains(template)) return;
        if (GetAvatarComponents().Find(component => component.Template == template) is { } component) TakeOff(component);
    }

    /// <summary>Connects all pieces with each other.</summary>
    public void EmbedAll()
    {
        foreach (var component in GetAvatarComponents()) component.Embed();
        // Embedding creates new copies of the parts that pieces submit to others. The visibility of these copies hasn't been determined yet.
        VisualSpace.UpdateVisualSpaces(this);
    }

    /// <summary>Applies the current values of the blenders. This also works without a running stage.</summary>
    public void Pose()
    {
        Motion.Pose();
        DrawList.Move();
    }

    /// <summary>Whether another piece that the avatar is wearing requires this one.</summary>
    internal bool IsRequired(AvatarComponent component) => GetAvatarComponents().Exists(other => other.GetDependencies().Contains(component));

    internal AvatarComponentSet? GetAvatarComponentSet(AvatarComponentSet.Type type) =>
        Node.AllBelow<AvatarComponentSet>().FirstOrDefault(set => set.ComponentType == type);

    /// <summary>Destroys a piece and the components that were put on together with it, because it requires them.</summary>
    internal void DestroyComponent(AvatarComponent component)
    {
        component.Separate();
        foreach (var dependency in component.GetDependencies().ToArray())
            if (!dependency.IsDestroyed) DestroyComponent(dependency);
        _templates.RemoveAll(template => template.Space == component.Space);
        component.Node.DestroyNow();
        DrawList.Invalidate();
    }

    protected override void OnCreated()
    {
        _templates.AddRange(GetAvatarComponents().Select(static component => component.Template).OfType<AvatarComponent>());
        ExpressionManager = Node.GetBelow<ExpressionManager>();
    }

    protected override void Start() => EmbedAll();

    // Moves the avatar after all clips have been updated.
    protected override void LateUpdate()
    {
        var isSkippedFrame = FrameParity is { } parity && Stage.Clock.Frame % 2 != parity;
        if (!isSkippedFrame && Motion.PoseIfChanged()) DrawList.Move();
    }

    protected override void OnDestroy() => BeingDestroyed = true;

    /// <summary>Creates a piece in place of the one in its space, whose pose it takes on. It isn't connected with the others yet.</summary>
    private AvatarComponent PutOn(AvatarComponent template)
    {
        BlendEnd? pose = null;
        if (GetAvatarComponent(template.Space) is { } occupant)
        {
            pose = new(occupant.Node);
            DestroyComponent(occupant);
        }
        var set = GetAvatarComponentSet(template.Type)
            ?? throw new InvalidOperationException($"[AvatarControl] '{Node.Name}' cannot hold a component of type {template.Type}");
        var component = AvatarPiece.Instantiate(template, set.Node, keepWorldPlace: true);
        pose?.Apply(component.Node);
        component.Node.Get<IComponentDependencies>()?.UnpackDependencies();
        _templates.Add(template);
        DrawList.Invalidate();
        return component;
    }

    private void TakeOff(AvatarComponent component)
    {
        if (IsRequired(component)) return;
        DestroyComponent(component);
        VisualSpace.UpdateVisualSpaces(this);
    }

    private void Refresh()
    {
        ExpressionManager?.InitializeBlenderSets();
        VisualSpace.UpdateVisualSpaces(this);
        DrawList.Invalidate();
    }
}
