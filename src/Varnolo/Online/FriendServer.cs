using Stagix;
using Varnolo.Core;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>
/// Determines the server for playing with others. In order of precedence: the one that the game was started with, the one that the
/// player has entered, and the one that the game was built for. A new address takes effect at the next start.
/// </summary>
public static class FriendServer
{
    private const string Key = "FriendServer", BuildKey = "ServerAddress";

    /// <summary>The address that the player has entered. Empty if there is none.</summary>
    public static string Read(Stageprefs prefs)
    {
        var address = prefs.GetString(Key);
        // Earlier versions also saved 0.0.0.0, which no game can connect to.
        return ServerAddress.Parse(address) == null ? "" : address;
    }

    /// <returns>False if the text isn't an address. An empty text removes the server.</returns>
    public static bool TrySave(Stageprefs prefs, string text)
    {
        if (text.Trim().Length > 0 && ServerAddress.Parse(text) == null) return false;
        prefs.Set(Key, text.Trim());
        prefs.Save();
        return true;
    }

    /// <summary>The server that the game was built for. Null if it was started with a cloud file instead, or by a test.</summary>
    internal static ServerAddress? FindOwn(OnlineOptions options, Resources resources) =>
        options is { UsesOwnServer: true, CloudFile: null } ? ServerAddress.Parse(BuildSettings.Read(resources, BuildKey)) : null;

    /// <summary>Adds the servers to the options, unless the game was started with a cloud file.</summary>
    internal static OnlineOptions Find(Stage stage, OnlineOptions options)
    {
        if (options.CloudFile != null) return options;
        var ownServer = FindOwn(options, stage.Resources);
        var friendServer = options.FriendsServer ?? ServerAddress.Parse(Read(stage.Prefs));
        var isOwn = ownServer != null && friendServer?.Addresses.All(ownServer.Addresses.Contains) == true;
        if (isOwn) friendServer = null;
        return options with { OwnServer = ownServer, FriendsServer = friendServer };
    }
}
