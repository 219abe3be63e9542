using Varnolo.Online;

namespace Varnolo.Ui.Parts;

/// <summary>Says why nobody online answers.</summary>
internal static class OnlineTrouble
{
    /// <summary>Whoever has named a server himself may only have mistyped it, and is told which one is silent.</summary>
    /// <param name="otherwise">For everybody else.</param>
    public static CombinedText Explain(CombinedText otherwise) => OnlineOptions.Current.Server is { } server
        ? Phrases.FriendsServerAway(CombinedText.Untranslated(string.Join(", ", server.Addresses.Select(static address => address.Authority))))
        : otherwise;
}
