using Varnolo.Online;

namespace Varnolo.Players.Profiles;

/// <summary>The rules for players' names. Names must be plain text on one line, because other players see them.</summary>
public static class Usernames
{
    public const int MinLength = 3, MaxLength = PlayerNames.MaxLength;

    internal const string Forbidden = "<>#$&\"\\/{}[]";

    /// <summary>Trims the name that a player has entered. Returns null if it isn't valid.</summary>
    public static string? Read(string typed)
    {
        var name = typed.Trim();
        var isValid = name.Length is >= MinLength and <= MaxLength
            && !name.Any(Forbidden.Contains)
            && PlayerNames.IsReadable(name)
            && Profanity.Mask(name) == name;
        return isValid ? name : null;
    }
}
