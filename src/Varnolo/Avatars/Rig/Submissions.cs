using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>A slot in a component for parts of other components, such as long hair that falls behind the shoulders.</summary>
public sealed class Holder(params IEnumerable<Holder.SubmissionAddress> addresses) : RigStagelet
{
    public readonly record struct SubmissionAddress(string SubmissionName, string SubmissionAvatarComponent)
    {
        public bool IsSubmission(Submission submission) =>
            SubmissionName == submission.Node.Name && SubmissionAvatarComponent == submission.SubmissionManager?.Node.GetAbove<AvatarComponent>()?.Space;
    }

    public List<SubmissionAddress> Addresses { get; } = [.. addresses];

    public bool IsSubmission(Submission submission) => Addresses.Exists(address => address.IsSubmission(submission));

    public bool BelongsTo(AvatarPiece piece)
    {
        // A holder in a submitted part belongs to the piece that has submitted it.
        var submission = Node.GetAbove<Submission>();
        var owner = submission != null ? submission.SubmissionManager?.AvatarPiece : Node.GetAbove<AvatarPiece>();
        return owner == piece;
    }

    /// <summary>Makes all other pieces submit the parts that belong in this holder.</summary>
    public void AcquireSubmissions()
    {
        if (Node.GetAbove<AvatarControl>() is not { } control) return;
        List<SubmissionManager> managers = [];
        // Parts that name this holder
        foreach (var submission in control.Node.AllBelow<Submission>(onlyActive: false))
        {
            if (submission.SubmissionManager is not { } manager || submission.IsSubmitted()) continue;
            if (submission.IsHolder(this)) managers.AddUnique(manager);
        }
        // Parts that this holder names
        foreach (var address in Addresses)
        {
            var manager = control.GetAvatarComponent(address.SubmissionAvatarComponent)?.Node.GetBelow<SubmissionManager>();
            if (manager?.GetSubmissions().Find(submission => submission.Node.Name == address.SubmissionName)?.SubmissionManager is { } owner)
                managers.AddUnique(owner);
        }
        foreach (var manager in managers) manager.SubmitSubmissions();
    }

    /// <summary>Adds a part to those that this holder requests.</summary>
    public void AddSubmissionToHolder(Submission submission) =>
        Addresses.AddUnique(new(submission.Node.Name, submission.Node.GetAbove<AvatarComponent>()?.Space ?? ""));

    /// <summary>Submits the part to this holder, keeping its current pose.</summary>
    public void AddHolderToSubmission(Submission submission)
    {
        if (submission.HasSubmittedTo(this)) return;
        submission.SubmitTo([this]);
        BlendEnd.GetWorld(submission.Node).ApplyInWorld(Node.Children[^1]);
    }

    /// <summary>Returns the parts in this holder to the pieces that they belong to.</summary>
    public void ReturnSubmissions()
    {
        foreach (var submission in Node.AllBelow<Submission>().ToArray())
            if (!submission.IsDestroyed) submission.SubmissionManager?.CollectSubmissions();
    }
}

/// <summary>Manages the parts that a piece submits to others, and takes them back.</summary>
public sealed class SubmissionManager : RigStagelet
{
    /// <summary>The piece that owns the submissions.</summary>
    public AvatarPiece? AvatarPiece { get; set; }

    private Stagenode Avatar => AvatarPiece?.AvatarControl?.Node ?? Node;

    /// <summary>Returns all parts of the piece that can be submitted, including those that currently are.</summary>
    public List<Submission> GetSubmissions() => [.. Avatar.AllBelow<Submission>(onlyActive: false).Where(submission => submission.SubmissionManager == this)];

    /// <summary>Takes back all parts that other pieces are holding.</summary>
    public void CollectSubmissions()
    {
        foreach (var submission in GetSubmissions()) submission.Collect();
    }

    /// <summary>Puts the piece's parts into all holders that they belong in.</summary>
    public void SubmitSubmissions()
    {
        foreach (var submission in Node.AllBelow<Submission>(onlyActive: false).ToArray()) submission.SubmitTo(GetHoldersFor(submission));
    }

    public Submission? GetChildSubmission(string name) =>
        Node.AllBelow<Submission>(onlyActive: false).FirstOrDefault(submission => submission.Node.Name == name);

