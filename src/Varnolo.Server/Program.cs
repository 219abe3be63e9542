using Stagix;
using Varnolo.Server;

_ = Icu.IsAvailable;
if (ServerOptions.Parse(args) is not { } options)
{
    Console.Error.WriteLine(ServerOptions.Usage);
    return 2;
}
using var log = Log.AddSink(new OperatorLog());
CloudServer server;
try
{
    server = await CloudServer.Start(options);
}
catch (OperationCanceledException)
{
    // The operator stopped the server while it was waiting for its database.
    return 0;
}
catch (Exception exception)
{
    // For example a port that is in use, a certificate without its key, or a wrong database password. The message tells the operator.
    Console.Error.WriteLine($"Varnolo's server cannot start: {exception.Message}");
    // If the server was started with a double-click, the window would close before anybody could read the message.
    if (args is [] && !Console.IsInputRedirected)
    {
        Console.Error.WriteLine("Press Enter to close.");
        Console.ReadLine();
    }
    return 1;
}
await using (server)
{
    Console.WriteLine($"Varnolo's server is open at {string.Join(" and ", server.Addresses)}");
    var named = options.Names?.Addresses.Select(static name => name.GetLeftPart(UriPartial.Authority)) ?? [];
    string[] entrances = [.. named, .. OwnAddresses.FindNear(server.Addresses)];
    if (entrances.Length > 0) Console.WriteLine($"Players enter {string.Join(" or ", entrances)}");
    Console.WriteLine("Leave this window open while you play. Control+C ends the server.");
    await server.WaitForEnd();
}
return 0;
