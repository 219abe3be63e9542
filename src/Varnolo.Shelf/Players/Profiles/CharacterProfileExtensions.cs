using Varnolo.Players.Looks;

namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="CharacterProfile"/> and its subclasses that the game doesn't use.</summary>
internal static class CharacterProfileExtensions
{
    extension(CharacterProfile profile)
    {
        /// <summary>Creates a skill level. It only depends on the parameters, which <see cref="SkillLevel"/> explains, and not on the character.</summary>
        public SkillLevel GetSkillLevel(
            float difficulty, int boostScoreDifference, float boostScoreAmount, int powerupsStoreCountDifferenceThreshold) =>
            new(difficulty, boostScoreDifference, boostScoreAmount, powerupsStoreCountDifferenceThreshold);
    }

    extension(NodeCharacterProfile profile)
    {
        /// <summary>Sets the level and the look, and leaves the avatar's view unchanged.</summary>
        public void BuildFrom(int level, Look look)
        {
            profile.Level = level;
            profile.BuildFrom(look, profile.GetAvatarView());
        }
    }
}
