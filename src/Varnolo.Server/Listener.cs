using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>What a listener gets when a document changes.</summary>
enum Delivery
{
    /// <summary>Nothing, because it hasn't received the current documents yet.</summary>
    None,

    /// <summary>The change itself, because the documents belong to the player.</summary>
    Change,

    /// <summary>What the player may see of somebody else's document, which is read again after every change.</summary>
    AllowedData,
}

/// <summary>A game that wants to be notified of changes to a document or collection.</summary>
/// <param name="number">The game's own number for the listener.</param>
/// <param name="reservation">Counts towards the player's listeners until it is disposed.</param>
/// <param name="disconnect">Closes the connection. The game reconnects, and then gets the current state.</param>
sealed class Listener(string connection, long number, string account, IDisposable reservation, Action? disconnect) : IDisposable
{
    /// <summary>
    /// How many characters may wait for a game to receive them. Otherwise a client that stays connected but receives nothing would fill the memory.
    /// </summary>
    private const int MaxUnreceivedLength = 1024 * 1024;

    private int _unreceivedLength;

    public string Connection => connection;
    public string Account => account;
    public Action? Disconnect => disconnect;

    /// <summary>Only changed by the listener's <see cref="Topic"/>.</summary>
    public Delivery Delivery { get; set; }

    public async Task Send(IClientProxy client, string text)
    {
        if (_unreceivedLength > MaxUnreceivedLength)
        {
            disconnect?.Invoke();
            return;
        }
        Interlocked.Add(ref _unreceivedLength, text.Length);
        await client.SendAsync(CloudWire.Tell, number, text);
        Interlocked.Add(ref _unreceivedLength, -text.Length);
    }

    public void Dispose() => reservation.Dispose();
}
