/*
 * Translates part names into RecordParts flags, which select what a write covers. Methods that
 * take a list of names, such as UpdateHouse, pass it to Parse, which merges the flags. The
 * properties repeat the strings in the switch, so both must change together.
 */
namespace Varnolo.Online.Kinnet;

/// <summary>The names of <see cref="RecordParts"/>, for callers that select the parts to write by name.</summary>
internal static class PartNames
{
    extension(House)
    {
        public static string SourceData => "sourceData";
        public static string PublicData => "publicData";
        public static string InternalData => "internalData";
        public static string HouseRules => "houseRules";
        public static string Users => "users";
    }

    /// <param name="names">If empty, all parts are selected.</param>
    public static RecordParts Parse(IReadOnlyCollection<string> names)
    {
        if (names.Count == 0) return RecordParts.All;
        var parts = RecordParts.None;
        // Order and duplicates don't matter, because OR merges the flags: "publicData" and "users"
        // give PublicData | Members.
        foreach (var name in names) parts |= Parse(name);
        return parts;
    }

    /// <summary>
    /// An unknown name adds nothing instead of failing.
    /// </summary>
    private static RecordParts Parse(string name) => name switch
    {
        "sourceData" => RecordParts.CommunityFields,
        "publicData" => RecordParts.PublicData,
        "internalData" => RecordParts.InternalData,
        "houseRules" => RecordParts.Rules,
        "users" => RecordParts.Members,
        "houses" => RecordParts.HouseReferences,
        _ => RecordParts.None,
    };
}

/// <summary>The names of a user's parts.</summary>
internal static class UserPartNames
{
    extension(User)
    {
        // Parse has no case for this name, so UpdateInternalUser checks for it first.
        public static string All => "all";
        public static string SourceData => "sourceData";
        public static string PublicData => "publicData";
        public static string InternalData => "internalData";
        public static string Houses => "houses";
    }
}
