using Newtonsoft.Json;

namespace Varnolo.Match.Online;

/// <summary>Which levels a bot may have: a first one, and how far it may lie from it.</summary>
internal sealed record BotSettings(
    [property: JsonProperty("baseLevel")] int BaseLevel,
    [property: JsonProperty("levelOffsetMin")] int LevelOffsetMin,
    [property: JsonProperty("levelOffsetMax")] int LevelOffsetMax);
