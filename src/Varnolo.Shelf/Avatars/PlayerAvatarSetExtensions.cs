using Varnolo.Art.Avatars;
using Varnolo.Players.Looks;

namespace Varnolo.Avatars;

/// <summary>Members of <see cref="PlayerAvatarSet"/> that the game doesn't use.</summary>
public static class PlayerAvatarSetExtensions
{
    extension(PlayerAvatarSet set)
    {
        /// <summary>One slot or, after a match, both: the winner's and then the loser's.</summary>
        internal PlayerAvatar[] VisibleSlots => set.Phase switch
        {
            AvatarPhase.Player => [set.PlayerAvatar],
            AvatarPhase.Opponent or AvatarPhase.Versus => [set.OpponentAvatar],
            AvatarPhase.PlayerVictory => [set.PlayerAvatar, set.OpponentAvatar],
            _ => [set.OpponentAvatar, set.PlayerAvatar],
        };

        /// <summary>The visible avatar or, after a match, the winner's.</summary>
        public PlayerAvatar? ShowingMainPlayerAvatar => set.VisibleSlots.FirstOrDefault();

        /// <summary>The visible avatar, or null if both are visible.</summary>
        public PlayerAvatar? ShowingOnePlayerAvatar => set.VisibleSlots is [var only] ? only : null;

        /// <summary>The avatar that isn't visible, or null if both are.</summary>
        public PlayerAvatar? HiddenPlayerAvatar => Array.Find([set.PlayerAvatar, set.OpponentAvatar], slot => !set.VisibleSlots.Contains(slot));

        /// <summary>The visible backdrop. This is the shared template, which isn't on a node.</summary>
        public Backdrop? ActiveBackdrop => set.Backdrop.Current;

        /// <summary>The next backdrop while it's fading in, otherwise null. Also a template without a node.</summary>
        public Backdrop? TransitioningBackdrop => set.Backdrop.Next;

        // Former names:
        public Backdrop? ActiveBackdropStagemold => set.ActiveBackdrop;
        public static string VersusPlayerExpression => Expressions.VersusPlayer;
        public static string VersusOpponnentExpression => Expressions.VersusOpponent;
    }

    extension(PlayerAvatar slot)
    {
        /// <summary>Whether this is the first of the visible slots.</summary>
        public bool IsShowing => slot.PlayerAvatarSet.VisibleSlots is [var first, ..] && first == slot;

        /// <summary>Whether this is the only visible slot.</summary>
        public bool IsShowingOnly => slot.PlayerAvatarSet.VisibleSlots is [var only] && only == slot;
    }
}
