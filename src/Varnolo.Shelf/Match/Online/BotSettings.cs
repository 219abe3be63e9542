using Newtonsoft.Json;

namespace Varnolo.Match.Online;

/// <summary>The possible levels of a bot: a base level and the range of offsets from it.</summary>
internal sealed record BotSettings(
    [property: JsonProperty("baseLevel")] int BaseLevel,
    [property: JsonProperty("levelOffsetMin")] int LevelOffsetMin,
    [property: JsonProperty("levelOffsetMax")] int LevelOffsetMax);
