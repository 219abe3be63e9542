using Varnolo.Online;

namespace Varnolo.Players.Profiles;

/// <summary>What players may call themselves. Others read the name, so it is plain text on one line.</summary>
public static class Usernames
{
    public const int MinLength = 3, MaxLength = PlayerNames.MaxLength;

    internal const string Forbidden = "<>#$&\"\\/{}[]";

    /// <summary>The name without white space around it; null when it cannot be one.</summary>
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
