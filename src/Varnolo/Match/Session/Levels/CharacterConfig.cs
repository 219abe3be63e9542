/*
 * Finds an opponent's wares and traits by character ID, in a table that LevelTable fills from
 * config data. On load, the base class takes the rows from GetRows and indexes them by GetKey;
 * GetCharacterConfig then reads that index, and a miss is logged and answered by CreateFallback.
 * Before the first load the index is empty, so a lookup gives the fallback even for an ID that the
 * data contains.
 */
using Newtonsoft.Json;
using Varnolo.Avatars.Rig;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

public interface ICharacterConfigProvider : IRemoteConfigDataProvider<CharacterConfigData>
{
    CharacterConfigItem GetCharacterConfig(string? characterId);
    IReadOnlyList<CharacterConfigItem> GetAllCharacters();
}

public sealed class CharacterConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("characters")] public List<CharacterConfigItem>? Characters { get; init; }
}

/// <summary>The appearance of an opponent.</summary>
public sealed class CharacterConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("characterId")] public string? CharacterId { get; init; }
    [JsonProperty("wares")] public List<string>? Wares { get; init; }
    [JsonProperty("traits")] public List<TraitData>? Traits { get; init; }
}

internal sealed class CharacterConfig : LevelTable<CharacterConfig, CharacterConfigData, CharacterConfigItem>, ICharacterConfigProvider
{
    private CharacterConfig() : base("CharacterConfig", remoteKey: "characterConfig", subject: "character") { }

    public CharacterConfigItem GetCharacterConfig(string? characterId) => Get(characterId);

    public IReadOnlyList<CharacterConfigItem> GetAllCharacters() => GetAll();

    protected override List<CharacterConfigItem>? GetRows(CharacterConfigData data) => data.Characters;

    protected override string? GetKey(CharacterConfigItem row) => row.CharacterId;

    /// <summary>
    /// Wares and Traits are empty lists here, but can be null in a loaded row that omits them, so
    /// callers must handle both.
    /// </summary>
    protected override CharacterConfigItem CreateFallback(string key) => new() { CharacterId = key, Wares = [], Traits = [] };
}
