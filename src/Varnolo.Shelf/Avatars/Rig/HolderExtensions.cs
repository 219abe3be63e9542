using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="Holder"/> that the game doesn't use.</summary>
internal static class HolderExtensions
{
    extension(Holder holder)
    {
        /// <summary>Adds the part to the list of parts that this holder asks for.</summary>
        public void AddSubmissionToHolder(Submission submission) =>
            holder.Addresses.AddUnique(new(submission.Node.Name, submission.Node.GetAbove<AvatarComponent>()?.Space ?? ""));

        /// <summary>Puts a copy of the part into this holder, without moving it on the screen.</summary>
        public void AddHolderToSubmission(Submission submission)
        {
            if (submission.HasSubmittedTo(holder)) return;
            submission.SubmitTo([holder]);
            var copy = holder.Node.Children[^1];
            BlendEnd.GetWorld(submission.Node).ApplyInWorld(copy);
        }
    }
}
