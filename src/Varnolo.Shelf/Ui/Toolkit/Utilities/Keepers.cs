using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Wraps arrays in a JSON object, for formats that need one.</summary>
internal static class JsonHelper
{
    private sealed record Wrapper<T>(T[]? Items);

    public static string ToJson<T>(T[] array) => JsonConvert.SerializeObject(new Wrapper<T>(array), Formatting.None);

    public static T[] FromJson<T>(string text) => JsonConvert.DeserializeObject<Wrapper<T>>(text)?.Items ?? [];
}

/// <summary>The numerals for levels. Levels beyond the end of the list are shown as digits.</summary>
public sealed class Numerals(IReadOnlyList<string> numerals) : Singleton
{
    private static Numerals? _instance;

    public static string Get(int index) => _instance?.Find(index) ?? $"{index + 1}";

    public void Initialize() => _instance = this;

    private string? Find(int index) => index >= 0 && index < numerals.Count ? numerals[index] : null;
}

/// <summary>Shows log lines on the screen, for experiments.</summary>
public sealed class Print(Label text) : Stagelet
{
    private static Print? _instance;

    public static void Log(string message)
    {
        if (_instance is { IsDestroyed: false, Node.ActiveInTree: true } print) print.Write(message);
    }

    protected override void Awake() => _instance = this;

    private void Write(string message) => text.Phrase = CombinedText.Untranslated($"{text.Text}\n{message}");
}

/// <summary>Keeps values when the scene changes. The first instance survives; others remove their node.</summary>
internal sealed class DontDestroyData : Stagelet
{
    private readonly Dictionary<string, object?> _values = [];

    public static DontDestroyData? Instance { get => field.OnStage(); private set; }

    public void Set(string key, object? value) => _values[key] = value;

    public T? GetValue<T>(string key) => _values.GetValueOrDefault(key) is T value ? value : default;

    protected override void Awake()
    {
        if (Instance != null)
        {
            Node.DestroyNow();
            return;
        }
        Instance = this;
        Node.SurviveSceneLoads();
    }
}

/// <summary>Runs routines for objects that aren't components.</summary>
internal sealed class StagerunHelperClass : Stagelet
{
    public static StagerunHelperClass? Instance { get => field.OnStage(); private set; }

    protected override void Awake() => Instance = this;
}

/// <summary>Prevents drags from reaching anything behind it.</summary>
internal sealed class SwipeOperator : Stagelet, IPointerDrag
{
    public void OnDrag(Pointer pointer) { }
}

/// <summary>Marks groups of parameters that a tool for game settings can enable and disable.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
internal sealed class EnableParametersAttribute : Attribute;

/// <summary>Marks values that a tool can find automatically.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
internal sealed class AcquireAttribute : Attribute;
