namespace Varnolo.Tracking;

/// <summary>Counts how often one side has used its perk and each of its boosts. Boosts are in the order of first use.</summary>
public sealed class PowerupCount
{
    private readonly OrderedDictionary<string, int> _boosts = [];

    public int Perks { get; private set; }
    public IReadOnlyDictionary<string, int> Boosts => _boosts;

    public void Count(string powerupId, bool isPerk)
    {
        if (isPerk) Perks++;
        else _boosts[powerupId] = _boosts.GetValueOrDefault(powerupId) + 1;
    }

    public void Clear()
    {
        Perks = 0;
        _boosts.Clear();
    }
}
