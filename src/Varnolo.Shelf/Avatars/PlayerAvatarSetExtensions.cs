using Varnolo.Art.Avatars;
using Varnolo.Players.Looks;

namespace Varnolo.Avatars;

/// <summary>Members of <see cref="PlayerAvatarSet"/> that the game doesn't use.</summary>
public static class PlayerAvatarSetExtensions
{
    extension(PlayerAvatarSet set)
    {
        /// <summary>The visible avatar or, after a match, the winner's.</summary>
        public PlayerAvatar? ShowingMainPlayerAvatar => set.VisibleSlots.FirstOrDefault();

        /// <summary>The visible avatar, or null if both are visible.</summary>
        public PlayerAvatar? ShowingOnePlayerAvatar => set.VisibleSlots is [var only] ? only : null;

        /// <summary>The avatar that isn't visible, or null if both are.</summary>
        public PlayerAvatar? HiddenPlayerAvatar => Array.Find([set.PlayerAvatar, set.OpponentAvatar], slot => !set.VisibleSlots.Contains(slot));

        // Former names:
        public Backdrop? ActiveBackdropStagemold => set.ActiveBackdrop;
        public static string VersusPlayerExpression => Expressions.VersusPlayer;
        public static string VersusOpponnentExpression => Expressions.VersusOpponent;
    }
}
