using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A piece of an avatar. Embedding it connects it to the other pieces: its attached nodes follow targets in them, and its <see cref="Submission"/>s, which are
/// parts that must appear in another piece, are put there.
/// </summary>
public abstract class AvatarPiece : RigStagelet
{
    public AvatarControl? AvatarControl { get; private set; }

    /// <summary>The template that this piece was created from. Templates themselves have none.</summary>
    public AvatarPiece? Template { get; internal set; }

    /// <summary>Builds a new copy of this piece. Only templates have one.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>Whether the node gets a new name when an avatar editor turns it into a template (a "stagemold").</summary>
    public virtual bool ShouldRenameOnStagemoldbing => false;

    private Stagenode Avatar => AvatarControl?.Node ?? Node;

    /// <summary>Connects the piece with the others.</summary>
    public virtual void Embed()
    {
        if (!TryFindControl()) return;
        AttachTargets();
        // Collect this piece's submissions first, because they may belong in other pieces now.
        CollectSubmissions();
        SubmitSubmissions();
        AcquireSubmissions();
    }

    /// <summary>Disconnects the piece from the others.</summary>
    public virtual void Separate()
    {
        if (!TryFindControl()) return;
        DetachTargets();
        CollectSubmissions();
        ReturnSubmissions();
    }

    /// <summary>Makes the piece's attached nodes follow their targets.</summary>
    public void AttachTargets()
    {
        foreach (var attach in GetAttaches()) attach.AttachTo(GetTargetFor(attach));
    }

    public void DetachTargets()
    {
        foreach (var attach in GetAttaches()) attach.Detach();
    }

    /// <summary>Puts this piece's submissions into others.</summary>
    public void SubmitSubmissions() => ForAll<SubmissionManager>(static manager => manager.SubmitSubmissions());

    /// <summary>Takes this piece's submissions back from others.</summary>
    public void CollectSubmissions() => ForAll<SubmissionManager>(static manager => manager.CollectSubmissions());

    /// <summary>Puts the submissions of others into this piece.</summary>
    public void AcquireSubmissions() => ForAll<Holder>(static holder => holder.AcquireSubmissions());

    /// <summary>Gives the submissions of others back to them.</summary>
    public void ReturnSubmissions() => ForAll<Holder>(static holder => holder.ReturnSubmissions());

    public Target GetTarget(string name) =>
        Node.AllBelow<Target>().FirstOrDefault(target => target.Node.Name == name) ?? throw new InvalidOperationException($"Target {name} not found");

    /// <summary>Finds the target that an attached node follows, which is usually in another piece.</summary>
    public Target? GetTargetFor(Attach attach) =>
        attach.TargetAddress is { } address ? AvatarControl?.GetAvatarComponent(address.Space)?.GetTarget(address.Name) : null;

    /// <summary>Returns this piece's holders, including those in its submissions, which may be in other pieces at the moment.</summary>
    public List<Holder> GetHolders() => [.. Avatar.AllBelow<Holder>(onlyActive: false).Where(holder => holder.BelongsTo(this))];

    public List<Holder> GetHolders(string name) => GetHolders().FindAll(holder => holder.Node.Name == name);

    /// <summary>Finds the avatar again after the piece has been moved, and tells the piece's managers that they belong to it.</summary>
    public virtual void UpdateReferences()
    {
        AvatarControl = Node.GetAbove<AvatarControl>();
        foreach (var manager in Node.AllBelow<SubmissionManager>().ToArray()) manager.AvatarPiece = this;
    }

    /// <summary>Returns the piece that a node belongs to. Submissions belong to the same piece even while they're in another one.</summary>
    internal static AvatarPiece? FindOwner(Stagenode node)
    {
        var submission = node.GetAbove<Submission>();
        return submission == null ? node.GetAbove<AvatarPiece>() : submission.SubmissionManager?.AvatarPiece;
    }

    /// <summary>Creates a piece from its template.</summary>
    internal static T Instantiate<T>(T template, Stagenode? parent, bool keepWorldPlace) where T : AvatarPiece
    {
        if (template.Mold == null) throw new InvalidOperationException($"[{template.GetType().Name}] The template has no build function");
        var node = template.Mold.Instantiate();
        var piece = node.Get<T>()
            ?? throw new InvalidOperationException($"[{template.GetType().Name}] The template '{node.Name}' doesn't build a {typeof(T).Name}");
        piece.Template = template;
        if (parent != null) node.SetParent(parent, keepWorldPlace);
        CreateAll(node);
        return piece;
    }

    protected override void OnCreated() => UpdateReferences();

    protected override void OnParentChanged() => UpdateReferences();

    protected override void OnDestroy()
    {
        if (AvatarControl is { BeingDestroyed: false, IsDestroyed: false }) Separate();
    }

    private bool TryFindControl()
    {
        if (AvatarControl == null) UpdateReferences();
        return AvatarControl != null;
    }

    /// <summary>Returns the piece's attached nodes that follow targets.</summary>
    private Attach[] GetAttaches() => [.. Avatar.AllBelow<Attach>().Where(attach => attach.HasTarget && FindOwner(attach.Node) == this)];

    private void ForAll<T>(Action<T> action) where T : class
    {
        foreach (var part in Node.AllBelow<T>().ToArray()) action(part);
    }
}
