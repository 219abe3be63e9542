using System.Globalization;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Server;

const string Usage = """
    Writes to a cloud, even while games and servers are using it.

    Cloud CLOUD value KEY [TEXTFILE]                sets a remote value to the text of a file, or removes it
    Cloud CLOUD file OBJECT_PATH LOCAL_FILE         stores a file
    Cloud CLOUD gift PLAYER_ID TYPE AMOUNT          gives a player Lives, or minutes of InfiniteLives
    Cloud CLOUD gift PLAYER_ID TYPE AMOUNT ID       gives a player a Currency, such as gem, coin or boost_swap, or a CosmeticItem

    CLOUD is the cloud's file, or the servers' connection string for PostgreSQL, such as "Host=localhost;Database=varnolo;Username=varnolo"
    """;

if (args.Length < 3) return PrintUsage();

using var admin = args[0].Contains("Host=") ? new CloudAdmin(new PostgresDatabase(args[0])) : new CloudAdmin(args[0]);
switch (args[1..])
{
    case ["value", var key]:
        await admin.SetRemoteValue(key, null);
        return 0;
    case ["value", var key, var file]:
        await admin.SetRemoteValue(key, File.ReadAllText(file));
        return 0;
    case ["file", var objectPath, var file]:
        await admin.PutFile(objectPath, File.ReadAllBytes(file));
        return 0;
    case ["gift", var player, .. var description] when ReadGift(description) is { } gift:
        await admin.Give(player, gift);
        return 0;
    default:
        return PrintUsage();
}

// Reads a type, an amount and, for types of which there are several, an id. Returns null if that isn't a valid gift.
static Gift? ReadGift(string[] description)
{
    if (description is not [var type, var amountText, .. { Length: <= 1 } rest]) return null;
    if (!long.TryParse(amountText, CultureInfo.InvariantCulture, out var amount) || amount <= 0) return null;
    var id = rest.FirstOrDefault("");
    return type switch
    {
        "Lives" or "InfiniteLives" when id == "" => new(type, id, amount),
        "Currency" or "CosmeticItem" when id != "" => new(type, id, amount),
        _ => null,
    };
}

static int PrintUsage()
{
    Console.Error.WriteLine(Usage);
    return 2;
}
