using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// The root of an avatar, where pieces are added and removed. Each frame has fixed phases that build on each other:
/// clips move blenders, blenders move nodes, attached nodes follow them from the root down, and the draw list reads their positions.
/// </summary>
public sealed class AvatarControl : RigStagelet
{
    private readonly List<AvatarComponent> _templates = [];

    /// <summary>The templates of all pieces that the avatar is wearing, in the order in which they were added.</summary>
    public IReadOnlyList<AvatarComponent> Templates => _templates;

    public ExpressionManager? ExpressionManager { get; private set; }

    /// <summary>Provides the colours for the pieces.</summary>
    public TraitProvider? TraitProvider { get; set; }

    public bool BeingDestroyed { get; private set; }

    /// <summary>0 or 1 if the avatar only moves in even or odd frames, or null if it moves every frame.</summary>
    public int? FrameParity { get; set; }

    /// <summary>The parts to draw.</summary>
    public AvatarDrawList DrawList => field ??= new(this);

    public void SetAvatarComponent(AvatarComponent template)
    {
        if (Place(template) is not { } component) return;
        component.Embed();
        Refresh();
    }

    /// <summary>Adds several pieces, but refreshes the avatar only once.</summary>
    public void SetAvatarComponents(IEnumerable<AvatarComponent> templates)
    {
        foreach (var template in templates) Place(template);
        EmbedAll();
        Refresh();
    }

    public AvatarComponent? GetAvatarComponent(string space)
    {
        foreach (var component in Node.AllBelow<AvatarComponent>())
            if (component.OccupiesSpace(space)) return component;
        return null;
    }

    public List<AvatarComponent> GetAvatarComponents() => [.. Node.AllBelow<AvatarComponent>()];

    /// <summary>Removes the last piece in this space. There can be two if one of them occupies several spaces.</summary>
    public void RemoveComponent(string space)
    {
        if (GetAvatarComponents().FindLast(component => component.OccupiesSpace(space)) is { } component) Remove(component);
    }

    /// <summary>Removes the piece that was created from this template. Its space can't identify it, because a piece may occupy several.</summary>
    public void RemoveComponent(AvatarComponent template)
    {
        if (!_templates.Contains(template)) return;
        if (GetAvatarComponents().Find(component => component.Template == template) is { } component) Remove(component);
    }

    /// <summary>Whether another component that the avatar is wearing requires this one.</summary>
    internal bool IsRequired(AvatarComponent component) => GetAvatarComponents().Exists(other => other.GetDependencies().Contains(component));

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
        foreach (var set in Node.AllBelow<BlenderSet>()) set.UpdateBlenderSet();
        DrawList.UpdateAttaches();
        DrawList.Move();
    }

    /// <summary>Destroys a piece and all components that it requires, because they were only put on the avatar together with it.</summary>
    internal void DestroyComponent(AvatarComponent component)
    {
        component.Separate();
        foreach (var required in component.GetDependencies().ToArray())
            if (!required.IsDestroyed) DestroyComponent(required);
        _templates.RemoveAll(template => template.Space == component.Space);
        component.Node.DestroyNow();
        DrawList.Invalidate();
    }

    internal AvatarComponentSet? GetAvatarComponentSet(AvatarComponentSet.Type type) =>
        Node.AllBelow<AvatarComponentSet>().FirstOrDefault(set => set.ComponentType == type);

    protected override void OnCreated()
    {
        _templates.AddRange(GetAvatarComponents().Select(static component => component.Template).OfType<AvatarComponent>());
        ExpressionManager = Node.GetBelow<ExpressionManager>();
    }

    protected override void Start() => EmbedAll();

    // Applies the blenders after all clips have been updated. If none has changed, the avatar stays as it is.
    protected override void LateUpdate()
    {
        var isSkippedFrame = FrameParity is { } parity && Stage.Clock.Frame % 2 != parity;
        if (isSkippedFrame) return;
        var hasMoved = false;
        foreach (var set in DrawList.BlenderSets)
            if (set.UpdateIfNeeded()) hasMoved = true;
        if (!hasMoved) return;
        DrawList.UpdateAttaches();
        DrawList.Move();
    }

    protected override void OnDestroy() => BeingDestroyed = true;

    /// <summary>Creates a piece, which replaces the one in its space and takes its pose. Returns null if the avatar is already wearing it.</summary>
    private AvatarComponent? Place(AvatarComponent template)
    {
        if (_templates.Contains(template)) return null;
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
        component.UnpackDependencies();
        _templates.Add(template);
        DrawList.Invalidate();
        return component;
    }

    /// <summary>Removes a piece and the components that only it requires. A piece that another one requires stays.</summary>
    private void Remove(AvatarComponent component)
    {
        if (IsRequired(component)) return;
        foreach (var dependency in component.GetDependencies().ToArray())
            if (dependency.Template is AvatarComponent template) RemoveComponent(template);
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
