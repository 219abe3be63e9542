using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.LiveConfig;

/// <summary>
/// Applies part of a document at random, with a chance per session or per player. The result for a player is stored, and stays the same in later sessions.
/// Conditions with the same weight group exclude each other: only one of them is drawn.
/// </summary>
internal sealed class RandomLiveConditionResolver : LiveConditionResolver
{
    /// <summary>The part of a group's total weight that belongs to one member.</summary>
    private readonly record struct WeightRange(float From, float To);

    /// <summary>Draws one member of a weight group. A member's chance is its share of the total weight.</summary>
    private sealed class WeightGroupValue
    {
        private readonly float _roll = Random.Range(0f, 1f);
        private float _totalWeight;

        public WeightRange AddMember(float weight)
        {
            var from = _totalWeight;
            _totalWeight += weight;
            return new WeightRange(from, _totalWeight);
        }

        public bool IsDrawn(WeightRange range)
        {
            var position = _totalWeight * _roll;
            return position >= range.From && position <= range.To;
        }
    }

    private static readonly Dictionary<string, WeightGroupValue> SessionGroups = [], PlayerGroups = [];

    /// <summary>The results of this session, by condition ID. The results for players are stored as preferences.</summary>
    private static readonly Dictionary<string, bool> SessionResults = [];

    private WeightRange _sessionRange, _playerRange;

#pragma warning disable CA1051, SA1307 // The field names are the keys in the documents.

    // The chance per session, as a fraction or in percent. −1 means that the document doesn't contain it.
    public float randomSessionChance = -1, randomSessionPercentChance = -1;

    // The chance per player, whom the documents call "user", in the same way.
    public float randomUserChance = -1, randomUserPercentChance = -1;

    /// <summary>The name under which the result for the player is stored.</summary>
    public string trackerValue = "";
    public string randomWeightGroup = "";

#pragma warning restore CA1051, SA1307

    private float? SessionChance => GetChance(randomSessionChance, randomSessionPercentChance);

    private float? PlayerChance => GetChance(randomUserChance, randomUserPercentChance);

    private string PlayerResultKey => $"LiveConfigKey_{trackerValue}";

    /// <summary>Joins the weight group. Nothing is drawn yet, because the group may not be complete.</summary>
    protected override void OnValuesLoaded()
    {
        if (randomWeightGroup == "") return;
        if (SessionChance is { } sessionChance) _sessionRange = GetOrAddGroup(SessionGroups).AddMember(sessionChance);
        if (PlayerChance is { } playerChance) _playerRange = GetOrAddGroup(PlayerGroups).AddMember(playerChance);
    }

    /// <summary>Draws the results that don't exist yet.</summary>
    protected internal override void OnModelsLoaded()
    {
        if (SessionChance is { } sessionChance && !SessionResults.ContainsKey(ConditionId))
            SessionResults[ConditionId] = Draw(sessionChance, SessionGroups, _sessionRange);
        if (PlayerChance is { } playerChance && !Stage.Current.Prefs.Has(PlayerResultKey))
        {
            var result = Draw(playerChance, PlayerGroups, _playerRange);
            Stage.Current.Prefs.Set(PlayerResultKey, $"{result}");
        }
    }

    protected override bool OnIsValid()
    {
        if (SessionChance != null && !SessionResults[ConditionId]) return false;
        return PlayerChance == null || bool.Parse(Stage.Current.Prefs.GetString(PlayerResultKey));
    }

    /// <summary>Returns the chance from 0 to 1, or null if neither number is set.</summary>
    private static float? GetChance(float fraction, float percent)
    {
        if (percent >= 0) return percent / 100;
        return fraction >= 0 ? fraction : null;
    }

    private bool Draw(float chance, Dictionary<string, WeightGroupValue> groups, WeightRange range) =>
        randomWeightGroup == "" ? CoreU.RawRoll(chance) : GetOrAddGroup(groups).IsDrawn(range);

    private WeightGroupValue GetOrAddGroup(Dictionary<string, WeightGroupValue> groups)
    {
        if (groups.TryGetValue(randomWeightGroup, out var group)) return group;
        var newGroup = new WeightGroupValue();
        groups.Add(randomWeightGroup, newGroup);
        return newGroup;
    }
}
