using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Stores the <see cref="Submission"/>s of a piece, and puts them into the holders of other pieces. All children of its node are submissions. They're inactive,
/// because submissions are only drawn in holders.
/// </summary>
public sealed class SubmissionManager : RigStagelet
{
    /// <summary>The piece that the submissions belong to.</summary>
    public AvatarPiece? AvatarPiece { get; set; }

    private Stagenode Avatar => AvatarPiece?.AvatarControl?.Node ?? Node;

    private IEnumerable<Submission> StoredSubmissions => Node.AllBelow<Submission>(onlyActive: false);

    /// <summary>Returns the submissions, wherever they are at the moment, and all copies of them.</summary>
    public List<Submission> GetSubmissions() => [.. Avatar.AllBelow<Submission>(onlyActive: false).Where(submission => submission.SubmissionManager == this)];

    /// <summary>Returns the stored submission with this name.</summary>
    public Submission? GetChildSubmission(string name) => StoredSubmissions.FirstOrDefault(submission => submission.Node.Name == name);

    /// <summary>Puts the submissions into all holders that they belong in.</summary>
    public void SubmitSubmissions()
    {
        foreach (var submission in StoredSubmissions.ToArray()) submission.SubmitTo(GetHoldersFor(submission));
    }

    /// <summary>Takes the submissions out of all holders.</summary>
    public void CollectSubmissions()
    {
        foreach (var submission in GetSubmissions()) submission.Collect();
    }

    /// <summary>Returns the holders whose address the submission lists, and those that list the submission's address.</summary>
    public List<Holder> GetHoldersFor(Submission submission)
    {
        List<Holder> holders = [];
        foreach (var (holderName, space) in submission.Addresses)
            if (AvatarPiece?.AvatarControl?.GetAvatarComponent(space) is { } component) holders.AddRange(component.GetHolders(holderName));
        foreach (var holder in Avatar.AllBelow<Holder>())
            if (holder.Addresses.Contains(submission.OwnAddress)) holders.AddUnique(holder);
        return holders;
    }

    internal bool HasSubmissionFor(Holder holder) => StoredSubmissions.Any(submission => submission.BelongsIn(holder));

    protected override void OnCreated()
    {
        AvatarPiece = Node.GetAbove<AvatarComponent>();
        AddNewSubmissions();
    }

    protected override void OnParentChanged() => AvatarPiece = Node.GetAbove<AvatarComponent>();

    protected override void OnChildrenChanged() => AddNewSubmissions();

    /// <summary>Turns all children into submissions of this piece.</summary>
    private void AddNewSubmissions()
    {
        foreach (var child in Node.Children.ToArray())
        {
            if (child.Get<Submission>() != null) continue;
            child.Add(new Submission());
            child.Active = false;
        }
        foreach (var submission in StoredSubmissions) submission.SubmissionManager = this;
    }
}
