namespace Varnolo.Online.Kinnet;

/// <summary>The parts of a stored user or house, for selecting what to write.</summary>
[Flags]
public enum RecordParts
{
    None = 0,

    /// <summary>The community's own fields, such as <see cref="House.userLimit"/>.</summary>
    CommunityFields = 1,

    /// <summary>What a game adds for everyone to read.</summary>
    PublicData = 2,

    /// <summary>What a game adds for only the house's members, or the user themselves, to read.</summary>
    InternalData = 4,

    /// <summary>The states of a house's rules.</summary>
    Rules = 8,

    Members = 16,

    /// <summary>A user's list of the houses that they belong to.</summary>
    HouseReferences = 32,

    All = CommunityFields | PublicData | InternalData | Rules | Members | HouseReferences,

    /// <summary>The parts that are copied to the lists of all users and houses.</summary>
    Listed = CommunityFields | PublicData,
}
