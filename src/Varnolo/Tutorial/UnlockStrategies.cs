using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Loadouts;

namespace Varnolo.Tutorial;

/// <summary>Checks one type of criteria for unlocking a rule, boost or perk.</summary>
internal interface IUnlockStrategyMethod
{
    bool IsCriteriaMet(UnlockCriteria criteria);
}

/// <summary>Selects how to check whether a rule, boost or perk is unlocked. Not used for lessons: <see cref="TutorialTopics"/> chooses those.</summary>
internal interface ITutorialStrategySelector : IService
{
    /// <param name="unlockType">"level", "Booster" or "Perk". The last two check criteria of the type "Inventory".</param>
    IUnlockStrategyMethod GetStrategy(string unlockType);
}

/// <summary>Checks whether the criteria name the level that was played last.</summary>
internal sealed class LevelUnlockStrategyMethod(int lastPlayedLevel) : IUnlockStrategyMethod
{
    public bool IsCriteriaMet(UnlockCriteria criteria) => criteria.Type == BoardRuleUnlockType.Level && criteria.Level == lastPlayedLevel;
}

/// <summary>Checks whether the criteria name a boost in the player's loadout.</summary>
internal sealed class BoosterUnlockStrategyMethod(IReadOnlyList<string> playerBoosters) : IUnlockStrategyMethod
{
    public bool IsCriteriaMet(UnlockCriteria criteria) =>
        criteria is { Type: BoardRuleUnlockType.Inventory, InventoryItem: { } item } && playerBoosters.Contains(item);
}

/// <summary>Checks whether the criteria name the player's perk.</summary>
internal sealed class PerkUnlockStrategyMethod(string? playerPerk) : IUnlockStrategyMethod
{
    public bool IsCriteriaMet(UnlockCriteria criteria) => criteria is { Type: BoardRuleUnlockType.Inventory, InventoryItem: { } item } && item == playerPerk;
}

/// <inheritdoc cref="ITutorialStrategySelector"/>
internal sealed partial class TutorialStrategySelector() : BaseService(autoInitialize: false), ITutorialStrategySelector
{
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    /// <summary>0 before the first level has ended.</summary>
    private int _lastPlayedLevel;

    private Loadout Loadout => CharacterManager.Player.Loadout;

    public IUnlockStrategyMethod GetStrategy(string unlockType) => unlockType switch
    {
        BoardRuleUnlockType.Level => new LevelUnlockStrategyMethod(_lastPlayedLevel),
        // Boosts and perks both have criteria of the type "Inventory", but are in different slots of the loadout.
        "Booster" => new BoosterUnlockStrategyMethod(Loadout.EquippedBoosts.ConvertAll(static powerup => powerup.PowerupName)),
        "Perk" => new PerkUnlockStrategyMethod(Loadout.Perk?.PowerupName),
        _ => throw new NotImplementedException($"Unlock strategy for {unlockType} is not implemented."),
    };

    protected override Task OnInitialize()
    {
        GameEvent.OnSagaLevelCompleted += OnLevelEnded;
        Own(new Subscription(() => GameEvent.OnSagaLevelCompleted -= OnLevelEnded));
        return Task.CompletedTask;
    }

    private void OnLevelEnded(int level, bool hasPlayerWon) => _lastPlayedLevel = level;
}
