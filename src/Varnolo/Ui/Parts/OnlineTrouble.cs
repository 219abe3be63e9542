using Varnolo.Online;

namespace Varnolo.Ui.Parts;

/// <summary>Explains why the online services don't respond.</summary>
internal static class OnlineTrouble
{
    /// <summary>Players may have mistyped the address of their own server, so the text names the one that is silent.</summary>
    /// <param name="otherwise">The text for all other players.</param>
    public static CombinedText Explain(CombinedText otherwise) => OnlineOptions.Current.Server is { } server
        ? Phrases.FriendsServerAway(CombinedText.Untranslated(string.Join(", ", server.Addresses.Select(static address => address.Authority))))
        : otherwise;
}
