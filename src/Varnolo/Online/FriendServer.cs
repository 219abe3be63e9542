using Stagix;
using Varnolo.Core;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>
/// Where the player meets others: at the server that the game was started with, else at the one that he has named, else at
/// the one that it was built for. A new one counts from the next start.
/// </summary>
public static class FriendServer
{
    private const string Key = "FriendServer", BuildKey = "ServerAddress";

    /// <summary>What the player has typed; empty for none.</summary>
    public static string Read(Stageprefs prefs) => prefs.GetString(Key) ?? "";

    /// <returns>False for what is no address; an empty text forgets the server.</returns>
    public static bool TryKeep(Stageprefs prefs, string text)
    {
        if (text.Trim().Length > 0 && ServerAddress.Parse(text) == null) return false;
        prefs.Set(Key, text.Trim());
        prefs.Save();
        return true;
    }

    /// <summary>The server that the game was built for, unless it was started with a file in its place.</summary>
    internal static ServerAddress? FindOwn(OnlineOptions options, Resources resources) =>
        options.CloudFile == null ? ServerAddress.Parse(BuildSettings.Read(resources, BuildKey)) : null;

    internal static OnlineOptions Find(Stage stage, OnlineOptions options)
    {
        if (options.CloudFile != null) return options;
        var own = FindOwn(options, stage.Resources);
        var server = options.Server ?? ServerAddress.Parse(Read(stage.Prefs));
        return options with { OwnServer = own, Server = own != null && server?.Addresses.All(own.Addresses.Contains) == true ? null : server };
    }
}
