using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A piece of an avatar. Embedding it connects it to the other pieces: its attached nodes find their targets, and its <see cref="Submission"/>s, which are parts
/// that must appear in another piece, are put there.
/// </summary>
public abstract class AvatarPiece : RigStagelet
{
    public AvatarControl? AvatarControl { get; private set; }

    /// <summary>The template that this piece was created from. Templates themselves have none.</summary>
    public AvatarPiece? Template { get; internal set; }

    /// <summary>Builds a new copy of this piece. Only templates have one.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>Whether the node gets a new name when an avatar editor turns it into a template. The game doesn't use this.</summary>
    public virtual bool ShouldRenameOnStagemoldbing => false;

    /// <summary>Connects the piece with the others.</summary>
    public virtual void Embed()
    {
        if (!TryFindControl()) return;
        AttachTargets();
        // Take this piece's parts back first, because they may belong in other pieces now.
        TakeBackOwnParts();
        SubmitOwnParts();
        RequestPartsOfOthers();
    }

    /// <summary>Disconnects the piece from the others. Submitted parts return to the pieces that they belong to.</summary>
    public virtual void Separate()
    {
        if (!TryFindControl()) return;
        DetachTargets();
        TakeBackOwnParts();
        ReturnPartsOfOthers();
    }

    /// <summary>Finds the avatar again after the piece has been moved, and tells the piece's managers that they belong to it.</summary>
    public virtual void UpdateReferences()
    {
        AvatarControl = Node.GetAbove<AvatarControl>();
        foreach (var manager in Node.AllBelow<SubmissionManager>().ToArray()) manager.AvatarPiece = this;
    }

    public Target GetTarget(string name) =>
        Node.AllBelow<Target>().FirstOrDefault(target => target.Node.Name == name) ?? throw new InvalidOperationException($"Target {name} not found");

    /// <summary>Finds the target that an attached node follows, which is usually in another piece.</summary>
    public Target? GetTargetFor(Attach attach) => AvatarControl?.GetAvatarComponent(attach.TargetAvatarComponent)?.GetTarget(attach.Target);

    public void AttachTargets()
    {
        foreach (var attach in GetAttaches()) attach.AttachTo(GetTargetFor(attach));
    }

    public void DetachTargets()
    {
        foreach (var attach in GetAttaches())
            if (attach.IsAttached()) attach.Detach();
    }

    /// <summary>Returns the piece's holders, including those in parts that it has submitted to other pieces.</summary>
    public List<Holder> GetHolders()
    {
        List<Holder> holders = [.. Node.AllBelow<Holder>(onlyActive: false).Where(holder => holder.BelongsTo(this))];
        if (Node.GetBelow<SubmissionManager>() is not { } manager) return holders;
        foreach (var holder in manager.GetSubmissions().SelectMany(static submission => submission.Node.AllBelow<Holder>(onlyActive: false)))
            if (!holders.Contains(holder)) holders.Add(holder);
        return holders;
    }

    public List<Holder> GetHolders(string name) => GetHolders().FindAll(holder => holder.Node.Name == name);

    // A submission is a part that one piece lends to another. A SubmissionManager lends this piece's parts, and Holders contain those that it has borrowed.
    internal void TakeBackOwnParts() => ForAll<SubmissionManager>(static manager => manager.CollectSubmissions());
    internal void SubmitOwnParts() => ForAll<SubmissionManager>(static manager => manager.SubmitSubmissions());
    internal void RequestPartsOfOthers() => ForAll<Holder>(static holder => holder.AcquireSubmissions());
    internal void ReturnPartsOfOthers() => ForAll<Holder>(static holder => holder.ReturnSubmissions());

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

    private void ForAll<T>(Action<T> action) where T : class
    {
        foreach (var part in Node.AllBelow<T>().ToArray()) action(part);
    }

    // Returns the piece's attached nodes that have a target, including those in parts that it has submitted to other pieces.
    private Attach[] GetAttaches()
    {
        var attachesInPiece = Node.AllBelow<Attach>().Where(static attach => !IsInPartOfOtherPiece(attach));
        var attachesInSubmissions = Node.AllBelow<SubmissionManager>()
            .SelectMany(static manager => manager.GetSubmissions())
            .SelectMany(static submission => submission.Node.AllBelow<Attach>());
        return [.. attachesInPiece.Concat(attachesInSubmissions).Where(static attach => attach.HasTarget)];
    }

    private static bool IsInPartOfOtherPiece(Attach attach)
    {
        var part = attach.Node.GetAbove<Submission>();
        if (part == null) return false;
        // Only a piece's own parts are below a manager. Those of other pieces are in holders.
        var isOwnPart = part.Node.GetAbove<SubmissionManager>() != null;
        return !isOwnPart;
    }
}
