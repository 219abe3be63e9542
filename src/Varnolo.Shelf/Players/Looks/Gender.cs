using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Looks;

/// <summary>For whom a piece is made. Neutral ones fit everybody.</summary>
internal enum Gender { Neutral = 0, Male = 1, Female = 2 }

/// <summary>Stands beside an avatar's piece and says for whom it is; a body says whose it is.</summary>
internal sealed class GenderDeclaration(Gender gender) : Stagelet
{
    public Gender Gender { get; } = gender;
}

internal static class GenderExtensions
{
    extension(Look look)
    {
        /// <summary>That of the first piece that declares one.</summary>
        public Gender Gender => look.GetAvatarComponents().Select(Find).FirstOrDefault(static gender => gender != null) ?? Gender.Neutral;
    }

    extension(IOrderedEnumerable<Ware> wares)
    {
        /// <summary>For a stock: first what is made for the look, then what fits everybody.</summary>
        public IOrderedEnumerable<Ware> ThenByGender(Look look)
        {
            var own = look.Gender;
            return wares.ThenBy(ware => ware.GetContent<AvatarComponent>() is { } piece ? Rank(Find(piece) ?? Gender.Neutral) : 2);

            int Rank(Gender made) => made == own ? 0 : made == Gender.Neutral ? 1 : 2;
        }
    }

    private static Gender? Find(AvatarComponent piece) => piece.Node.Get<GenderDeclaration>()?.Gender;
}