    public List<Holder> GetHoldersFor(Submission submission)
    {
        List<Holder> holders = [];
        foreach (var address in submission.Addresses)
            holders.AddRange(AvatarPiece?.AvatarControl?.GetAvatarComponent(address.HolderAvatarComponent)?.GetHolders(address.HolderName) ?? []);
        foreach (var holder in Avatar.AllBelow<Holder>())
            if (holder.IsSubmission(submission)) holders.AddUnique(holder);
        return holders;
    }

    protected override void OnCreated()
    {
        AvatarPiece = Node.GetAbove<AvatarComponent>();
        RegisterParts();
    }

    protected override void OnParentChanged() => AvatarPiece = Node.GetAbove<AvatarComponent>();

    protected override void OnChildrenChanged() => RegisterParts();

    // All children of this node are parts to submit.
    private void RegisterParts()
    {
        foreach (var child in Node.Children.ToArray())
        {
            if (child.Get<Submission>() != null) continue;
            child.Add(new Submission());
            child.Active = false;
        }
        foreach (var submission in Node.AllBelow<Submission>(onlyActive: false)) submission.SubmissionManager = this;
    }
}

/// <summary>A part that belongs to one piece but appears in another. While it's stored in its own piece, it's inactive.</summary>
public sealed class Submission(params IEnumerable<Submission.HolderAddress> addresses) : RigStagelet
{
    public readonly record struct HolderAddress(string HolderName, string HolderAvatarComponent);

    public List<HolderAddress> Addresses { get; } = [.. addresses];

    public SubmissionManager? SubmissionManager { get; internal set; }

    /// <summary>Whether the part itself moves to its first holder. Otherwise, each holder gets a copy.</summary>
    public bool Singular { get; init; }

    /// <summary>Creates a copy of the part.</summary>
    public Stagemold? Mold { get; init; }

    public static void Kill(Stagenode node) => node.DestroyNow();

    /// <summary>Puts the part, or a copy of it, into the holders.</summary>
    public void SubmitTo(List<Holder> holders)
    {
        foreach (var holder in holders)
        {
            if (Singular)
            {
                MoveTo(Node, holder);
                GetHolderPath();
                return;
            }
            if (HasSubmittedTo(holder)) continue;
            var copy = (Mold ?? throw new InvalidOperationException($"[Submission] '{Node.Name}' has no copy function")).Instantiate();
            copy.Name = Node.Name;
            var submission = copy.Get<Submission>();
            if (submission == null)
            {
                submission = new();
                copy.Add(submission);
            }
            submission.SubmissionManager = SubmissionManager;
            submission.Addresses.Clear();
            submission.Addresses.AddRange(Addresses);
            MoveTo(copy, holder);
            CreateAll(copy);
            submission.GetHolderPath();
        }
    }

    /// <summary>Returns the part to its own piece. If this is a copy, it's destroyed, and the original remembers the copy's holders.</summary>
    public void Collect()
    {
        if (SubmissionManager == null) return;
        var original = SubmissionManager.GetChildSubmission(Node.Name);
        if (original == this) return;
        if (original == null)
        {
            Node.SetParent(SubmissionManager.Node, keepWorldPlace: false);
            Node.Active = false;
            return;
        }
        foreach (var address in Addresses) original.Addresses.AddUnique(address);
        Kill(Node);
    }

    public bool HasSubmittedTo(Holder holder) =>
        holder.Node.AllBelow<Submission>().Any(submission => submission.Node.Name == Node.Name && submission.SubmissionManager == SubmissionManager);

    /// <summary>Whether the part names this holder as a place where it belongs.</summary>
    public bool IsHolder(Holder holder)
    {
        var name = holder.Node.Name;
        return Addresses.Exists(address => address.HolderName == name && address.HolderAvatarComponent == holder.Node.GetAbove<AvatarComponent>()!.Space);
    }

    public bool IsSubmitted() => Node.Parent?.Get<Holder>() != null;

    /// <summary>Updates the list of holders that the part belongs in, to match the one that it's in now.</summary>
    public void GetHolderPath()
    {
        if (Node.Parent?.Get<Holder>() is not { } holder || Node.GetAbove<AvatarComponent>() is not { } component) return;
        Addresses.Clear();
        if (!holder.IsSubmission(this)) Addresses.Add(new(holder.Node.Name, component.Space));
    }

    protected override void OnParentChanged() => GetHolderPath();

    private static void MoveTo(Stagenode node, Holder holder)
    {
        node.SetParent(holder.Node, keepWorldPlace: false);
        node.Active = true;
    }
}
