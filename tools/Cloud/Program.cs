using System.Globalization;
using Varnolo.Online.Cloud.Embedded;

const string Usage = """
    Writes to the file of an embedded cloud, even while games are using it.

    Cloud FILE value KEY [TEXTFILE]                sets a remote value to the text of a file, or removes it
    Cloud FILE file OBJECT_PATH LOCAL_FILE         stores a file
    Cloud FILE gift PLAYER_ID TYPE AMOUNT          gives a player Lives, or minutes of InfiniteLives
    Cloud FILE gift PLAYER_ID TYPE AMOUNT ID       gives a player a Currency, such as gem, coin or boost_swap, or a CosmeticItem
    """;

string[] plainGifts = ["Lives", "InfiniteLives"];
string[] namedGifts = ["Currency", "CosmeticItem"];
if (args.Length < 3) return PrintUsage();

using var admin = new CloudAdmin(args[0]);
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
    case ["gift", var player, var type, var amount, .. { Length: <= 1 } id] when (id is [] or [""] ? plainGifts : namedGifts).Contains(type)
        && long.TryParse(amount, CultureInfo.InvariantCulture, out var count)
        && count > 0:
        await admin.Give(player, new(type, id is [var name] ? name : "", count));
        return 0;
    default:
        return PrintUsage();
}

static int PrintUsage()
{
    Console.Error.WriteLine(Usage);
    return 2;
}
