using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Stagix;
using Varnolo.Server;

// Must be read before the first text is formatted, in case ICU is missing.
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
    if (options.ImportedFile != null)
    {
        await FileImport.Run(options.ImportedFile, options.Database!);
        Console.WriteLine($"The database now contains everything from {options.ImportedFile}. Start the server without --import.");
        return 0;
    }
    // Operators need the file for backups, and notice here if they have mistyped its name.
    if (options.File != null) Console.WriteLine($"The server stores everything in {options.File}");
    server = await CloudServer.Start(options);
}
catch (OperationCanceledException)
{
    // The operator stopped the server while it was waiting for its database.
    return 0;
}
catch (Exception exception)
{
    // The cause may be a port that is in use, a certificate without its key, or a wrong database password. Operators don't need the stack trace.
    var addresses = string.Join(" or ", options.Addresses.Select(OwnAddresses.Describe));
    var reason = exception switch
    {
        // On Linux, only privileged programs may use a port such as 443. An update takes this privilege away, and the system's message doesn't mention the port.
        SocketException { SocketErrorCode: SocketError.AccessDenied } when OperatingSystem.IsLinux() =>
            $"It may not listen on {addresses}. README.txt explains how to allow it",
        IOException { InnerException: AddressInUseException } => $"Another program is already listening on {addresses}. Maybe the server is already running",
        _ => exception.Message,
    };
    Console.Error.WriteLine($"The Varnolo server cannot start: {reason}");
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
    var publicAddresses = options.PublicAddresses?.Addresses.Select(static name => name.GetLeftPart(UriPartial.Authority));
    string[] playerAddresses = [.. publicAddresses ?? OwnAddresses.FindLocal(server.Addresses)];
    if (playerAddresses.Length > 0) Console.WriteLine($"In the game, players enter {string.Join(" or ", playerAddresses)}");
    Console.WriteLine($"The Varnolo server is listening on {string.Join(" and ", server.Addresses.Select(OwnAddresses.Describe))}");
    Console.WriteLine("Leave this window open while you play. Press Control+C to stop the server.");
    await server.WaitForEnd();
}
return 0;
