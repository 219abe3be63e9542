using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Second names for members that show part of one avatar piece in another, such as long hair behind the shoulders of the body. The part is called a
/// "submission", and the place for it in the other piece a "holder".
/// </summary>
public static class SubmissionNames
{
    extension(AvatarPiece piece)
    {
        public void SubmitSubmissions() => piece.SubmitOwnParts();
        public void CollectSubmissions() => piece.TakeBackOwnParts();
        public void AcquireSubmissions() => piece.RequestPartsOfOthers();
        public void ReturnSubmissions() => piece.ReturnPartsOfOthers();
    }

    extension(Submission part)
    {
        /// <summary>Destroys a copy of a part.</summary>
        public static void Kill(Stagenode node) => node.DestroyNow();

        /// <summary>Whether the part asks to be put into this holder.</summary>
        public bool IsHolder(Holder holder) => part.Names(holder);

        /// <summary>Stores in the part which holder it's in. Returns nothing.</summary>
        public void GetHolderPath() => part.RememberHolder();
    }

    extension(Holder holder)
    {
        /// <summary>Whether the holder asks for this part.</summary>
        public bool IsSubmission(Submission part) => holder.Names(part);
    }

    extension(Holder.SubmissionAddress address)
    {
        public bool IsSubmission(Submission part) => address.Names(part);
    }
}
