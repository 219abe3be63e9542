using System.Security.Cryptography;
using System.Text;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// The key that identifies a player to servers. It never leaves this machine. Each sign-in signs the server's challenge
/// together with the address that the game has connected to, so that a server can't use the signature to sign in elsewhere.
/// </summary>
internal sealed class AccountKey : IDisposable
{
    private const int IdBytes = 14;

    /// <summary>The exact length of a public key. Longer ones are invalid, because the extra bytes would be stored forever.</summary>
    private const int PublicKeyBytes = 91;

    private readonly ECDsa _key;

    private AccountKey(ECDsa key) => _key = key;

    public static AccountKey Create() => new(ECDsa.Create(ECCurve.NamedCurves.nistP256));

    /// <exception cref="CryptographicException">The text isn't a key.</exception>
    public static AccountKey Read(string text)
    {
        var key = ECDsa.Create();
        try
        {
            key.ImportPkcs8PrivateKey(Convert.FromBase64String(text), out _);
            return new(key);
        }
        catch (Exception exception)
        {
            key.Dispose();
            throw exception as CryptographicException ?? new CryptographicException("The key cannot be read", exception);
        }
    }

    /// <summary>The public half of the key.</summary>
    public string PublicKey => Convert.ToBase64String(_key.ExportSubjectPublicKeyInfo());

    /// <summary>The id of the account that the key belongs to.</summary>
    public string Account => GetAccount(_key.ExportSubjectPublicKeyInfo());

    public string Write() => Convert.ToBase64String(_key.ExportPkcs8PrivateKey());

    public string Sign(string challenge, string address) => Convert.ToBase64String(_key.SignData(Combine(challenge, address), HashAlgorithmName.SHA256));

    public void Dispose() => _key.Dispose();

    /// <summary>Returns the account's id if the signature is valid, otherwise null.</summary>
    public static string? Verify(string publicKey, string signature, string challenge, string address)
    {
        try
        {
            var bytes = Convert.FromBase64String(publicKey);
            if (bytes.Length != PublicKeyBytes) return null;
            using var key = ECDsa.Create();
            key.ImportSubjectPublicKeyInfo(bytes, out _);
            if (key.KeySize != 256) return null;
            var isValid = key.VerifyData(Combine(challenge, address), Convert.FromBase64String(signature), HashAlgorithmName.SHA256);
            return isValid ? GetAccount(bytes) : null;
        }
        catch (Exception exception) when (exception is CryptographicException or FormatException)
        {
            return null;
        }
    }

    /// <summary>
    /// Returns the only account that can own this player id: the account with the same id, or the one whose id is part of
    /// an id created offline. Null if anyone could have made up the id.
    /// </summary>
    public static string? FindAccount(string id)
    {
        var account = id.Split('_') is ["offline", var maker, _] ? maker : id;
        var isAccountId = account.Length == IdBytes * 2 && account.All(char.IsAsciiHexDigitLower);
        return isAccountId ? account : null;
    }

    private static string GetAccount(byte[] publicKey) => Convert.ToHexStringLower(SHA256.HashData(publicKey).AsSpan(0, IdBytes));

    /// <summary>Returns what a sign-in signs.</summary>
    private static byte[] Combine(string challenge, string address)
    {
        // With a line break in its challenge, a server could include another server's address and use the signature to sign in there.
        if (challenge.Contains('\n') || address.Contains('\n')) throw new CryptographicException("Invalid challenge");
        return Encoding.UTF8.GetBytes($"varnolo\n{challenge}\n{address}");
    }
}
