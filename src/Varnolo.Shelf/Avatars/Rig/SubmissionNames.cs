using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The names by which avatar editors call members that have to do with parts of other pieces.</summary>
public static class SubmissionNames
{
    extension(AvatarPiece piece)
    {
        public void CollectSubmissions() => piece.TakeBackOwnParts();
        public void SubmitSubmissions() => piece.SubmitOwnParts();
        public void AcquireSubmissions() => piece.RequestPartsOfOthers();
        public void ReturnSubmissions() => piece.ReturnPartsOfOthers();
    }

    extension(Submission part)
    {
        /// <summary>Destroys a copy of a part.</summary>
        public static void Kill(Stagenode node) => node.DestroyNow();

        public bool IsHolder(Holder holder) => part.Names(holder);

        /// <summary>Makes the part name the holder that it's in.</summary>
        public void GetHolderPath() => part.RememberHolder();
    }

    extension(Holder holder)
    {
        public bool IsSubmission(Submission part) => holder.Names(part);
    }

    extension(Holder.SubmissionAddress address)
    {
        public bool IsSubmission(Submission part) => address.Names(part);
    }
}
