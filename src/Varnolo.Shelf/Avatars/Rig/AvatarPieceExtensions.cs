namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="AvatarPiece"/> that the game doesn't use.</summary>
internal static class AvatarPieceExtensions
{
    extension(AvatarPiece piece)
    {
        /// <summary>Returns the path from the avatar's root to this piece: the names of the nodes, separated by slashes.</summary>
        public string GetPath()
        {
            List<string> names = [];
            for (var ancestor = piece.Node; ancestor != null && ancestor != piece.AvatarControl?.Node; ancestor = ancestor.Parent)
                names.Insert(0, ancestor.Name);
            return string.Join('/', names);
        }

        /// <summary>The first step of <see cref="Embed"/>, for avatar editors that only need this one.</summary>
        public void InitializeComponent() => piece.AttachTargets();
    }
}
