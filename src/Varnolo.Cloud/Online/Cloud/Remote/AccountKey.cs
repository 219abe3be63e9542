using System.Security.Cryptography;
using System.Text;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// What a player is known by at servers: a key that never leaves this machine. Each sign-in signs the server's challenge
/// and the address that the game has called, so a server cannot use the answer to sign in at another one.
/// </summary>
internal sealed class AccountKey : IDisposable
{
    private const int IdBytes = 14;

    /// <summary>So long each of these public keys is. Whatever else came with it would be kept for ever.</summary>
    private const int PublicKeyBytes = 91;

    private readonly ECDsa _key;

    private AccountKey(ECDsa key) => _key = key;

    public static AccountKey Create() => new(ECDsa.Create(ECCurve.NamedCurves.nistP256));

    /// <exception cref="CryptographicException">That is no key.</exception>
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

    /// <summary>The other half of the key, which anybody may know.</summary>
    public string PublicKey => Convert.ToBase64String(_key.ExportSubjectPublicKeyInfo());

    /// <summary>The id of the account that this is the key of.</summary>
    public string Account => GetAccount(_key.ExportSubjectPublicKeyInfo());

    public string Write() => Convert.ToBase64String(_key.ExportPkcs8PrivateKey());

    public string Sign(string challenge, string address) => Convert.ToBase64String(_key.SignData(Combine(challenge, address), HashAlgorithmName.SHA256));

    public void Dispose() => _key.Dispose();

    /// <summary>The account's id if the signature fits, else null.</summary>
    public static string? Verify(string publicKey, string signature, string challenge, string address)
    {
        try
        {
            var bytes = Convert.FromBase64String(publicKey);
            if (bytes.Length != PublicKeyBytes) return null;
            using var key = ECDsa.Create();
            key.ImportSubjectPublicKeyInfo(bytes, out _);
            return key.KeySize == 256 && key.VerifyData(Combine(challenge, address), Convert.FromBase64String(signature), HashAlgorithmName.SHA256)
                ? GetAccount(bytes)
                : null;
        }
        catch (Exception exception) when (exception is CryptographicException or FormatException)
        {
            return null;
        }
    }

    /// <summary>
    /// The account whose key alone speaks for the id: one has the id of his account, or one that was made from it while no cloud
    /// could be reached. Null where anybody might have thought it up.
    /// </summary>
    public static string? FindAccount(string id) =>
        (id.Split('_') is ["offline", var maker, _] ? maker : id) is { Length: IdBytes * 2 } account && account.All(char.IsAsciiHexDigitLower) ? account : null;

    private static string GetAccount(byte[] publicKey) => Convert.ToHexStringLower(SHA256.HashData(publicKey).AsSpan(0, IdBytes));

    private static byte[] Combine(string challenge, string address) => challenge.Contains('\n') || address.Contains('\n')
        // A server whose challenge holds another one's address could sign in there with the answer.
        ? throw new CryptographicException("That is no challenge")
        : Encoding.UTF8.GetBytes($"varnolo\n{challenge}\n{address}");
}
