using System.Globalization;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Server;

const string Usage = """
    Manages a cloud, even while games and servers are using it.

    Cloud CLOUD value KEY [TEXTFILE]                sets a remote value to the text of a file, or removes it
    Cloud CLOUD file OBJECT_PATH LOCAL_FILE         stores a file
    Cloud CLOUD gift PLAYER_ID TYPE AMOUNT          gives a player Lives, or minutes of InfiniteLives
    Cloud CLOUD gift PLAYER_ID TYPE AMOUNT ID       gives a player a Currency, such as gem, coin or boost_swap, or a CosmeticItem
    Cloud CLOUD save PLAYER_ID                      shows a player's save
    Cloud CLOUD exchange PLAYER_ID OTHER_ID         exchanges the saves and trophies of two players

    CLOUD is the cloud's file, or the servers' connection string for PostgreSQL, such as "Host=localhost;Database=varnolo;Username=varnolo"
    """;

if (args.Length < 3) return PrintUsage();

var isFile = File.Exists(args[0]);
// SQLite would create a new file, in which no player finds anything.
if (!isFile && !args[0].Contains('='))
{
    Console.Error.WriteLine($"There is no cloud '{args[0]}'");
    return 1;
}
try
{
    using var admin = isFile ? new CloudAdmin(args[0]) : new CloudAdmin(new PostgresDatabase(args[0]));
    return await Run(admin, args[1..]);
}
catch (Exception exception)
{
    // The cause may be a wrong password or a mistyped file. Operators don't need the stack trace.
    Console.Error.WriteLine(exception.Message);
    return 1;
}

static async Task<int> Run(CloudAdmin admin, string[] command)
{
    switch (command)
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
            if (await admin.ReadSave(player) == null) Console.Error.WriteLine($"{player} has no save yet. Is this the right id?");
            return 0;
        case ["save", var player]:
            Console.WriteLine(await admin.ReadSave(player) ?? $"{player} has no save");
            return 0;
        case ["exchange", var player, var other]:
            if (await admin.ExchangeSaves(player, other))
            {
                // Without an answer, operators would try again.
                Console.WriteLine($"{player} and {other} have exchanged their progress. To undo this, run the same command before they start the game.");
                return 0;
            }
            Console.Error.WriteLine("One of these players has no save");
            return 1;
        default:
            return PrintUsage();
    }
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
        // The game would keep waiting for a version that knows "gems".
        "Currency" when id is "gem" or "coin" || id.StartsWith("boost_", StringComparison.Ordinal) => new(type, id, amount),
        "CosmeticItem" when id != "" => new(type, id, amount),
        _ => null,
    };
}

static int PrintUsage()
{
    Console.Error.WriteLine(Usage);
    return 2;
}
