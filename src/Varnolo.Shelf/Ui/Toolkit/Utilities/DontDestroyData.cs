/*
 * Stores values by string key in a single instance, which Awake registers and other code reaches
 * through Instance.
 */
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Keeps values when the scene changes. The first instance survives; others remove their node.</summary>
internal sealed class DontDestroyData : Stagelet
{
    private readonly Dictionary<string, object?> _values = [];

    public static DontDestroyData? Instance { get => field.OnStage(); private set; }

    public void Set(string key, object? value) => _values[key] = value;

    /// <summary>
    /// A missing key and a value of another type both give the default: an int 5 read as long
    /// yields 0.
    /// </summary>
    public T? GetValue<T>(string key) => _values.GetValueOrDefault(key) is T value ? value : default;

    protected override void Awake()
    {
        if (Instance != null)
        {
            Node.DestroyNow();
            // Skips the registration below, so Instance keeps the earlier object and its values.
            return;
        }
        Instance = this;
        Node.SurviveSceneLoads();
    }
}
