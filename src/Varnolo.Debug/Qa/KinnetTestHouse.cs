using Varnolo.Online.Kinnet;

namespace Varnolo.Debug.Qa;

// A house is a group of players. The community stores it in two parts: a "coffer" has the data that everybody can see, and an "internal coffer" the data that
// only the members can see.

#pragma warning disable CA1051, SA1307 // The field names are the keys in the cloud.

/// <summary>The public part of a test house.</summary>
internal sealed class Coffer : House
{
    public string? name;

    public override string Type => "coffer";
}

/// <summary>A member of a test house.</summary>
internal sealed class CofferPlayer : House.UserData
{
    public string? name;
    public int rank;
    public int levelsBeaten;
}

/// <summary>The internal part of a test house, which also gives access to the public part. The first member to beat enough levels wins.</summary>
internal sealed class InternalCoffer : ExtendedHouse<Coffer, CofferPlayer>
{
    public string? theme;
    public int targetLevel;

    /// <summary>The winner's ID, or null until there is one.</summary>
    public string? winner;

    protected override void OnSetupRules() => Rules.Add(new AnnounceWinner());

    public sealed class AnnounceWinner : Rule<InternalCoffer>
    {
        public override string RuleId => "announceWinner";

        public override Trigger ShouldTriggerOn => Trigger.UserDataChange;

        protected override bool OnShouldRun(InternalCoffer house, Trigger trigger) => string.IsNullOrEmpty(house.winner) && FindWinner(house) != null;

        protected override void OnRun(InternalCoffer house, Trigger trigger) => house.winner = FindWinner(house)?.Id;

        private static CofferPlayer? FindWinner(InternalCoffer house) => house.Users.Find(member => member.levelsBeaten >= house.targetLevel);
    }
}

#pragma warning restore CA1051, SA1307
