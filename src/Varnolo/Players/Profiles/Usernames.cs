using Varnolo.Online;

namespace Varnolo.Players.Profiles;

/// <summary>The rules for players' names. Other players see them, so they must be plain text on one line.</summary>
public static class Usernames
{
    public const int MinLength = 3, MaxLength = PlayerNames.MaxLength;

    internal const string Forbidden = "<>#$&\"\\/{}[]";

    /// <summary>Returns the name without white space around it, or null if it isn't valid.</summary>
    public static string? Read(string typed)
    {
        var name = typed.Trim();
        return name.Length is >= MinLength and <= MaxLength
                && !name.Any(Forbidden.Contains)
                && PlayerNames.IsReadable(name)
                && Profanity.Mask(name) == name
            ? name
            : null;
    }
}
