using System.Security.Cryptography.X509Certificates;

namespace Varnolo.Server;

/// <summary>Who the server is, and the certificates between it and its authority, which games don't know and must be sent.</summary>
sealed record ServerCertificate(X509Certificate2 Own, X509Certificate2Collection Chain)
{
    /// <param name="file">It holds all of them, and the key.</param>
    public static ServerCertificate Read(string file)
    {
        var chain = new X509Certificate2Collection();
        chain.ImportFromPemFile(file);
        using var own = X509Certificate2.CreateFromPemFile(file);
        // On Windows no line can be opened with a key that was never stored.
        return new(X509CertificateLoader.LoadPkcs12(own.Export(X509ContentType.Pkcs12), null), chain);
    }
}
