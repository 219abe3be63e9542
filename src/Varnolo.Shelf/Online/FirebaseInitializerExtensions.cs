using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Other names for <see cref="IFirebaseInitializer.AvailableCloud"/> and its documents.</summary>
internal static class FirebaseInitializerExtensions
{
    extension(IFirebaseInitializer source)
    {
        public ICloud? FirebaseApp => source.AvailableCloud;

        public IDocumentStore? FirebaseFirestore => source.AvailableCloud?.Documents;
    }
}
