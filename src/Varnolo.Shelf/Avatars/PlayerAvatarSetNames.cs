using Varnolo.Art.Avatars;
using Varnolo.Players.Looks;

namespace Varnolo.Avatars;

public static class PlayerAvatarSetNames
{
    extension(PlayerAvatarSet set)
    {
        public static string VersusPlayerExpression => Expressions.VersusPlayer;
        public static string VersusOpponnentExpression => Expressions.VersusOpponent;

        /// <summary>The visible slot. If both are visible after a match, the winner's.</summary>
        public PlayerAvatar? ShowingMainPlayerAvatar => set.VisibleSlots.FirstOrDefault();

        /// <summary>The visible slot, or null if both are visible.</summary>
        public PlayerAvatar? ShowingOnePlayerAvatar => set.VisibleSlots is [var only] ? only : null;

        /// <summary>The slot that isn't visible, or null if both are.</summary>
        public PlayerAvatar? HiddenPlayerAvatar => Array.Find([set.PlayerAvatar, set.OpponentAvatar], slot => !set.VisibleSlots.Contains(slot));

        /// <summary>The template that the current backdrop was created from.</summary>
        public Backdrop? ActiveBackdropStagemold => set.ActiveBackdropTemplate;
    }
}
