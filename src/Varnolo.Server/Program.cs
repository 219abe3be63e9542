using Varnolo.Server;

if (ServerOptions.Parse(args) is not { } options)
{
    Console.Error.WriteLine(ServerOptions.Usage);
    return 2;
}
CloudServer server;
try
{
    server = await CloudServer.Start(options);
}
catch (Exception exception)
{
    // A port that is taken, a certificate without its key, a database that is away: the message tells whoever has started it.
    Console.Error.WriteLine($"Varnolo's cloud cannot start: {exception.Message}");
    return 1;
}
await using (server)
{
    Console.WriteLine($"Varnolo's cloud answers at {string.Join(" and ", server.Addresses)}");
    var named = options.Names?.Addresses.Select(static name => name.GetLeftPart(UriPartial.Authority)) ?? [];
    string[] entrances = [.. named, .. OwnAddresses.FindNear(server.Addresses)];
    if (entrances.Length > 0) Console.WriteLine($"Players enter {string.Join(" or ", entrances)}");
    await server.WaitForEnd();
}
return 0;
