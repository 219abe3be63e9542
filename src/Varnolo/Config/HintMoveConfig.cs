using Newtonsoft.Json;

namespace Varnolo.Config;

public interface IHintMoveConfigProvider : IRemoteConfigDataProvider<HintMoveConfigData>
{
    /// <summary>Returns the first row for this level, or null.</summary>
    HintMoveLevelConfig? GetLevel(int level);
}

/// <summary>When a level hints at the best move.</summary>
public sealed class HintMoveLevelConfig
{
    [JsonProperty("level")] public int Level { get; set; }

    /// <summary>The maximum number of hints in one match.</summary>
    [JsonProperty("frequency")] public int Frequency { get; set; }

    /// <summary>The idle time before a hint, in seconds.</summary>
    [JsonProperty("delay")] public float Delay { get; set; }
}

public sealed class HintMoveConfigData : IValidatedConfigData
{
    [JsonProperty("levels")] public HintMoveLevelConfig[] Levels { get; set; } = [];

    public bool ValidateData() => Levels.Length > 0 && !Levels.Contains(null);
}

internal sealed class HintMoveConfig : RemoteConfig<HintMoveConfig, HintMoveConfigData>, IHintMoveConfigProvider
{
    private HintMoveConfig() { }

    protected override string DataPath => "Data/HintMove";
    protected override string RemoteConfigPath => "hintmove";

    public HintMoveLevelConfig? GetLevel(int level) => Array.Find(Data.Levels, row => row.Level == level);
}
