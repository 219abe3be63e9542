using Varnolo.Art;
using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>Who sits opposite in ordinary levels. Each face plays in one style for good, so that players come to know them.</summary>
public static class Faces
{
    public static readonly string[] Styles = [BotProfileNames.LegacyBot, "chaserBot", "raiderBot", "carefulBot"];

    /// <summary>Neighbours on the map never look alike, nor do they play alike.</summary>
    public static string GetFace(int level) => Character.Opponents[GetIndex(level)].Id;

    public static string GetStyle(int level) => Styles[GetIndex(level) % Styles.Length];

    private static int GetIndex(int level) => level * 7 % Character.Opponents.Length;
}
