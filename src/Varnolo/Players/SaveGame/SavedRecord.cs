/*
 * Parses a record's JSON so that callers choose the fallback: null or empty text gives null
 * silently, a JsonException is logged and gives null, and other exceptions reach the caller.
 */
using Newtonsoft.Json;
using Varnolo.Core.Files;

namespace Varnolo.Players.SaveGame;

internal static class SavedRecord
{
    /// <summary>Parses a record. Returns null if the text isn't valid.</summary>
    public static T? Read<T>(string? text) where T : class
    {
        try
        {
            return string.IsNullOrEmpty(text) ? null : JsonText.Read<T>(text);
        }
        catch (JsonException exception)
        {
            Log.Error($"[{typeof(T).Name}] The saved text is invalid: {exception.Message}");
            return null;
        }
    }
}
