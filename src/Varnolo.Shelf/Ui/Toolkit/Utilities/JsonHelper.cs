using Newtonsoft.Json;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Wraps arrays in a JSON object, for formats that need one.</summary>
internal static class JsonHelper
{
    private sealed record Wrapper<T>(T[]? Items);

    public static string ToJson<T>(T[] array) => JsonConvert.SerializeObject(new Wrapper<T>(array), Formatting.None);

    public static T[] FromJson<T>(string text) => JsonConvert.DeserializeObject<Wrapper<T>>(text)?.Items ?? [];
}
