using Varnolo.Config;

namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="PlayerProfile"/> that the game doesn't use.</summary>
internal static partial class PlayerProfileExtensions
{
    extension(PlayerProfile profile)
    {
        public void StarBoxOpened() => profile.RememberOpenedStarChest();

        public void TryForcePerkToPlayer(AssetRepository assets) => profile.GivePerkOfStarChest(assets);
    }
}
