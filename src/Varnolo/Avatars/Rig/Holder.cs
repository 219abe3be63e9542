using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>A place in a piece for <see cref="Submission"/>s of other pieces.</summary>
public sealed class Holder(params IEnumerable<Holder.SubmissionAddress> addresses) : RigStagelet
{
    /// <summary>Identifies a submission by its node's name and the space of the component that it belongs to, such as "Hair".</summary>
    public readonly record struct SubmissionAddress(string SubmissionName, string SubmissionAvatarComponent);

    /// <summary>The addresses of submissions that belong in this holder. Other submissions list the holder's address instead.</summary>
    public List<SubmissionAddress> Addresses { get; } = [.. addresses];

    /// <summary>The address by which submissions find this holder.</summary>
    internal Submission.HolderAddress OwnAddress => new(Node.Name, Node.GetAbove<AvatarComponent>()?.Space ?? "");

    public bool BelongsTo(AvatarPiece piece) => AvatarPiece.FindOwner(Node) == piece;

    /// <summary>Fills this holder with the submissions of all other pieces that belong in it.</summary>
    public void AcquireSubmissions()
    {
        if (Node.GetAbove<AvatarControl>() is not { } avatar) return;
        var managers = avatar.Node.AllBelow<SubmissionManager>(onlyActive: false).Where(manager => manager.HasSubmissionFor(this));
        foreach (var manager in managers.ToArray()) manager.SubmitSubmissions();
    }

    /// <summary>Empties this holder. The managers take back all their submissions, even those in other holders.</summary>
    public void ReturnSubmissions()
    {
        foreach (var submission in Node.AllBelow<Submission>().ToArray())
            if (!submission.IsDestroyed) submission.SubmissionManager?.CollectSubmissions();
    }
}
