using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Looks;

/// <summary>The gender that an avatar item is made for. Neutral items suit everyone.</summary>
internal enum Gender { Neutral = 0, Male = 1, Female = 2 }

/// <summary>Declares the gender that an avatar item is made for. On a body, declares the body's own gender.</summary>
internal sealed class GenderDeclaration(Gender gender) : Stagelet
{
    public Gender Gender { get; } = gender;
}

internal static class GenderExtensions
{
    extension(Look look)
    {
        /// <summary>The gender of the first item that declares one, or neutral.</summary>
        public Gender Gender
        {
            get
            {
                var declaredGender = look.GetAvatarComponents().Select(FindGender).FirstOrDefault(static gender => gender != null);
                return declaredGender ?? Gender.Neutral;
            }
        }
    }

    extension(IOrderedEnumerable<Ware> wares)
    {
        /// <summary>Sorts items for sale: first those made for the look's gender, then the neutral ones.</summary>
        public IOrderedEnumerable<Ware> ThenByGender(Look look)
        {
            var lookGender = look.Gender;
            return wares
                .ThenByDescending(ware => GetItemGender(ware) == lookGender)
                .ThenByDescending(static ware => GetItemGender(ware) == Gender.Neutral);
        }
    }

    /// <summary>Returns the gender that an avatar item is made for, or null if the ware isn't one.</summary>
    private static Gender? GetItemGender(Ware ware)
    {
        var piece = ware.GetContent<AvatarComponent>();
        if (piece == null) return null;
        return FindGender(piece) ?? Gender.Neutral;
    }

    private static Gender? FindGender(AvatarComponent piece) => piece.Node.Get<GenderDeclaration>()?.Gender;
}
