using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A part that belongs to one piece but appears in another. For example, long hair falls behind the shoulders, which belong to the body. The hair has the part, the
/// body has a <see cref="Holder"/> for it, and the hair's <see cref="SubmissionManager"/> puts a copy of the part into the holder. The part names its holder, or
/// the holder names the part.
/// </summary>
public sealed class Submission(params IEnumerable<Submission.HolderAddress> addresses) : RigStagelet
{
    /// <summary>Identifies a holder by its node's name and the space of its component, such as "Body".</summary>
    public readonly record struct HolderAddress(string HolderName, string HolderAvatarComponent);

    /// <summary>The holders that this part names.</summary>
    public List<HolderAddress> Addresses { get; } = [.. addresses];

    public SubmissionManager? SubmissionManager { get; internal set; }

    /// <summary>Whether there is only one of this part. It moves to its first holder itself. Of other parts, each holder gets a copy.</summary>
    public bool Singular { get; init; }

    /// <summary>Creates a copy of the part.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>Puts the part, or a copy of it, into the holders.</summary>
    public void SubmitTo(List<Holder> holders)
    {
        if (!Singular)
        {
            foreach (var holder in holders)
                if (!HasSubmittedTo(holder)) PutCopyInto(holder);
        }
        else if (holders.Count > 0)
        {
            Put(Node, holders[0]);
            RememberHolder();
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
        Node.DestroyNow();
    }

    /// <summary>Whether the holder already contains a copy of this part.</summary>
    public bool HasSubmittedTo(Holder holder) =>
        holder.Node.AllBelow<Submission>().Any(submission => submission.Node.Name == Node.Name && submission.SubmissionManager == SubmissionManager);

    internal bool Names(Holder holder)
    {
        var name = holder.Node.Name;
        return Addresses.Exists(address => address.HolderName == name && address.HolderAvatarComponent == holder.Node.GetAbove<AvatarComponent>()!.Space);
    }

    /// <summary>Whether this part is in a holder at the moment.</summary>
    public bool IsSubmitted() => Node.Parent?.Get<Holder>() != null;

    /// <summary>Replaces the part's addresses by the holder that it's in. If that holder names the part, the part needs no address at all.</summary>
    internal void RememberHolder()
    {
        if (Node.Parent?.Get<Holder>() is not { } holder || Node.GetAbove<AvatarComponent>() is not { } component) return;
        Addresses.Clear();
        if (!holder.Names(this)) Addresses.Add(new(holder.Node.Name, component.Space));
    }

    protected override void OnParentChanged() => RememberHolder();

    private void PutCopyInto(Holder holder)
    {
        if (Mold == null) throw new InvalidOperationException($"[Submission] '{Node.Name}' has no copy function");
        var copy = Mold.Instantiate();
        copy.Name = Node.Name;
        var submission = copy.Get<Submission>();
        if (submission == null)
        {
            submission = new();
            copy.Add(submission);
        }
        submission.SubmissionManager = SubmissionManager;
        Put(copy, holder);
        CreateAll(copy);
        submission.RememberHolder();
    }

    private static void Put(Stagenode part, Holder holder)
    {
        part.SetParent(holder.Node, keepWorldPlace: false);
        part.Active = true;
    }
}

/// <summary>A place in a component for parts of other components.</summary>
public sealed class Holder(params IEnumerable<Holder.SubmissionAddress> addresses) : RigStagelet
{
    /// <summary>Identifies a part by its node's name and the space of the component that owns it, such as "Hair".</summary>
    public readonly record struct SubmissionAddress(string SubmissionName, string SubmissionAvatarComponent)
    {
        internal bool Names(Submission part) =>
            SubmissionName == part.Node.Name && SubmissionAvatarComponent == part.SubmissionManager?.Node.GetAbove<AvatarComponent>()?.Space;
    }

    /// <summary>The parts that this holder names.</summary>
    public List<SubmissionAddress> Addresses { get; } = [.. addresses];

