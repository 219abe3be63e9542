using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>What avatars and their parts can do besides what the game needs. Mostly for avatar editors, which aren't part of this repository.</summary>
internal static class AvatarExtensions
{
    extension(AvatarControl avatar)
    {
        /// <summary>Disconnects all pieces from each other.</summary>
        public void SeparateAll()
        {
            foreach (var component in avatar.GetAvatarComponents()) component.Separate();
        }
    }

    extension(AvatarPiece piece)
    {
        /// <summary>Returns the names of the nodes from the avatar's root to this piece, separated by slashes.</summary>
        public string GetPath()
        {
            List<string> names = [];
            for (var ancestor = piece.Node; ancestor != null && ancestor != piece.AvatarControl?.Node; ancestor = ancestor.Parent)
                names.Insert(0, ancestor.Name);
            return string.Join('/', names);
        }
    }

    extension(Attach attach)
    {
        /// <summary>Tells avatar editors not to record the node's pose, because the followed node determines it.</summary>
        public bool DoNotRecord() => true;
    }

    extension(Holder holder)
    {
        /// <summary>Adds the submission's address to those that belong in this holder.</summary>
        public void AddSubmissionToHolder(Submission submission) =>
            holder.Addresses.AddUnique(new(submission.Node.Name, submission.Node.GetAbove<AvatarComponent>()?.Space ?? ""));

        /// <summary>Puts a copy of the submission into this holder, at the place where the submission is now.</summary>
        public void AddHolderToSubmission(Submission submission)
        {
            if (submission.HasSubmittedTo(holder)) return;
            submission.SubmitTo([holder]);
            var copy = holder.Node.Children[^1];
            BlendEnd.GetWorld(submission.Node).ApplyInWorld(copy);
        }
    }

    extension(Expression expression)
    {
        /// <summary>Identifies the expression's clip among those of all expressions.</summary>
        public string AnimationName => $"{expression.Type}_{expression.ClipName ?? "null"}";
    }

    extension(RenderIndexSet order)
    {
        public IReadOnlyList<RenderIndexValue> RenderIndexValues => order.GetIndexSpaces().ConvertAll(static space => new RenderIndexValue(space));

        /// <summary>Returns the lowest and the highest sorting order of the space, as limits for a slider in avatar editors.</summary>
        public (float Low, float High) GetSortingIndexRange(string space)
        {
            var index = order.GetSortingIndex(space);
            return (index - order.IndexInterval / 2, index + order.IndexInterval / 2 - 1);
        }

        /// <summary>Throws an exception that names an unknown space.</summary>
        public void HandleUnfoundSpace(string space) => throw new ArgumentException($"Unimplemented space: {space}");
    }
}

/// <summary>A space in the drawing order.</summary>
public readonly record struct RenderIndexValue(string Space);
