using Varnolo.Art.Avatars;
using Varnolo.Players.Looks;

namespace Varnolo.Avatars;

/// <summary>Ways to ask a <see cref="PlayerAvatarSet"/> which of its two avatars is visible, and other names for expressions and the backdrop.</summary>
public static class PlayerAvatarSetNames
{
    extension(PlayerAvatarSet set)
    {
        public static string VersusPlayerExpression => Expressions.VersusPlayer;

        /// <summary>The opponent's expression before a match. The name is misspelt.</summary>
        public static string VersusOpponnentExpression => Expressions.VersusOpponent;

        /// <summary>The visible avatar. If both are visible, as after a match, the winner's.</summary>
        public PlayerAvatar? ShowingMainPlayerAvatar => set.VisibleSlots.FirstOrDefault();

        /// <summary>The visible avatar, or null if both are visible.</summary>
        public PlayerAvatar? ShowingOnePlayerAvatar => set.VisibleSlots is [var only] ? only : null;

        /// <summary>The avatar that isn't visible, or null if both are.</summary>
        public PlayerAvatar? HiddenPlayerAvatar => Array.Find([set.PlayerAvatar, set.OpponentAvatar], slot => !set.VisibleSlots.Contains(slot));

        /// <summary>The template that the current backdrop was created from.</summary>
        public Backdrop? ActiveBackdropStagemold => set.ActiveBackdropTemplate;
    }
}