    internal bool Names(Submission part) => Addresses.Exists(address => address.Names(part));

    public bool BelongsTo(AvatarPiece piece)
    {
        // A holder in a submitted part belongs to the piece that has submitted it.
        var submission = Node.GetAbove<Submission>();
        var owner = submission != null ? submission.SubmissionManager?.AvatarPiece : Node.GetAbove<AvatarPiece>();
        return owner == piece;
    }

    /// <summary>Fills this holder: finds the parts that belong in it, and makes their pieces submit them.</summary>
    public void AcquireSubmissions()
    {
        if (Node.GetAbove<AvatarControl>() is not { } avatar) return;
        var parts = FindPartsAddressedHere(avatar).Concat(FindPartsInAddresses(avatar));
        List<SubmissionManager> managers = [];
        foreach (var part in parts)
            if (part.SubmissionManager is { } manager) managers.AddUnique(manager);
        // A manager submits all parts of its piece at once, so call each one only once.
        foreach (var manager in managers) manager.SubmitSubmissions();
    }

    /// <summary>Empties this holder: makes the pieces that have submitted its parts take them back.</summary>
    public void ReturnSubmissions()
    {
        foreach (var submission in Node.AllBelow<Submission>().ToArray())
            if (!submission.IsDestroyed) submission.SubmissionManager?.CollectSubmissions();
    }

    /// <summary>Finds the parts that have this holder among their addresses.</summary>
    private IEnumerable<Submission> FindPartsAddressedHere(AvatarControl avatar) =>
        avatar.Node.AllBelow<Submission>(onlyActive: false).Where(part => part.SubmissionManager != null && !part.IsSubmitted() && part.Names(this));

    /// <summary>Finds the parts that are among this holder's addresses.</summary>
    private IEnumerable<Submission> FindPartsInAddresses(AvatarControl avatar)
    {
        foreach (var (name, space) in Addresses)
        {
            var manager = avatar.GetAvatarComponent(space)?.Node.GetBelow<SubmissionManager>();
            if (manager?.GetSubmissions().Find(submission => submission.Node.Name == name) is { } found) yield return found;
        }
    }
}

/// <summary>Stores the parts that a piece submits to others, while they're inactive. All children of its node are such parts.</summary>
public sealed class SubmissionManager : RigStagelet
{
    /// <summary>The piece that owns the submissions.</summary>
    public AvatarPiece? AvatarPiece { get; set; }

    private Stagenode Avatar => AvatarPiece?.AvatarControl?.Node ?? Node;

    /// <summary>Returns the piece's parts, wherever they are at the moment, including copies.</summary>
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

    /// <summary>Finds a part by name. Only searches the parts that are stored here.</summary>
    public Submission? GetChildSubmission(string name) =>
        Node.AllBelow<Submission>(onlyActive: false).FirstOrDefault(submission => submission.Node.Name == name);

    /// <summary>Returns the holders that the part names, and those that name the part.</summary>
    public List<Holder> GetHoldersFor(Submission submission)
    {
        List<Holder> holders = [];
        // First those that the part names
        foreach (var (holderName, space) in submission.Addresses)
        {
            var component = AvatarPiece?.AvatarControl?.GetAvatarComponent(space);
            if (component != null) holders.AddRange(component.GetHolders(holderName));
        }
        // Then those that name the part
        foreach (var holder in Avatar.AllBelow<Holder>())
            if (holder.Names(submission)) holders.AddUnique(holder);
        return holders;
    }

    protected override void OnCreated()
    {
        AvatarPiece = Node.GetAbove<AvatarComponent>();
        RegisterParts();
    }

    protected override void OnParentChanged() => AvatarPiece = Node.GetAbove<AvatarComponent>();

    protected override void OnChildrenChanged() => RegisterParts();

    /// <summary>Takes over all parts below this node, including children that haven't been marked as parts yet.</summary>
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
