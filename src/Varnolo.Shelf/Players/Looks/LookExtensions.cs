using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Looks;

/// <summary>Members of <see cref="Look"/> that the game doesn't use.</summary>
internal static class LookExtensions
{
    extension(Look look)
    {
        /// <summary>Returns those of the pieces that the avatar doesn't wear.</summary>
        public List<AvatarComponent> GetInvalidComponents(List<AvatarComponent> components) => MercU.Exclude(components, look.GetAvatarComponents());

        /// <summary>Adds the first default ware of this kind if the list is empty.</summary>
        public static void FillInDefaults<T>(List<Ware> wares, IEnumerable<Ware> defaults) where T : class
        {
            if (wares.Count == 0 && defaults.FirstOrDefault(static ware => ware.HasContent<T>()) is { } ware) wares.Add(ware);
        }
    }
}
