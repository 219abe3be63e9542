using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;

namespace Varnolo.Online;

/// <summary>The saves on this machine. They show whether the game has been played here before, and under which ID.</summary>
internal static class LocalSaves
{
    // Read the old save format first, because its file always contains the player's id.
    private static readonly string[] FileNames = ["gamestate.json", "localFileSave.json"];

    /// <summary>Whether there are any saves in the folder.</summary>
    public static bool Exist(string folder) => FindFiles(folder).Any(static file => file.Exists);

    /// <summary>Returns the player's id from the saves. Null if none of them contains a valid one.</summary>
    public static string? ReadPlayerId(string folder)
    {
        foreach (var file in FindFiles(folder))
            if (ReadPlayerId(file) is { } id) return id;
        return null;
    }

    private static IEnumerable<GuardedFile> FindFiles(string folder) => FileNames.Select(name => new GuardedFile(Path.Combine(folder, name)));

    /// <summary>Reads the player's id from a save. If the save doesn't contain it, tries the previous version.</summary>
    private static string? ReadPlayerId(GuardedFile file) => ParsePlayerId(file.Read().Text) ?? ParsePlayerId(file.RejectNewest().Text);

    private static string? ParsePlayerId(string? save)
    {
        if (save == null) return null;
        try
        {
            // Only read the top-level property, because nested ones may contain someone else's id.
            return PlayerIdentity.Validate(JObject.Parse(save).Value<string>("playerId"));
        }
        catch (Exception exception) when (exception is JsonException or InvalidCastException)
        {
            return null;
        }
    }
}
