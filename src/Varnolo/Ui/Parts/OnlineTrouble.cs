using Varnolo.Online;

namespace Varnolo.Ui.Parts;

/// <summary>Explains why the online services don't respond.</summary>
internal static class OnlineTrouble
{
    /// <summary>Returns the explanation. It names the address of the player's own server, because they may have mistyped it.</summary>
    /// <param name="otherwise">The text for players who haven't entered an address.</param>
    public static CombinedText Explain(CombinedText otherwise) => OnlineOptions.Current.FriendsServer is { } server
        ? Phrases.FriendsServerAway(CombinedText.Untranslated(string.Join(", ", server.Addresses.Select(static address => address.Authority))))
        : otherwise;
}
