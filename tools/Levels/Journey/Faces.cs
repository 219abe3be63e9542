using Varnolo.Art.Avatars;
using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>Who sits opposite in ordinary levels. Each face plays in one style for good, so that players come to know them.</summary>
public static class Faces
{
    /// <summary>So far the first opponents keep to themselves.</summary>
    private const int LastAmongFriends = 200;

    public static readonly string[] Styles = [BotProfileNames.LegacyBot, "chaserBot", "raiderBot", "carefulBot"];

    /// <summary>Neighbours on the map never look alike, nor do they play alike.</summary>
    public static string GetFace(int level)
    {
        var index = GetIndex(level);
        if (level <= LastAmongFriends) return Cast.Opponents[index].Id;
        // Whoever comes later plays like the one whose place it was.
        return Cast.Newcomers[index + Cast.Opponents.Length * ((level - LastAmongFriends - 1) / Cast.Opponents.Length % (Cast.Newcomers.Length / Cast.Opponents.Length))].Id;
    }

    public static string GetStyle(int level) => Styles[GetIndex(level) % Styles.Length];

    private static int GetIndex(int level) => level * 7 % Cast.Opponents.Length;
}
