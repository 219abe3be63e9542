using Varnolo.Server;

if (ServerOptions.Parse(args) is not { } options)
{
    Console.Error.WriteLine(ServerOptions.Usage);
    return 2;
}
await using var server = await CloudServer.Start(options);
Console.WriteLine($"Varnolo's cloud answers at {string.Join(" and ", server.Addresses)}");
await server.WaitForEnd();
return 0;
