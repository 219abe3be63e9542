using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A part of one piece that appears in another. For example, long hair falls behind the shoulders, which belong to the body. The hair's
/// <see cref="SubmissionManager"/> has the submission, the body has a <see cref="Holder"/>, and the manager puts a copy of the submission into the holder.
/// One of them lists the other's address: the submission that of the holder, or the holder that of the submission.
/// </summary>
public sealed class Submission(params IEnumerable<Submission.HolderAddress> addresses) : RigStagelet
{
    /// <summary>Identifies a holder by its node's name and the space of its component, such as "Body".</summary>
    public readonly record struct HolderAddress(string HolderName, string HolderAvatarComponent);

    /// <summary>The addresses of the holders that this submission belongs in.</summary>
    public List<HolderAddress> Addresses { get; } = [.. addresses];

    /// <summary>The address by which holders find this submission.</summary>
    internal Holder.SubmissionAddress OwnAddress => new(Node.Name, SubmissionManager?.Node.GetAbove<AvatarComponent>()?.Space ?? "");

    /// <summary>The manager of the piece that the submission belongs to. Copies have the same manager.</summary>
    public SubmissionManager? SubmissionManager { get; internal set; }

    /// <summary>Whether the submission itself moves to the first of its holders. Otherwise, every holder gets a copy.</summary>
    public bool Singular { get; init; }

    /// <summary>Creates a copy of the submission.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>Whether one of them lists the other's address.</summary>
    internal bool BelongsIn(Holder holder) => Addresses.Contains(holder.OwnAddress) || holder.Addresses.Contains(OwnAddress);

    /// <summary>Puts a copy into every holder that doesn't have one yet. A <see cref="Singular"/> submission moves into the first holder instead.</summary>
    public void SubmitTo(List<Holder> holders)
    {
        if (Singular)
        {
            if (holders.Count > 0) MoveTo(holders[0]);
            return;
        }
        foreach (var holder in holders)
            if (!HasSubmittedTo(holder)) PutCopyInto(holder);
    }

    /// <summary>Whether the holder already contains a copy of this submission.</summary>
    public bool HasSubmittedTo(Holder holder) =>
        holder.Node.AllBelow<Submission>().Any(submission => submission.Node.Name == Node.Name && submission.SubmissionManager == SubmissionManager);

    /// <summary>Takes this submission out of its holder. A copy is destroyed, and the original returns to its manager.</summary>
    public void Collect()
    {
        if (SubmissionManager == null) return;
        var stored = SubmissionManager.GetChildSubmission(Node.Name);
        if (stored == this) return;
        if (stored == null)
        {
            Node.SetParent(SubmissionManager.Node, keepWorldPlace: false);
            Node.Active = false;
            return;
        }
        // Remember the copy's holder, in case it has been moved to another one.
        foreach (var address in Addresses) stored.Addresses.AddUnique(address);
        Node.DestroyNow();
    }

    /// <summary>Replaces all addresses by that of the current holder. None is necessary if the holder lists the submission's address.</summary>
    internal void RememberHolder()
    {
        if (Node.Parent?.Get<Holder>() is not { } holder || Node.GetAbove<AvatarComponent>() == null) return;
        Addresses.Clear();
        if (!holder.Addresses.Contains(OwnAddress)) Addresses.Add(holder.OwnAddress);
    }

    protected override void OnParentChanged() => RememberHolder();

    private void MoveTo(Holder holder)
    {
        Node.SetParent(holder.Node, keepWorldPlace: false);
        Node.Active = true;
        RememberHolder();
    }

    private void PutCopyInto(Holder holder)
    {
        if (Mold == null) throw new InvalidOperationException($"[Submission] '{Node.Name}' has no copy function");
        var node = Mold.Instantiate();
        node.Name = Node.Name;
        var copy = node.Get<Submission>();
        if (copy == null)
        {
            copy = new Submission();
            node.Add(copy);
        }
        copy.SubmissionManager = SubmissionManager;
        copy.MoveTo(holder);
        CreateAll(node);
    }
}
