using System.Security.Cryptography.X509Certificates;

namespace Varnolo.Server;

/// <summary>
/// The server's own certificate, and the intermediate certificates up to its authority. Games don't
/// have the intermediate ones, so they must be sent.
/// </summary>
sealed record ServerCertificate(X509Certificate2 Certificate, X509Certificate2Collection Chain)
{
    /// <param name="file">The file with all certificates and the private key.</param>
    public static ServerCertificate Read(string file)
    {
        var chain = new X509Certificate2Collection();
        chain.ImportFromPemFile(file);
        using var certificate = X509Certificate2.CreateFromPemFile(file);
        // On Windows, connections can't use a key that was never stored, so the certificate is loaded again with its key.
        return new(X509CertificateLoader.LoadPkcs12(certificate.Export(X509ContentType.Pkcs12), null), chain);
    }
}
