using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Utilities;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;

namespace Varnolo.Match.Session.Sagas;

/// <summary>
/// The levels of a map: the opponent at each of them, and the player's progress. A level is a node on the map, and its opponent is called a character or a
/// challenger.
/// </summary>
/// <param name="progressStorageId">The ID under which the progress is saved.</param>
/// <param name="bosses">The bosses that the tables refer to.</param>
public sealed class CharacterNodeManager(string progressStorageId, IReadOnlyList<MainCharacterProfile> bosses, SagaWorld world) : INodeManager
{
    public interface UpdateNodesListener
    {
        void OnUpdateNodes();
    }

    private const string AvatarMold = "character_you_stagemold";

    private readonly Dictionary<(string Boss, int Level), MainCharacterProfile> _bossesAtLevels = [];
    private readonly List<UpdateNodesListener> _updateNodesListeners = [];

    public string ProgressStorageId { get; } = progressStorageId;

    /// <summary>The level whose opponent is shown automatically once it is unlocked, or 0.</summary>
    public int ExpandOnUnlock { get; set; }

    /// <summary>
    /// What the player has seen on the map: levels played, bosses met and boss chests opened. Null until <see cref="InitializeNodes"/> is called.
    /// </summary>
    public CharacterNodeProgressSet? CharacterNodeProgressSet => world.Player.GetCharacterNodeProgressSet(ProgressStorageId);

    /// <summary>The stars of each level. Don't keep the object, because loading replaces it.</summary>
    public SagaProgressionFacade SagaProgressionFacade => world.PlayerState.GetProgress(ProgressStorageId)!;

    public int CurrentChallengerLevel => SagaProgressionFacade.GetNextLevel();

    public void InitializeNodes() => world.Player.MakeCharacterNodeProgressSet(ProgressStorageId);

    /// <summary>Returns the stars that the player has earned in a level, or 0 if they haven't won it yet.</summary>
    public int GetStars(int level) => SagaProgressionFacade.GetStarsForLevel(level);

    public void OpenBossChest(int bossLevel) => CharacterNodeProgressSet!.OpenBossChest(bossLevel);

    /// <summary>Returns the opponent at a level. A boss is the same object each time; other opponents are new objects.</summary>
    public CharacterProfile GetCharacterAtLevel(int level) =>
        world.IsNewLevelFormat ? GetCharacterFromTables(level) : GetCharacterFromSingleTable(level);

    public MainCharacterProfile? GetMainCharacterProfile(string bossId) => bosses.FirstOrDefault(boss => boss.Name == bossId);

    public void AddUpdateNodesListener(UpdateNodesListener listener) => _updateNodesListeners.AddUnique(listener);

    public void RemoveUpdateNodesListener(UpdateNodesListener listener) => _updateNodesListeners.Remove(listener);

    public void TriggerUpdateNodesListeners()
    {
        foreach (var listener in _updateNodesListeners.ToArray()) listener.OnUpdateNodes();
    }

    /// <summary>Returns the boss at this level, or null if there is none. The boss is created the first time.</summary>
    private MainCharacterProfile? GetBoss(string? bossId, int level)
    {
        if (string.IsNullOrEmpty(bossId)) return null;
        if (_bossesAtLevels.TryGetValue((bossId, level), out var existing)) return existing;
        if (GetMainCharacterProfile(bossId) is not { } boss)
        {
            Log.Error($"[CharacterNodeManager] Unknown boss '{bossId}' on level {level}");
            return null;
        }
        var bossAtLevel = boss.At(level);
        _bossesAtLevels[(bossId, level)] = bossAtLevel;
        return bossAtLevel;
    }

    private CharacterProfile GetCharacterFromTables(int level)
    {
        var row = world.Levels.GetLevelConfig(level);
        if (GetBoss(row.BossId, level) is { } boss) return boss;
        var character = string.IsNullOrEmpty(row.CharacterId) ? new CharacterConfigItem() : world.Characters.GetCharacterConfig(row.CharacterId);
        var look = new Look(character.Wares ?? [], character.Traits ?? (IEnumerable<TraitData>)[], world.Assets);
        return CreateCharacter(level, Cast.Find(row.CharacterId)?.Id ?? "", look, row.Backdrop);
    }

    private CharacterProfile GetCharacterFromSingleTable(int level)
    {
        var row = world.LevelParameters.GetLevelParameters(level);
        if (GetBoss(row.BossId, level) is { } boss) return boss;
        return CreateCharacter(level, characterId: "", new Look(row.Wares, row.Traits, world.Assets), row.Backdrop);
    }

    private static NodeCharacterProfile CreateCharacter(int level, string characterId, Look look, string? backdrop)
    {
        var profile = new NodeCharacterProfile { Level = level, CharacterId = characterId };
        profile.BuildFrom(look, new AvatarView(AvatarMold, backdrop ?? "").At(level));
        return profile;
    }
}
