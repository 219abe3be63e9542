using System.Collections;
using System.Runtime.CompilerServices;

namespace Stagix;

/// <summary>
/// A named node in the tree, with components and children. Children are drawn in their order. Components and children are
/// listed in the initialiser, so that the code of a screen shows its structure.
/// </summary>
public sealed partial class Stagenode : Stageobject, IEnumerable
{
    private readonly List<Stagenode> _children = [];
    private readonly List<Stagelet> _stagelets = [];
    private Stage? _stage;
    private bool _active = true;

    public Stagenode(string name = "Node") => Name = name;

    /// <param name="place">The node's rectangle, relative to the centre of its parent.</param>
    public Stagenode(string name, Rect place) : this(name)
    {
        SizeDelta = place.Size;
        AnchoredPosition = place.Center;
    }

    public string Name { get; set; }

    public Stagenode? Parent { get; private set; }

    public Scene? Scene { get; internal set; }

    /// <summary>The stage that the node is on, or null before its scene has loaded.</summary>
    public Stage? Stage => _stage;

    public IReadOnlyList<Stagenode> Children => _children;

    public IReadOnlyList<Stagelet> Stagelets => _stagelets;

    /// <summary>Whether the node itself is active. It is active in the tree if all its ancestors are active too.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            if (_active == value) return;
            _active = value;
            if (IsParentActive) SpreadActive(_active);
        }
    }

    public bool ActiveInTree { get; private set; } = true;

    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings) return;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    internal List<Stagenode> ChildList => _children;
    internal List<Stagelet> StageletList => _stagelets;

    /// <summary>Whether the parent is active in the tree. Always true for a node without a parent.</summary>
    private bool IsParentActive => Parent == null || Parent.ActiveInTree;
    private List<Stagenode>? Siblings => FindNodesBelow(Parent, Scene);

    // If a component also converts to a node, this overload adds it as a component.
    [OverloadResolutionPriority(1)]
    public void Add(Stagelet stagelet)
    {
        stagelet.AttachTo(this);
        _stagelets.Add(stagelet);
        CacheStagelets();
        if (_stage != null && ActiveInTree) stagelet.Activate(_stage);
    }

    public T Add<T>() where T : Stagelet, new()
    {
        var stagelet = new T();
        Add(stagelet);
        return stagelet;
    }

    public void Add(Stagenode child) => child.SetParent(this, keepWorldPlace: false);

    public void Add(IEnumerable<Stagenode> children)
    {
        foreach (var child in children) Add(child);
    }

    /// <summary>Moves the node to another parent, or to the top level of its scene.</summary>
    public void SetParent(Stagenode? parent, bool keepWorldPlace = true) => MoveTo(parent, parent == null ? Scene : parent.Scene, keepWorldPlace);

    /// <summary>Keeps the node and everything below it when scenes are loaded and unloaded.</summary>
    public void SurviveSceneLoads()
    {
        if (_stage != null && Scene != _stage.Scenes.Persistent) MoveTo(null, _stage.Scenes.Persistent, keepWorldPlace: true);
    }

    /// <summary>Destroys the node with its components and children at the end of the frame.</summary>
    public void Destroy()
    {
        if (_stage != null) _stage.DestroyLater(this);
        else DestroyNow();
    }

    public void DestroyNow()
    {
        // Disable everything below this node before destroying any of it. One of the callbacks may destroy this node in the process.
        Leave();
        if (IsDestroyed) return;
        var parent = Parent;
        Siblings?.Remove(this);
        End();
        Parent = null;
        Scene = null;
        parent?.NotifyChildrenChanged();
    }

    IEnumerator IEnumerable.GetEnumerator() => _children.GetEnumerator();

    public override string ToString() => Name;

    /// <summary>Moves the node and its descendants to a stage. Everything active wakes, parents before children.</summary>
    internal void EnterStage(Stage? stage)
    {
        SpreadActive(false);
        SetStage(stage);
        SpreadActive(_active && IsParentActive);
    }

    /// <summary>Disables everything on the node and below it.</summary>
    internal void Leave() => SpreadActive(false);

    internal void SetScene(Scene? scene)
    {
        Scene = scene;
        foreach (var child in _children) child.SetScene(scene);
    }

    internal void Forget(Stagelet stagelet)
    {
        _stagelets.Remove(stagelet);
        CacheStagelets();
    }

    private void SetStage(Stage? stage)
    {
        _stage = stage;
        foreach (var child in _children) child.SetStage(stage);
    }

    private void MoveTo(Stagenode? parent, Scene? scene, bool keepWorldPlace)
    {
        if (IsDestroyed) return;
        if (parent == Parent && scene == Scene) return;
        for (var above = parent; above != null; above = above.Parent)
            if (above == this) throw new InvalidOperationException($"[Stagenode] '{Name}' cannot become its own descendant");

        var worldTransform = keepWorldPlace ? WorldTransform : default;
        var oldParent = Parent;
        FindNodesBelow(oldParent, Scene)?.Remove(this);
        FindNodesBelow(parent, scene)?.Add(this);
        Parent = parent;
        SetScene(scene);
        MarkMoved();
        if (keepWorldPlace) WorldTransform = worldTransform;

        var stage = FindStage(parent, scene);
        if (_stage != stage) EnterStage(stage);
        else SpreadActive(_active && IsParentActive);

        NotifyParentChanged();
        oldParent?.NotifyChildrenChanged();
        parent?.NotifyChildrenChanged();
    }

    /// <summary>Returns the children of a parent or, without one, the nodes at the top level of a scene.</summary>
    private static List<Stagenode>? FindNodesBelow(Stagenode? parent, Scene? scene) => parent?._children ?? scene?.RootList;

    /// <summary>Returns the stage for nodes in this place. Null if the scene hasn't loaded yet or the parent has been destroyed.</summary>
    private static Stage? FindStage(Stagenode? parent, Scene? scene)
    {
        if (parent == null) return scene?.LiveStage;
        return parent.IsDestroyed ? null : parent._stage;
    }

    /// <summary>Activates or deactivates the node and everything below it. Stops if a callback switches the node back again.</summary>
    private void SpreadActive(bool active)
    {
        if (ActiveInTree == active || IsDestroyed) return;
        ActiveInTree = active;

        if (_stage is { } stage)
        {
            using var stagelets = new Snapshot<Stagelet>(_stagelets);
            foreach (var stagelet in stagelets.Items)
            {
                if (WasSwitchedBack()) return;
                if (active) stagelet.Activate(stage);
                else stagelet.Deactivate(stage);
            }
        }

        using var children = new Snapshot<Stagenode>(_children);
        foreach (var child in children.Items)
        {
            if (WasSwitchedBack()) return;
            // A callback may have moved or destroyed the child.
            if (child.Parent == this) child.SpreadActive(active && child._active);
        }

        bool WasSwitchedBack() => ActiveInTree != active;
    }

    /// <summary>Destroys everything on the node and below it.</summary>
    private void End()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        ActiveInTree = false;
        foreach (var stagelet in _stagelets.ToArray()) stagelet.End();
        foreach (var child in _children.ToArray())
            if (child.Parent == this) child.End();
    }

    private void NotifyParentChanged()
    {
        foreach (var stagelet in _stagelets.ToArray()) stagelet.CallParentChanged();
        foreach (var child in _children.ToArray()) child.NotifyParentChanged();
    }

    private void NotifyChildrenChanged()
    {
        if (IsDestroyed) return;
        foreach (var stagelet in _stagelets.ToArray()) stagelet.CallChildrenChanged();
    }
}
